#pragma once

#include "client/common.h"
#include "client/framework/localization/formatting.h"

#include <cstdint>
#include <string>

namespace Dunmere {

// Amounts of consumables as texts with their icons, and the ids of levels. Cultures and plain numbers are those of the
// framework.
class Formatting : private Kesmar::Formatting {
public:
    using Kesmar::Formatting::AbbreviateNumber;
    using Kesmar::Formatting::CurrentCultureInfo;
    using Kesmar::Formatting::CurrentCultureName;

    // What a text draws as a picture of that sheet.
    static std::string SpriteTag(const std::string& name, const std::string& sheet = "tmp_ui");

    static std::string FormatCoinsWithIcon(std::int64_t amount, int spacesBetween);
    static std::string FormatGemsWithIcon(std::int64_t amount, int spacesBetween);
    static std::string FormatVipPointsWithIcon(std::int64_t amount, int spacesBetween);
    // Only coins and experience have an icon.
    static std::string FormatConsumableWithIcon(const std::string& type, std::int64_t amount, int spacesBetween);
    static std::string FormatConsumableWithIcon(const ConsumableBalance& balance, int spacesBetween);

    static std::string AbbreviateCoinsWithIcon(std::int64_t amount, int decimals);
    static std::string AbbreviateConsumableWithIcon(const std::string& type, std::int64_t amount, int decimals);

    static std::string FormatId(std::int32_t id); // 2005 is "002_005"

private:
    static std::string WithIcon(const std::string& icon, std::int64_t amount, int spacesBetween);
};

} // namespace Dunmere
