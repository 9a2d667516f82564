/*
 * Loads recordings from the bundle or from disk and works out their length from the OGG headers
 * alone, without decoding any audio.
 */
#include "engine/sound/sound_file.h"

#include "engine/content/bundle.h"
#include "engine/content/files.h"
#include "engine/log/log.h"
#include "engine/sound/files.h"

#include <cstring>

namespace Engine {

// An OGG file consists of pages. The first one says how many samples make a second, the last one how many there are.
static float lengthOf(const std::string& file) {
    // Reads a number whose lowest byte comes first, so it starts from the last byte: 44 AC 00 00
    // in hex gives 44100.
    const auto number = [&](std::size_t at, std::size_t bytes) {
        std::uint64_t value = 0;
        while (bytes-- > 0) value = value << 8 | std::uint8_t(file[at + bytes]);
        return value;
    };
    constexpr std::size_t Header = 27; // of a page
    const std::size_t vorbis = file.find("\x01vorbis"), last = file.rfind("OggS");
    if (vorbis == file.npos || vorbis + 16 > file.size() || last == file.npos || last + Header > file.size()) return 0;
    // The rate lies 12 bytes into the first Vorbis header, the sample count 6 bytes into the last
    // page: 88200 samples at 44100 make 2 seconds.
    const std::uint64_t rate = number(vorbis + 12, 4), samples = number(last + 6, 8);
    return rate == 0 ? 0 : float(double(samples) / double(rate));
}

SoundFile::SoundFile(std::string path) : m_path(std::move(path)) {
    if (const std::string* bundled = Bundle::file(m_path)) m_bundled = *bundled;
}

std::string SoundFile::bytes() const { return m_bundled.empty() ? Files::read(m_path).value_or("") : m_bundled; }

// Even a failed result is kept, so the file is read and the error logged once.
float SoundFile::length() const {
    if (!m_length) {
        m_length = lengthOf(bytes());
        if (*m_length <= 0) Log::error(m_path + " is no sound");
    }
    return *m_length;
}

Ref<Object> readSound(const Assets::File& file) {
    // The asset's name is the part behind the last slash, which is what a switch compares; without
    // a slash it is the whole name.
    return makeAsset<SoundFile>(file.name.substr(file.name.rfind('/') + 1), file.path);
}

} // namespace Engine
