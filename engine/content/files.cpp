#include "engine/content/files.h"

#include <algorithm>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <unistd.h>

namespace Engine {

namespace fs = std::filesystem;

static std::string contentFolder, dataFolder;

void Folders::set(std::string content, std::string data) {
    contentFolder = std::move(content);
    dataFolder = std::move(data);
    std::error_code error;
    fs::create_directories(persistent(), error);
    fs::create_directories(temporaryCache(), error);
}
std::string Folders::content() { return contentFolder; }
std::string Folders::streaming() { return contentFolder + "/streaming"; }
std::string Folders::persistent() { return dataFolder + "/persistent"; }
std::string Folders::data() { return dataFolder; }
std::string Folders::temporaryCache() { return dataFolder + "/cache"; }

std::optional<std::string> Files::read(const std::string& path) {
    std::error_code error;
    if (!fs::is_regular_file(path, error)) return std::nullopt;
    std::ifstream file(path, std::ios::binary);
    std::ostringstream bytes;
    bytes << file.rdbuf();
    if (!file || !bytes) return std::nullopt;
    return std::move(bytes).str();
}

static bool writeAndFlush(const std::string& path, std::string_view bytes) {
    const int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return false;
    bool isWritten = true;
    while (isWritten && !bytes.empty()) {
        const ssize_t count = ::write(file, bytes.data(), bytes.size());
        isWritten = count > 0;
        if (isWritten) bytes.remove_prefix(std::size_t(count));
    }
    isWritten = isWritten && ::fsync(file) == 0;
    return ::close(file) == 0 && isWritten;
}

bool Files::write(const std::string& path, std::string_view bytes) {
    const std::string beside = path + ".new";
    if (writeAndFlush(beside, bytes) && std::rename(beside.c_str(), path.c_str()) == 0) return true;
    remove(beside);
    return false;
}

bool Files::copy(const std::string& from, const std::string& to) {
    const auto bytes = read(from);
    return bytes && write(to, *bytes);
}

bool Files::exists(const std::string& path) {
    std::error_code error;
    return fs::exists(path, error);
}

std::vector<std::string> Files::list(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        names.push_back(entry->path().filename());
    }
    std::sort(names.begin(), names.end());
    return names;
}

bool Files::remove(const std::string& file) {
    std::error_code error;
    return !fs::is_directory(fs::symlink_status(file, error)) && fs::remove(file, error);
}

bool Files::removeFolder(const std::string& folder) {
    std::error_code error;
    const fs::path wanted = fs::weakly_canonical(folder, error);
    if (error || folder.empty()) return false;
    for (const std::string& own : {Folders::persistent(), Folders::temporaryCache()}) {
        const fs::path relative = wanted.lexically_relative(fs::weakly_canonical(own, error));
        if (!error && !relative.empty() && relative != "." && *relative.begin() != "..") {
            return fs::remove_all(wanted, error) > 0 && !error; // which does not follow links
        }
    }
    return false;
}

std::optional<std::string> Files::below(const std::string& folder, std::string_view name) {
    const auto isPlain = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-' ||
               c == '.';
    };
    if (name.empty() || name.size() > 128 || name.front() == '.' || !std::all_of(name.begin(), name.end(), isPlain)) {
        return std::nullopt;
    }
    return folder + '/' + std::string(name);
}

} // namespace Engine
