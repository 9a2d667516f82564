/*
 * Compares digests, signatures, Base64 and AES-256 with known results, then checks that damaged or
 * ill-sized input throws Error. Binary values are spelled in hexadecimal and turned into strings
 * by bytes(), while hex() turns results back into something readable when a test fails. Key,
 * Vector, Plain and Cipher are shared by the encryption tests and belong together: changing one
 * breaks the known result.
 */
#include "base/pack/crypto.h"

#include <gtest/gtest.h>

using namespace Base::Pack;

namespace {

// Takes two digits at a time, so "f58c" becomes the two bytes F5 and 8C. The text needs an even
// number of digits. Building the string byte by byte keeps zero bytes, such as the first one of
// Vector.
std::string bytes(std::string_view hexadecimal) {
    std::string result;
    for (std::size_t i = 0; i < hexadecimal.size(); i += 2)
        result += static_cast<char>(std::stoi(std::string(hexadecimal.substr(i, 2)), nullptr, 16));
    return result;
}

TEST(Digest, KnownValues) {
    EXPECT_EQ(hex(md5("")), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(hex(md5("abc")), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(hex(sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
}

TEST(Signature, KnownValue) { // RFC 4231, case 2
    const std::string signature = hmacSha256("Jefe", "what do ya want for nothing?");
    EXPECT_TRUE(
        equalInConstantTime(hex(signature), "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843"));
    // 31 of 32 bytes agree here, but a shorter text must not pass as equal.
    EXPECT_FALSE(equalInConstantTime(signature, signature.substr(0, 31)));
    EXPECT_FALSE(equalInConstantTime(signature, hmacSha256({}, "what do ya want for nothing?")));
}

TEST(Base64, BothWaysForEveryRestAndAlphabet) {
    struct {
        const char *bytes, *text;
    } const cases[] = {{"", ""},        {"f", "Zg=="},        {"fo", "Zm8="},
                       {"foo", "Zm9v"}, {"foob", "Zm9vYg=="}, {"\xFB\xFF\xFE", "+//+"},
                       {"\xFF", "/w=="}};
    // The lengths leave a rest of 0, 1 or 2 bytes after groups of three. FB FF FE splits into the
    // six-bit values 62, 63, 63, 62, which reach the last two signs of the alphabet, "+//+".
    for (const auto& c : cases) {
        EXPECT_EQ(base64(c.bytes), c.text);
        EXPECT_EQ(fromBase64(c.text), c.bytes);
    }
    EXPECT_EQ(urlSafeBase64("\xFB\xFF\xFE\xFF"), "-__-_w");
    EXPECT_EQ(fromBase64("-__-_w"), "\xFB\xFF\xFE\xFF");
    EXPECT_EQ(fromBase64(" Zm9v\r\nYg==\n"), "foob");
    // Among these are wrong padding, text after the padding, a foreign character and a single
    // left-over digit. "Zh==" has the right shape, but its unused low bits are not zero, unlike
    // those of "Zg==".
    for (const char* text : {"Z", "Zg===", "Zh==", "Zg==Zg==", "Zm9v=", "=", "====", "Zm.v", "Zm9vY"})
        EXPECT_THROW(fromBase64(text), Error) << text;
}

// The test vector that the standard gives for this mode (NIST SP 800-38A, F.2.5).
const std::string Key = bytes("603deb1015ca71be2b73aef0857d77811f352c073b6108d72d9810a30914dff4");
const std::string Vector = bytes("000102030405060708090a0b0c0d0e0f");
const std::string Plain = bytes("6bc1bee22e409f96e93d7e117393172aae2d8a571e03ac9c9eb76fac45af8e51"
                                "30c81c46a35ce411e5fbc1191a0a52eff69f2445df4f9b17ad2b417be66c3710");
const std::string Cipher = bytes("f58c4c04d6e5f1ba779eabfb5f7bfbd69cfc4e967edb808d679f777bc6702c7d"
                                 "39f23369a9d9bacfa530e26304231461b2eb05e2c39be9fcda6c19078c6a9d1b");

TEST(Aes256, KnownVectorFollowedByAWholeBlockOfPadding) {
    const Aes256 aes(Key, Vector);
    const std::string encrypted = aes.encrypt(Plain);
    EXPECT_EQ(hex(encrypted.substr(0, Cipher.size())), hex(Cipher));
    // Plain is 64 bytes, a multiple of the 16-byte block, and still gains a whole block: 80 bytes
    // come out.
    EXPECT_EQ(encrypted.size(), Cipher.size() + 16);
    EXPECT_EQ(aes.decrypt(encrypted), Plain);
}

TEST(Aes256, EveryLengthComesBack) {
    const Aes256 aes(randomBytes(Aes256::KeySize), randomBytes(Aes256::VectorSize));
    // Sizes 0 to 33 take in both sides of the block borders at 16 and 32.
    for (std::size_t size = 0; size <= 33; ++size) {
        const std::string text(size, 'x');
        EXPECT_EQ(aes.decrypt(aes.encrypt(text)), text);
    }
}

TEST(Aes256, RefusesWhatItDidNotEncrypt) {
    const Aes256 aes(Key, Vector);
    const std::string encrypted = aes.encrypt(Plain);
    EXPECT_THROW(aes.decrypt(""), Error);
    EXPECT_THROW(aes.decrypt(encrypted.substr(1)), Error);
    EXPECT_THROW(aes.decrypt(Cipher), Error); // without the block of padding
    EXPECT_THROW(Aes256(std::string(32, 'k'), Vector).decrypt(encrypted), Error);
    // Swapped arguments give a key of 16 bytes and a vector of 32, neither of which fits.
    EXPECT_THROW(Aes256(Vector, Key), Error);
    EXPECT_THROW(Aes256(Key, ""), Error);
}

TEST(RandomBytes, AreNeverTheSame) {
    EXPECT_EQ(randomBytes(32).size(), 32u);
    EXPECT_NE(randomBytes(32), randomBytes(32));
}

} // namespace
