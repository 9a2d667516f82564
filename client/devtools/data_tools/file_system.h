#pragma once

#include <string>

namespace Kesmar::IO {

// Folders, for the tools.
class FileSystem {
public:
    // With all below it, over files of the same names. Links are copied as links. A failure is logged.
    static bool CopyDirectory(const std::string& from, const std::string& to);
};

} // namespace Kesmar::IO
