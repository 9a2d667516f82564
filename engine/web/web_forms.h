#pragma once

#include <string>
#include <string_view>

// How texts and files are put into a request.
namespace Engine {

// For a part of an address: all but letters, digits and "-._~" becomes "%XX".
std::string percentEncoded(std::string_view text);

// The body of a form with one file, and the "Content-Type" that goes with it.
struct MultipartBody {
    std::string contentType, bytes;

    static MultipartBody ofFile(std::string_view field, std::string_view fileName, std::string_view mimeType,
                                std::string_view content);
};

} // namespace Engine
