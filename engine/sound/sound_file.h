#pragma once

#include "engine/content/asset.h"

#include <optional>

namespace Engine {

// A recording, from an OGG file.
class SoundFile final : public Asset {
public:
    explicit SoundFile(std::string path = {}) : m_path(std::move(path)) {}

    const std::string& path() const { return m_path; }
    float length() const; // in seconds; 0, with an error in the log, for a damaged file

private:
    std::string m_path;
    mutable std::optional<float> m_length; // once it was needed
};

} // namespace Engine
