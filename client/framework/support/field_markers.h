#pragma once

#include "base/fields.h"
#include "client/framework/localization/localized_element.h"
#include "client/framework/support/value.h"

#include <cstdint>
#include <iterator>
#include <set>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// Markers say how a tool shows a field, or what a check expects of it.

namespace Highfold {
// The field is a picture that the inspector shows for reference.
class ReferenceImageAttribute {};
class CharacterKeyAttribute {};  // the text is the key of a character in the story
class FeaturedImageAttribute {}; // the text names a featured image of the scene

// The text is the key of an item's name or description, of a dialogue line, of an action's name.
class ItemNameKeyAttribute {};
class ItemDescriptionKeyAttribute {};
class DialogueTextKeyAttribute {};
class ActionNameKeyAttribute {};

// The text chooses a custom portrait. The fields beside it that hold the emotion and the character have these names.
struct CustomEmotionAttribute {
    std::string emotionSourceField, characterSourceField;
};

// The text gives a custom portrait its name. It counts while the emotion in the field beside it is `Custom`.
struct CustomAttribute {
    std::string sourceField;
};
} // namespace Highfold

namespace Kesmar {

// Tools show the field, but do not let it be changed.
class ReadOnlyAttribute {};

// The text is one of the names of an enumeration.
class EnumStringAttribute {
public:
    template<class E> static EnumStringAttribute of() { return EnumStringAttribute(Base::enumerationOf<E>()); }
    const std::vector<std::string>& Values() const { return m_values; }

private:
    explicit EnumStringAttribute(const Base::Enumeration& enumeration);
    std::vector<std::string> m_values;
};

enum class Warnings : std::uint32_t {
    None = 0,
    EngineUpdate = 1, // a frame hook of the engine's own in place of the update manager's passes
    Any = 0xffffffff
};

// Checks do not give these warnings for the member.
class SuppressWarningAttribute {
public:
    explicit SuppressWarningAttribute(Warnings warnings = Warnings::Any) : m_warnings(warnings) {}
    bool Suppresses(Warnings warning) const { return std::uint32_t(m_warnings) & std::uint32_t(warning); }
    template<class T> static bool Suppresses(std::string_view member, Warnings warning); // also one from a base of T

private:
    Warnings m_warnings;
};

} // namespace Kesmar

namespace Kesmar::Data {

// Names the fields of a record that a tool is to show.
class IncludedFieldsAttribute {
public:
    explicit IncludedFieldsAttribute(std::vector<std::string> fieldNames) : m_fieldNames(std::move(fieldNames)) {}
    bool IsFieldIncluded(std::string_view fieldName) const;

private:
    std::vector<std::string> m_fieldNames;
};

} // namespace Kesmar::Data

namespace Dunmere {

// The text matches a pattern somewhere.
class RegexAttribute {
public:
    using Messages = std::set<std::string>;

    RegexAttribute(std::string pattern, std::string helpMessage)
        : pattern(std::move(pattern)), helpMessage(std::move(helpMessage)) {}
    const std::string pattern, helpMessage;

    // What is wrong in a record and in everything inside it.
    template<class T> static Messages Validate(const T& object) {
        Messages messages;
        Visit(object, messages);
        return messages;
    }
    Messages ValidateRegex(const std::string& value, std::string_view field) const;

private:
    template<class T> static void Visit(const T& value, Messages& messages);
    template<class T> static void VisitFields(const T& object, Messages& messages);
};

} // namespace Dunmere

namespace Kesmar {

// One marker on the field of that name.
struct FieldMarker {
    std::string_view field;
    std::variant<ReadOnlyAttribute, EnumStringAttribute, SuppressWarningAttribute, UI::LocalizationAttribute,
                 Highfold::ReferenceImageAttribute, Highfold::CharacterKeyAttribute, Highfold::FeaturedImageAttribute,
                 Highfold::ItemNameKeyAttribute, Highfold::ItemDescriptionKeyAttribute,
                 Highfold::DialogueTextKeyAttribute, Highfold::ActionNameKeyAttribute, Highfold::CustomEmotionAttribute,
                 Highfold::CustomAttribute, Dunmere::RegexAttribute>
        marker;
};

// The markers of a type's own fields. Specialise it beside a type that has some:
//   template<> inline std::vector<FieldMarker> Kesmar::fieldMarkers<Luck>() {
//       return {{"group", Dunmere::RegexAttribute("^[a-z]+$", "Small letters only")}};
//   }
template<class T> std::vector<FieldMarker> fieldMarkers() { return {}; }

template<class T, class Visit> void visitBases(Visit visit) {
    [&]<template<class...> class List, class... D>(List<D...>) {
        (visit.template operator()<typename D::type>(), ...);
    }(boost::describe::describe_bases<T, boost::describe::mod_any_access>());
}

template<class T> bool SuppressWarningAttribute::Suppresses(std::string_view member, Warnings warning) {
    bool isSuppressed = false;
    visitBases<T>([&]<class B>() { isSuppressed |= Suppresses<B>(member, warning); });
    for (const FieldMarker& mark : fieldMarkers<T>()) {
        const auto* attribute = std::get_if<SuppressWarningAttribute>(&mark.marker);
        isSuppressed |= mark.field == member && attribute && attribute->Suppresses(warning);
    }
    return isSuppressed;
}

} // namespace Kesmar

namespace Dunmere {

template<class T> void RegexAttribute::Visit(const T& value, Messages& messages) {
    if constexpr (std::is_same_v<T, std::string>) {
        // has no fields
    } else if constexpr (requires { std::begin(value); }) {
        for (const auto& element : value) Visit(element, messages);
    } else if constexpr (boost::describe::has_describe_members<T>::value) {
        VisitFields(value, messages);
    } else if constexpr (
        requires { typename T::element_type; } || requires { value.has_value(); }) {
        if (value) Visit(*value, messages);
    }
}

template<class T> void RegexAttribute::VisitFields(const T& object, Messages& messages) {
    Kesmar::visitBases<T>([&]<class B>() { VisitFields<B>(object, messages); });
    const std::vector<Kesmar::FieldMarker> markers = Kesmar::fieldMarkers<T>();
    const auto visit = [&](std::string_view name, const auto& value) {
        if constexpr (std::is_constructible_v<Kesmar::Value, decltype(value)>) {
            for (const Kesmar::FieldMarker& mark : markers) {
                const auto* attribute = std::get_if<RegexAttribute>(&mark.marker);
                if (!attribute || mark.field != name) continue;
                messages.merge(attribute->ValidateRegex(Kesmar::Value(value).ToText(), name));
            }
        }
        Visit(value, messages);
    };
    [&]<template<class...> class List, class... D>(List<D...>) {
        (visit(D::name, object.*D::pointer), ...);
    }(boost::describe::describe_members<T, boost::describe::mod_any_access>());
}

} // namespace Dunmere
