#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <string_view>

namespace Server {

// A folder whose files may be asked for. It is looked at anew each time, so a file can be changed while the server
// runs.
class ServedFolder {
public:
    struct File {
        std::string bytes;
        std::int64_t modified = 0; // in seconds since 1970
    };

    explicit ServedFolder(std::string path) : m_path(std::move(path)) {}

    const std::string& Path() const { return m_path; }
    std::set<std::string> Names() const;
    // None for all but the listed names, so that no name can lead elsewhere.
    std::optional<File> Read(const std::string& name) const;

private:
    std::string m_path;
};

std::string MediaTypeOf(std::string_view fileName);

} // namespace Server
