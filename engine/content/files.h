#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// The folders of the app, without a separator at the end.
class Folders {
public:
    static std::string content();        // what the program shows and plays
    static std::string streaming();      // the part of it that is used as files
    static std::string persistent();     // what must survive
    static std::string temporaryCache(); // what can be fetched again
    static std::string data();           // where these two lie, and what outlives both

    // Where the content lies, and below which folder the app may write. The folders for writing are made.
    static void set(std::string content, std::string data);
};

// Whole files. A failure is told by the result and never thrown.
class Files {
public:
    static std::optional<std::string> read(const std::string& path);
    // Afterwards the file is complete; before, and when the device loses power, it is as it was.
    static bool write(const std::string& path, std::string_view bytes);
    static bool copy(const std::string& from, const std::string& to);
    static bool exists(const std::string& path);
    static std::vector<std::string> list(const std::string& folder); // names, sorted
    static bool remove(const std::string& file);
    static bool removeFolder(const std::string& folder); // with all that it holds; only inside the folders for writing

    // The path of a file whose name comes from outside; none for a name that could lead elsewhere.
    static std::optional<std::string> below(const std::string& folder, std::string_view name);
};

} // namespace Engine
