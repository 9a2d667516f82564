/*
 * Describes the messages about consents and erasure. Each request struct names its path and the
 * type of its answer, and its described members are what it carries. Consents are fetched as a
 * list for a locale, and an answer goes back with the id and version of the consent it is for. A
 * ConsentAnswer travels as text, through the custom field at the end.
 */
#pragma once

#include "base/json.h"
#include "core/wire/backend.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Base {
template<class T> struct CustomField;
}

namespace Core::Wire {

// Obsolete: only another version of the consent was answered.
enum class ConsentAnswer : std::int32_t { NotAnswered = 0, Obsolete = 1, Yes = 2, No = 3 };
BOOST_DESCRIBE_ENUM(ConsentAnswer, NotAnswered, Obsolete, Yes, No)
std::string_view AnswerText(ConsentAnswer answer); // "NOT_ANSWERED"

struct ConsentSection {
    std::string Id;
    std::string Text;
    std::string Locale;
    std::string Url;
};
// Code that goes by the description sees just the members listed here, under exactly these names,
// so a new member has to be added in both places.
BOOST_DESCRIBE_STRUCT(ConsentSection, (), (Id, Text, Locale, Url))

// Something that the player is asked to agree to.
struct Consent {
    std::string Id;
    std::string Version;
    ConsentAnswer Answer = ConsentAnswer::NotAnswered;
    std::vector<ConsentSection> Sections;
    Texts Properties;
    std::vector<std::string> Grants;
    // In seconds, unlike AnalyticsEvent::time, which is in milliseconds: the two differ by a
    // factor of 1000.
    std::int64_t Modified = 0; // when it was answered, in seconds since 1970
};
BOOST_DESCRIBE_STRUCT(Consent, (), (Id, Version, Answer, Sections, Properties, Grants, Modified))

// The consent to the terms of service, and its sections.
namespace Terms {
inline constexpr const char* Id = "tos";
inline constexpr const char* Title = "title";
inline constexpr const char* Body = "body";
inline constexpr const char* Read = "button-tos"; // has the address
inline constexpr const char* Accept = "button-accept";
} // namespace Terms

struct ConsentList {
    std::vector<Consent> consents;
};
BOOST_DESCRIBE_STRUCT(ConsentList, (), (consents))

struct GetConsents {
    static constexpr const char* Path = "/backend/consents/list";
    using Answer = ConsentList;
    std::string locale;
};
BOOST_DESCRIBE_STRUCT(GetConsents, (), (locale))

struct AnswerConsent {
    static constexpr const char* Path = "/backend/consents/answer";
    using Answer = Done;
    std::string id;
    // Ties the answer to the text that was shown; for another version it counts as obsolete.
    std::string version;
    // Has to be set before sending, or "NOT_ANSWERED" goes out.
    ConsentAnswer answer = ConsentAnswer::NotAnswered;
};
BOOST_DESCRIBE_STRUCT(AnswerConsent, (), (id, version, answer))

struct ErasureState {
    bool isErased = false;
    std::int64_t scheduledFor = 0; // in seconds since 1970; 0: not at all
};
BOOST_DESCRIBE_STRUCT(ErasureState, (), (isErased, scheduledFor))

struct GetErasure {
    static constexpr const char* Path = "/backend/erasure/state";
    using Answer = ErasureState;
};
BOOST_DESCRIBE_STRUCT(GetErasure, (), ())

struct CancelErasure {
    static constexpr const char* Path = "/backend/erasure/cancel";
    static constexpr const char* TooLate = "Erasure can not be cancelled"; // the refusal's message
    using Answer = Done;
};
BOOST_DESCRIBE_STRUCT(CancelErasure, (), ())

} // namespace Core::Wire

// This must be declared before the first use of the field for ConsentAnswer in any source file, as
// the language demands of a specialisation.
template<> struct Base::CustomField<Core::Wire::ConsentAnswer> {
    static void read(Core::Wire::ConsentAnswer& answer, JsonView json);
    static void write(const Core::Wire::ConsentAnswer& answer, JsonWriter& json);
};
