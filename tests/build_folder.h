#pragma once

#include <string>

extern const char* const BuildFolder;

// What the build has made: InBuild("delivered").
inline std::string InBuild(const std::string& path) { return BuildFolder + ("/" + path); }
