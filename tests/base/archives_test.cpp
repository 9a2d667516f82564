/*
 * Checks that gzip and zip give back what was packed, keep to their limits and notice damage.
 * Several zip tests forge archives by editing the bytes that writeZip made, so they rely on the
 * zip layout: "PK\3\4" starts a file, "PK\1\2" its entry in the list and "PK\5\6" the end record.
 */
#include "base/pack/gzip.h"
#include "base/pack/zip.h"

#include <gtest/gtest.h>

using namespace Base::Pack;

namespace {

using Strings = std::vector<std::string>;

std::string longText() {
    std::string text;
    // The largest square, 29999 * 29999 = 899,940,001, still fits a 32-bit int. The text has
    // digits only, which is why it must shrink below two thirds.
    for (int i = 0; i < 30000; ++i) text += std::to_string(i * i);
    return text;
}

void replaceAll(std::string& text, std::string_view from, std::string_view to) {
    // Going on behind the inserted text keeps the loop finite even if that text contains the one
    // sought. In an archive both texts must be equally long, or the stored lengths and offsets no
    // longer fit.
    for (std::size_t at = text.find(from); at != text.npos; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
}

std::string littleEndian(std::size_t number, int bytes) {
    // The lowest byte comes first: 300 in two bytes becomes 2C 01.
    std::string result;
    for (; bytes > 0; --bytes, number >>= 8) result += static_cast<char>(number & 0xFF);
    return result;
}

// Lists the same file many times, which is much quicker than packing many.
std::string archiveListingOneFile(std::size_t times) {
    const std::string bytes = writeZip({{"a", "x"}});
    const std::size_t list = bytes.find("PK\1\2"), end = bytes.find("PK\5\6");
    const std::string entry = bytes.substr(list, end - list);
    std::string result = bytes.substr(0, list);
    for (std::size_t i = 0; i < times; ++i) result += entry;
    // From byte 8 the end record holds the number of entries twice, then the size of the list. The
    // offset after them stays right, because the list still starts at the same place. Two bytes
    // can count up to 65,535 entries.
    const std::string counts = littleEndian(times, 2) + littleEndian(times, 2) + littleEndian(times * entry.size(), 4);
    return result + bytes.substr(end).replace(8, counts.size(), counts);
}

TEST(Gzip, ComesBackAlsoInPiecesAndFromSeveralStreams) {
    const std::string text = longText();
    const std::string packed = gzip(text);
    EXPECT_TRUE(packed.starts_with("\x1F\x8B"));
    EXPECT_LT(packed.size(), text.size() * 2 / 3);
    EXPECT_EQ(gunzip(packed), text);
    EXPECT_EQ(gunzip(gzip("")), "");
    // Streams placed one after the other unpack to their joined contents.
    EXPECT_EQ(gunzip(gzip("one ") + gzip("two")), "one two");

    GzipWriter writer;
    for (std::size_t at = 0; at < text.size(); at += 512) writer.add(std::string_view(text).substr(at, 512));
    EXPECT_EQ(gunzip(writer.finish()), text);
    EXPECT_THROW(writer.add("more"), Error);
}

TEST(Gzip, RefusesMoreThanItMayUnpack) {
    const std::string bomb = gzip(std::string(1'000'000, '\0'));
    EXPECT_EQ(gunzip(bomb, 1'000'000).size(), 1'000'000u);
    EXPECT_THROW(gunzip(bomb, 999'999), Error);
    // The limit holds for all streams together, not for each one.
    EXPECT_THROW(gunzip(bomb + bomb, 1'000'000), Error);
}

TEST(Gzip, DamageIsNoticedWhereverItIs) {
    const std::string text = "The butler hid the letter, the letter named the butler.";
    const std::string packed = gzip(text);
    for (std::size_t size = 0; size < packed.size(); ++size)
        EXPECT_THROW(gunzip(packed.substr(0, size)), Error) << size;
    EXPECT_THROW(gunzip(packed + "x"), Error);
    for (std::size_t bit = 0; bit < packed.size() * 8; ++bit) {
        std::string damaged = packed;
        // The shift binds tighter than the xor, so exactly one bit flips: bit 10 is the bit of
        // value 4 in byte 1.
        damaged[bit / 8] = static_cast<char>(damaged[bit / 8] ^ 1 << bit % 8);
        try {
            EXPECT_EQ(gunzip(damaged), text) << bit; // notes in the header do not matter
        } catch (const Error&) {
        }
    }
}

TEST(Zip, FilesComeBack) {
    const std::string text = longText();
    // The length 2 is needed because the content starts with a zero byte, where a plain literal
    // would end.
    ZipReader archive(writeZip({{"levels.json", text}, {"art/böse.png", std::string("\0\xFF", 2)}, {"empty", ""}}));
    EXPECT_EQ(archive.names(), (Strings{"art/böse.png", "empty", "levels.json"}));
    EXPECT_EQ(archive.read("levels.json"), text);
    EXPECT_EQ(archive.read("art/böse.png"), std::string("\0\xFF", 2));
    EXPECT_EQ(archive.read("empty"), "");
    EXPECT_EQ(archive.read("Levels.json"), std::nullopt);
    EXPECT_EQ(archive.read("levels.json"), text);
    EXPECT_EQ(ZipReader(writeZip({})).names(), Strings{});
}

TEST(Zip, FoldersAreNoFiles) {
    std::string bytes = writeZip({{"art_", ""}, {"art/a", "x"}});
    // An entry whose name ends in a slash is a folder. The name is changed after packing, in the
    // file's header and in the list alike.
    replaceAll(bytes, "art_", "art/");
    EXPECT_EQ(ZipReader(bytes).names(), Strings{"art/a"});
}

TEST(Zip, NamesStayBelowTheArchive) {
    for (const std::string name : {"../a", "/a", "a/../../b", "a/..", "a//b", "./a", "..", "..\\a", "C:/a", "//"}) {
        // The placeholder is as long as the bad name, so the swap moves no other byte. The name
        // can thus reach the reader although writeZip refuses it.
        std::string bytes = writeZip({{"fine", "x"}, {std::string(name.size(), '#'), "x"}});
        replaceAll(bytes, std::string(name.size(), '#'), name);
        EXPECT_THROW(ZipReader{bytes}, Error) << name;
        EXPECT_THROW(writeZip({{name, "x"}}), Error) << name;
    }
}

TEST(Zip, RefusesMoreThanItMayUnpack) {
    const std::string bytes = writeZip({{"a", std::string(600, 'x')}, {"b", std::string(400, 'x')}});
    EXPECT_EQ(ZipReader(bytes, 1000).names().size(), 2u);
    // The sizes add up to 600 + 400 = 1000, and one byte less is refused on opening, before a file
    // is read.
    EXPECT_THROW(ZipReader(bytes, 999), Error);

    // The limit counts entries, not different names: all these copies come out as the one name
    // "a".
    EXPECT_EQ(ZipReader(archiveListingOneFile(ZipEntryLimit)).names(), Strings{"a"});
    EXPECT_THROW(ZipReader{archiveListingOneFile(ZipEntryLimit + 1)}, Error);
}

TEST(Zip, SizesThatLieAreNoticed) {
    const std::string bytes = writeZip({{"a", std::string(100'000, 'x')}});
    // The unpacked size stands 22 bytes into the file's header and 24 bytes into its list entry.
    // Both get the same lie, so they agree with each other and only unpacking the 100,000 bytes
    // can reveal it.
    const std::size_t local = bytes.find("PK\3\4") + 22;
    const std::size_t central = bytes.find("PK\1\2") + 24;
    for (const std::size_t size : {10, 10'000'000}) {
        std::string lie = bytes;
        lie.replace(local, 4, littleEndian(size, 4)).replace(central, 4, littleEndian(size, 4));
        ZipReader archive(lie);
        EXPECT_THROW(archive.read("a"), Error);
    }
}

TEST(Zip, DamageNeverGivesOtherContent) {
    const std::string text = "The butler hid the letter, the letter named the butler.";
    const std::string bytes = writeZip({{"a", text}, {"b", text}});
    const auto expectTextOrError = [&text](const std::string& damaged, std::size_t place) {
        try {
            ZipReader archive(damaged);
            // Damage to a stored name can make the file unfindable. That counts as passed, as only
            // wrong content is a failure here.
            for (const char* name : {"a", "b"}) EXPECT_EQ(archive.read(name).value_or(text), text) << place;
        } catch (const Error&) {
        }
    };
    // Each shortened archive must be refused on opening, without a read.
    for (std::size_t size = 0; size < bytes.size(); ++size) EXPECT_THROW(ZipReader(bytes.substr(0, size)), Error);
    for (std::size_t bit = 0; bit < bytes.size() * 8; ++bit) {
        std::string damaged = bytes;
        damaged[bit / 8] = static_cast<char>(damaged[bit / 8] ^ 1 << bit % 8);
        expectTextOrError(damaged, bit);
    }
}

} // namespace
