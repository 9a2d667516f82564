/*
 * Turns colours, curves, call arguments and rows of floats into JSON and back. Colours, curves and
 * rows are checked for their form, and a wrong one ends in `fail` with what was expected. A colour
 * or curve is assigned only after its checks, while a row is filled number by number.
 */
#include "engine/content/field_kinds.h"

#include <charconv>
#include <cmath>

namespace Engine::Content {

void readNumbers(Base::JsonView json, float* numbers, std::size_t count) {
    if (!json.isList() || json.size() > count) json.fail("expected up to " + std::to_string(count) + " numbers");
    // A shorter list leaves the rest as it was: [1] read into a Vector2 sets x and keeps y.
    for (const Base::JsonView number : json) *numbers++ = number.real32();
}

void writeNumbers(Base::JsonWriter& json, const float* numbers, std::size_t count) {
    json.beginList(true);
    for (std::size_t i = 0; i < count; ++i) json.real(numbers[i]);
    json.endList();
}

} // namespace Engine::Content

namespace Base {

void CustomField<Engine::Colour>::read(Engine::Colour& value, JsonView json) {
    const std::string_view text = json.text();
    std::uint32_t bits = 0;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
    // The sizes 7 and 9 count the #. `from_chars` stops without an error at a later character that
    // is no hexadecimal digit, as at the g of #12345g, so `end` must be checked too.
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9) || error != std::errc() ||
        end != text.data() + text.size()) {
        json.fail("expected a colour like #rrggbb or #rrggbbaa");
    }
    // #ff8000 becomes ff8000ff, which is opaque. Then `part(16)` takes out 80, that is 128, and
    // gives 128 / 255, about 0.5.
    if (text.size() == 7) bits = bits << 8 | 255;
    const auto part = [bits](int shift) { return float(bits >> shift & 255) / 255; };
    value = {part(24), part(16), part(8), part(0)};
}

void CustomField<Engine::Colour>::write(const Engine::Colour& value, JsonWriter& json) {
    std::string text = "#";
    for (const float part : {value.r, value.g, value.b, value.a}) {
        // Clamping keeps the byte within 0 to 255, and so both digits within the table. 0.5 gives
        // 127.5, rounded to 128, which is written as 80.
        const int byte = int(std::lround(std::clamp(part, 0.f, 1.f) * 255));
        text += "0123456789abcdef"[byte / 16];
        text += "0123456789abcdef"[byte % 16];
    }
    json.text(text);
}

void CustomField<Engine::Curve>::read(Engine::Curve& value, JsonView json) {
    if (!json.isList()) json.fail("expected a list of [time, value]");
    std::vector<Engine::Curve::Key> keys;
    for (const JsonView key : json) {
        // `readNumbers` would also take a shorter list, so the size is checked here.
        if (!key.isList() || key.size() != 2) key.fail("expected [time, value]");
        Engine::Vector2 pair;
        Engine::Content::readNumbers(key, &pair.x, 2);
        keys.push_back({pair.x, pair.y});
    }
    value = Engine::Curve(std::move(keys));
}

void CustomField<Engine::Curve>::write(const Engine::Curve& value, JsonWriter& json) {
    json.beginList();
    for (const auto& [time, at] : value.keys()) {
        const float key[] = {time, at};
        Engine::Content::writeNumbers(json, key, 2);
    }
    json.endList();
}

// The JSON kind picks the type. Integers are asked for before numbers, so 3 is held as an integer
// and 2.5 as a double.
void CustomField<Engine::Argument>::read(Engine::Argument& value, JsonView json) {
    if (json.isNull()) {
        value = {};
    } else if (json.isFlag()) {
        value = json.flag();
    } else if (json.isInteger()) {
        value = json.integer();
    } else if (json.isNumber()) {
        value = json.real64();
    } else {
        value = std::string(json.text());
    }
}

void CustomField<Engine::Argument>::write(const Engine::Argument& value, JsonWriter& json) {
    // The last branch takes what remains, the text. A type added to `Argument` would land there
    // too.
    std::visit(
        [&]<class T>(const T& held) {
            if constexpr (std::is_same_v<T, std::monostate>) {
                json.null();
            } else if constexpr (std::is_same_v<T, bool>) {
                json.flag(held);
            } else if constexpr (std::is_same_v<T, std::int64_t>) {
                json.integer(held);
            } else if constexpr (std::is_same_v<T, double>) {
                json.real(held);
            } else {
                json.text(held);
            }
        },
        value);
}

} // namespace Base
