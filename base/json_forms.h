#pragma once

#include <string>
#include <string_view>

// Other forms of a JSON text, which say the same.
namespace Base {

class JsonView;
class JsonWriter;

void writeValue(JsonView value, JsonWriter& json, bool sortsKeys = false); // of any kind

// The members of every object are ordered by the bytes of their names. Throws JsonError.
std::string withSortedKeys(std::string_view json, bool indented);

// Every character beyond ASCII becomes "\uXXXX", or two of them.
std::string withAsciiOnly(std::string_view json);

} // namespace Base
