#pragma once

#include "base/describe.h"
#include "base/json.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace Kesmar::UI {

// The texts of one locale in nested groups. "ENERGY/full" is the text "full" in the group "ENERGY".
class Localization {
public:
    struct Group;
    using Member = std::variant<std::monostate, std::string, std::unique_ptr<Group>>; // empty: neither text nor group
    struct Group {
        std::map<std::string, Member, std::less<>> members;
    };

    Localization() = default;
    explicit Localization(std::string_view json); // throws Base::JsonError

    std::string name;
    std::string localeId;

    const std::string* GetString(std::string_view key) const; // null when there is none
    const Group* FindGroup(std::string_view path) const;      // the outermost one for a blank path
    void Merge(Localization&& newer);                         // whose texts replace those of the same key

private:
    const Member* Find(std::string_view key) const;

    Group m_strings;
};

// What a table says about its texts, in groups of the same names.
class LocalizationMeta {
public:
    struct Parameters {
        float characterSizeFactor = 1;
        float lineSpacingFactor = 1;
    };

    explicit LocalizationMeta(std::string_view json) : m_document(json) {}
    Parameters GetStringParameters(std::string_view key) const;

private:
    Base::JsonDocument m_document;
};
BOOST_DESCRIBE_STRUCT(LocalizationMeta::Parameters, (), (characterSizeFactor, lineSpacingFactor))

bool IsBlank(std::string_view text); // nothing but white space

} // namespace Kesmar::UI
