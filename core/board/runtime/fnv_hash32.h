/*
 * Folds numbers and texts byte by byte into one running state, so the order of the inputs counts
 * and the value can be read between them.
 */
#pragma once

#include <cstdint>
#include <string_view>

namespace Core::GameShared {

// 32-bit FNV-1a. Numbers count as their bytes, least significant first, texts as UTF-8 without length or end.
class FNVHash32 {
public:
    static constexpr uint32_t OffsetBasis = 0x811C9DC5;
    static constexpr uint32_t FnvPrime = 16777619;

    void ResetState() { m_hash = OffsetBasis; }

    void InputInt(int32_t value) { InputNumber(static_cast<uint32_t>(value)); }
    void InputLong(int64_t value) { InputNumber(static_cast<uint64_t>(value)); }
    void InputBytes(std::string_view bytes) {
        for (const char byte : bytes) InputByte(static_cast<uint8_t>(byte));
    }
    // As no length goes in, "ab" followed by "c" hashes like "abc".
    void InputString(std::string_view text) { InputBytes(text); }

    int32_t Value() const { return static_cast<int32_t>(m_hash); }

private:
    void InputByte(uint8_t byte) { m_hash = (m_hash ^ byte) * FnvPrime; }
    template<class Unsigned> void InputNumber(Unsigned value) {
        // Shifts make the byte order independent of the machine: the int 0x0102 goes in as 02, 01,
        // 00, 00.
        for (size_t i = 0; i < sizeof(value); ++i) InputByte(static_cast<uint8_t>(value >> (8 * i)));
    }

    uint32_t m_hash = OffsetBasis;
};

} // namespace Core::GameShared
