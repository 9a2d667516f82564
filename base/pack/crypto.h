#pragma once

#include "base/pack/error.h"

#include <string>
#include <string_view>

// Bytes are held in strings here.
namespace Base::Pack {

std::string md5(std::string_view bytes);    // 16 bytes; `hex(md5(text))` is the usual form
std::string sha256(std::string_view bytes); // 32 bytes
std::string hex(std::string_view bytes);    // in lower case

std::string hmacSha256(std::string_view key, std::string_view bytes); // 32 bytes
// Takes the same time wherever the two differ, so that a signature cannot be guessed byte by byte.
bool equalInConstantTime(std::string_view one, std::string_view other);

std::string base64(std::string_view bytes);
std::string urlSafeBase64(std::string_view bytes); // with "-" and "_", without padding
// Reads the usual and the URL-safe alphabet, with or without padding, and passes over white space.
std::string fromBase64(std::string_view text);

// Random enough for keys.
std::string randomBytes(std::size_t count);

// AES-256 in CBC mode with PKCS7 padding. It hides the data but does not sign it: damaged data may still decrypt.
class Aes256 {
public:
    static constexpr std::size_t KeySize = 32, VectorSize = 16;

    Aes256(std::string key, std::string vector);

    std::string encrypt(std::string_view bytes) const;
    std::string decrypt(std::string_view bytes) const;

private:
    std::string run(std::string_view bytes, bool encrypting) const;

    std::string m_key, m_vector;
};

} // namespace Base::Pack
