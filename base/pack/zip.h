#pragma once

#include "base/pack/error.h"

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct zip;

namespace Base::Pack {

inline constexpr std::size_t ZipEntryLimit = 10'000;

// The files of a zip archive that lies in memory. An archive with an entry that is no plain relative path, with too
// many entries or with too much in them is refused as a whole.
class ZipReader {
public:
    explicit ZipReader(std::string archive, std::size_t limit = UnpackLimit);

    std::vector<std::string> names() const;          // sorted
    std::uint64_t size(std::string_view name) const; // unpacked, without unpacking it; 0 when there is no such file
    std::optional<std::string> read(std::string_view name); // none when there is no such file

private:
    struct Entry {
        std::uint64_t index, size;
    };
    struct Discard {
        void operator()(zip* archive) const;
    };

    std::string m_bytes;
    std::unique_ptr<zip, Discard> m_archive;
    std::map<std::string, Entry, std::less<>> m_entries;
};

// A file to be put into an archive.
struct ZipFile {
    std::string name, bytes;
};

// The archive is the same whenever and wherever it is made.
std::string writeZip(const std::vector<ZipFile>& files);

} // namespace Base::Pack
