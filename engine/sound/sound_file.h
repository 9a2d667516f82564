#pragma once

#include "engine/content/asset.h"

#include <optional>

namespace Engine {

// A recording, from an OGG file.
class SoundFile final : public Asset {
public:
    explicit SoundFile(std::string path = {});

    const std::string& path() const { return m_path; }
    std::string bytes() const; // empty when the file cannot be read
    float length() const;      // in seconds; 0, with an error in the log, for a damaged file

private:
    std::string m_path;
    std::string m_bundled;                 // its bytes, since it may outlive its bundle
    mutable std::optional<float> m_length; // once it was needed
};

} // namespace Engine
