/*
 * Converts consent answers to their JSON text and back, both ways through one table.
 */
#include "core/wire/privacy.h"

#include <algorithm>
#include <array>

using Core::Wire::ConsentAnswer;

// The position is the enum's value, so the order must follow ConsentAnswer: "YES" stands at 2, as
// Yes does.
constexpr std::array<std::string_view, 4> AnswerTexts = {"NOT_ANSWERED", "OBSOLETE", "YES", "NO"};

std::string_view Core::Wire::AnswerText(ConsentAnswer answer) {
    // A negative value becomes a huge index and gives "UNKNOWN" too, a text that read refuses.
    return std::size_t(answer) < AnswerTexts.size() ? AnswerTexts[std::size_t(answer)] : "UNKNOWN";
}

void Base::CustomField<ConsentAnswer>::read(ConsentAnswer& answer, JsonView json) {
    const auto found = std::find(AnswerTexts.begin(), AnswerTexts.end(), json.text());
    if (found == AnswerTexts.end()) json.fail("No answer to a consent");
    answer = ConsentAnswer(found - AnswerTexts.begin());
}

void Base::CustomField<ConsentAnswer>::write(const ConsentAnswer& answer, JsonWriter& json) {
    json.text(Core::Wire::AnswerText(answer));
}
