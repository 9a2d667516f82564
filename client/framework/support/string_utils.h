#pragma once

#include <string>
#include <string_view>

namespace Kesmar {

// Bytes are held in strings. Digests are texts of lower-case hexadecimal digits unless they are called bytes.
class StringUtils {
public:
    static int CountLines(std::string_view text);
    static std::string MD5(std::string_view bytes);
    static std::string SHA256(std::string_view bytes);
    static std::string SHA256Bytes(std::string_view bytes);
    static std::string ToString(std::string_view bytes);
};

} // namespace Kesmar
