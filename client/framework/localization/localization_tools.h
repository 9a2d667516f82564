#pragma once

#include "base/describe.h"

#include <cstdint>
#include <string>
#include <vector>

// Settings of the tools that bring translations into the game. The localiser holds them in its content; the running
// game does not read them.

namespace Kesmar::UI::GridlyTools {

enum class TranslationStatus { None, ToBeTranslated, ToBeVerified, Verified };
BOOST_DESCRIBE_ENUM(TranslationStatus, None, ToBeTranslated, ToBeVerified, Verified)

// The columns of a locale.
struct LocaleConfig {
    std::string columnId;
    std::string screenshotColumnId;
};
BOOST_DESCRIBE_STRUCT(LocaleConfig, (), (columnId, screenshotColumnId))

// The view for keys that match an expression.
struct CustomUploadView {
    std::string keyRegex;
    std::string viewId;
};
BOOST_DESCRIBE_STRUCT(CustomUploadView, (), (keyRegex, viewId))

// The views of the translation service from which texts are imported, and to which they are uploaded.
struct ViewConfig {
    std::vector<std::string> importViews;
    std::string uploadView;
    std::string statusColumnId;
    std::vector<CustomUploadView> customUploadViews;
};
BOOST_DESCRIBE_STRUCT(ViewConfig, (), (importViews, uploadView, statusColumnId, customUploadViews))

} // namespace Kesmar::UI::GridlyTools

namespace Kesmar::UI {

// Where the spreadsheet for the review of translations has its titles, keys and texts.
struct LQATrackerConfig {
    std::int32_t titleRow = 0;
    std::int32_t idColumn = 0;
    std::int32_t valueColumn = 0;
};
BOOST_DESCRIBE_STRUCT(LQATrackerConfig, (), (titleRow, idColumn, valueColumn))

} // namespace Kesmar::UI
