#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// The folders of the app, without a separator at the end.
class Folders {
public:
    static const std::string& content();
    static const std::string& persistent();     // what must survive
    static const std::string& temporaryCache(); // what can be fetched again
    static const std::string& streaming();      // what is shipped as files
};

// Whole files. What fails is told by the result and never thrown.
class Files {
public:
    static std::optional<std::string> read(const std::string& path);
    // The file is complete or as it was before, also when the device loses power.
    static bool write(const std::string& path, std::string_view bytes);
    static bool copy(const std::string& from, const std::string& to);
    static bool exists(const std::string& path);
    static std::vector<std::string> list(const std::string& folder); // names of files and folders, sorted
    static bool remove(const std::string& file);
    static bool removeFolder(const std::string& folder); // with all that it holds; only below the app's own folders

    // The path of a file whose name comes from outside; none for a name that could lead elsewhere.
    static std::optional<std::string> below(const std::string& folder, std::string_view name);
};

} // namespace Engine
