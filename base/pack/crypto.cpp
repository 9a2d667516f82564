#include "base/pack/crypto.h"

#include <algorithm>
#include <limits>
#include <memory>
#include <openssl/crypto.h>
#include <openssl/err.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <utility>

namespace Base::Pack {
namespace {

const unsigned char* read(std::string_view bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }
unsigned char* write(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

[[noreturn]] void fail(const char* text) {
    ERR_clear_error(); // a connection of the same thread would take what is left there for its own error
    throw Error(text);
}

// The library counts in int, and its results are up to a third longer than what goes in.
int length(std::string_view bytes) {
    if (bytes.size() > std::numeric_limits<int>::max() / 2) fail("Too long to encode");
    return static_cast<int>(bytes.size());
}

std::string digest(std::string_view bytes, const EVP_MD* kind) {
    std::string result(EVP_MAX_MD_SIZE, '\0');
    unsigned int size = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), write(result), &size, kind, nullptr)) fail("No digest of this kind");
    result.resize(size);
    return result;
}

} // namespace

std::string md5(std::string_view bytes) { return digest(bytes, EVP_md5()); }
std::string sha256(std::string_view bytes) { return digest(bytes, EVP_sha256()); }

std::string hmacSha256(std::string_view key, std::string_view bytes) {
    std::string result(32, '\0');
    const char* const keyBytes = key.empty() ? "" : key.data(); // null would mean "the key used before"
    if (!HMAC(EVP_sha256(), keyBytes, length(key), read(bytes), bytes.size(), write(result), nullptr)) {
        fail("Cannot sign");
    }
    return result;
}

bool equalInConstantTime(std::string_view one, std::string_view other) {
    return one.size() == other.size() && CRYPTO_memcmp(one.data(), other.data(), one.size()) == 0;
}

std::string hex(std::string_view bytes) {
    std::string result;
    result.reserve(bytes.size() * 2);
    for (const char c : bytes) {
        const auto byte = static_cast<unsigned char>(c);
        result += "0123456789abcdef"[byte >> 4];
        result += "0123456789abcdef"[byte & 15];
    }
    return result;
}

std::string base64(std::string_view bytes) {
    std::string result((bytes.size() + 2) / 3 * 4 + 1, '\0'); // the library ends it with a zero
    result.resize(static_cast<std::size_t>(EVP_EncodeBlock(write(result), read(bytes), length(bytes))));
    return result;
}

std::string urlSafeBase64(std::string_view bytes) {
    std::string text = base64(bytes);
    std::erase(text, '=');
    std::replace(text.begin(), text.end(), '+', '-');
    std::replace(text.begin(), text.end(), '/', '_');
    return text;
}

std::string fromBase64(std::string_view text) {
    std::string plain;
    plain.reserve(text.size() + 3);
    for (const char c : text) {
        if (c == ' ' || c == '\t' || c == '\r' || c == '\n') continue;
        plain += c == '-' ? '+' : c == '_' ? '/' : c;
    }
    while (plain.size() % 4 != 0) plain += '=';

    std::string result(plain.size() / 4 * 3, '\0');
    const bool decoded = EVP_DecodeBlock(write(result), read(plain), length(plain)) >= 0;
    for (std::size_t end = plain.size(); end > 0 && plain[end - 1] == '=' && !result.empty(); --end) result.pop_back();
    // The library also takes padding in the middle and stray bits at the end.
    if (!decoded || base64(result) != plain) fail("Not a Base64 text");
    return result;
}

std::string randomBytes(std::size_t count) {
    std::string result(count, '\0');
    if (RAND_bytes(write(result), length(result)) != 1) fail("No random bytes");
    return result;
}

Aes256::Aes256(std::string key, std::string vector) : m_key(std::move(key)), m_vector(std::move(vector)) {
    if (m_key.size() != KeySize) throw Error("The key needs 32 bytes");
    if (m_vector.size() != VectorSize) throw Error("The initialisation vector needs 16 bytes");
}

std::string Aes256::encrypt(std::string_view bytes) const { return run(bytes, true); }
std::string Aes256::decrypt(std::string_view bytes) const { return run(bytes, false); }

std::string Aes256::run(std::string_view bytes, bool encrypting) const {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  &EVP_CIPHER_CTX_free);
    std::string result(bytes.size() + VectorSize, '\0');
    int size = 0, rest = 0;
    if (!EVP_CipherInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, read(m_key), read(m_vector), encrypting) ||
        !EVP_CipherUpdate(context.get(), write(result), &size, read(bytes), length(bytes)) ||
        !EVP_CipherFinal_ex(context.get(), write(result) + size, &rest))
        fail(encrypting ? "Cannot encrypt" : "Cannot decrypt: damaged, or made with another key");
    result.resize(static_cast<std::size_t>(size + rest));
    return result;
}

} // namespace Base::Pack
