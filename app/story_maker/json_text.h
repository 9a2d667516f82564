#pragma once

#include "base/json.h"

#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

namespace StoryMaker {

// A piece of JSON that is put together from smaller ones. Most of what the maker writes are fields of the client's
// classes, which it does not link.
class Json {
public:
    using Member = std::pair<std::string, Json>;

    Json(const char* text) : Json(std::string(text)) {}
    Json(const std::string& text) { Base::JsonWriter(m_text).text(text); }
    Json(bool flag) { Base::JsonWriter(m_text).flag(flag); }
    Json(int number) { Base::JsonWriter(m_text).integer(number); }
    Json(double number) { Base::JsonWriter(m_text).real(number); }
    Json(const std::vector<Json>& elements);
    Json(const std::vector<Member>& members);

    const std::string& text() const { return m_text; }

private:
    std::string m_text;
};

using List = std::vector<Json>;
using Members = std::vector<Json::Member>;

inline Json::Json(const List& elements) : m_text("[") {
    for (const Json& element : elements) m_text += (m_text.size() > 1 ? "," : "") + element.m_text;
    m_text += ']';
}

inline Json::Json(const Members& members) : m_text("{") {
    for (const auto& [name, value] : members)
        m_text += (m_text.size() > 1 ? "," : "") + Json(name).m_text + ':' + value.m_text;
    m_text += '}';
}

// The fields of an object of that class.
inline Json Typed(const std::string& type, Members fields = {}) {
    fields.insert(fields.begin(), {"type", type});
    return fields;
}

} // namespace StoryMaker
