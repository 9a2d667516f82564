/*
 * Describes a typed message whose title and body each hold a list of texts tagged by language.
 */
#pragma once

#include "base/describe.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Core::GameShared {

enum class MessageType : int32_t {
    Welcome = 0,
    ServerError = 1,
    UpdateAvailable = 2,
    UpdateInstalled = 3,
    Generic = 4
};
// The describe macros list names by hand, so a new enumerator or field must be added there too for
// reflection to see it.
BOOST_DESCRIBE_ENUM(MessageType, Welcome, ServerError, UpdateAvailable, UpdateInstalled, Generic)

// A text in one language.
struct LocalizedText {
    std::string lang;
    std::string text;
};
BOOST_DESCRIBE_STRUCT(LocalizedText, (), (lang, text))

// Shown with a reward.
struct Message {
    MessageType type = MessageType::Welcome;
    // Optional, so a missing title can be told apart from an empty list.
    std::optional<GenericList<LocalizedText>> title; // in each language
    std::optional<GenericList<LocalizedText>> body;
};
BOOST_DESCRIBE_STRUCT(Message, (), (type, title, body))

} // namespace Core::GameShared
