#pragma once

#include <string>

namespace Dunmere {

// Where the tools read and write: `content/` of the source tree. The build's copy of it holds links, and what was saved
// there would be lost.
class ProjectFolder {
public:
    static std::string Data();               // without a separator at the end
    static void SetData(std::string folder); // for tests
};

} // namespace Dunmere
