#include "base/json_forms.h"

#include "base/json.h"
#include "base/text.h"

#include <algorithm>
#include <vector>

namespace Base {

void writeValue(JsonView value, JsonWriter& json, bool sortsKeys) {
    std::vector<JsonView> inside;
    for (const JsonView one : value) inside.push_back(one);

    if (value.isObject()) {
        if (sortsKeys) std::ranges::stable_sort(inside, {}, &JsonView::key);
        json.beginObject();
        for (const JsonView member : inside) {
            json.key(member.key());
            writeValue(member, json, sortsKeys);
        }
        json.endObject();
    } else if (value.isList()) {
        json.beginList(std::ranges::all_of(inside, &JsonView::isNumber));
        for (const JsonView element : inside) writeValue(element, json, sortsKeys);
        json.endList();
    } else if (value.isInteger()) {
        value.real64() < 0 ? json.integer(value.integer()) : json.unsignedInteger(value.unsignedInteger());
    } else if (value.isNumber()) {
        json.real(value.real64());
    } else if (value.isText()) {
        json.text(value.text());
    } else if (value.isFlag()) {
        json.flag(value.flag());
    } else {
        json.null();
    }
}

std::string withSortedKeys(std::string_view json, bool indented) {
    std::string sorted;
    JsonWriter writer(sorted, indented);
    writeValue(JsonDocument(json).root(), writer, true);
    return sorted;
}

// Such characters stand only inside texts, so nothing has to be parsed.
std::string withAsciiOnly(std::string_view json) {
    std::string ascii;
    const auto escape = [&ascii](char32_t unit) {
        ascii += "\\u";
        for (int shift = 12; shift >= 0; shift -= 4) ascii += "0123456789abcdef"[(unit >> shift) & 15];
    };
    for (const char32_t character : codePoints(json)) {
        if (character < 0x80) {
            ascii += char(character);
        } else if (character < 0x10000) {
            escape(character);
        } else {
            escape(0xd800 + ((character - 0x10000) >> 10));
            escape(0xdc00 + (character & 0x3ff));
        }
    }
    return ascii;
}

} // namespace Base
