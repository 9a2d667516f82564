#include "engine/web/web_forms.h"

#include <stdexcept>

namespace Engine {

template<class Test> static std::string encodedWhere(std::string_view text, Test mustBeEncoded) {
    std::string encoded;
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        if (mustBeEncoded(c)) {
            encoded += {'%', "0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]};
        } else {
            encoded += c;
        }
    }
    return encoded;
}

std::string percentEncoded(std::string_view text) {
    return encodedWhere(text, [](char c) {
        const bool isAlphanumeric = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9');
        return !isAlphanumeric && c != '-' && c != '.' && c != '_' && c != '~';
    });
}

MultipartBody MultipartBody::ofFile(std::string_view field, std::string_view fileName, std::string_view mimeType,
                                    std::string_view content) {
    if (mimeType.find_first_of("\r\n") != std::string_view::npos)
        throw std::invalid_argument("A media type has one line");
    const auto quoted = [](std::string_view name) {
        return '"' + encodedWhere(name, [](char c) { return c == '"' || c == '\r' || c == '\n'; }) + '"';
    };
    std::string boundary = "boundary0";
    for (int number = 1; content.find(boundary) != std::string_view::npos; ++number) {
        boundary = "boundary" + std::to_string(number);
    }
    return {"multipart/form-data; boundary=" + boundary,
            "--" + boundary + "\r\nContent-Disposition: form-data; name=" + quoted(field) +
                "; filename=" + quoted(fileName) + "\r\nContent-Type: " + std::string(mimeType) + "\r\n\r\n" +
                std::string(content) + "\r\n--" + boundary + "--\r\n"};
}

} // namespace Engine
