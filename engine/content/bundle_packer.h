#pragma once

#include "engine/content/bundle.h"

#include <string>
#include <vector>

namespace Engine {

// A bundle as the build makes it.
struct PackedBundle : BundleManifest::Entry {
    std::string bytes;
};

// A bundle of each folder inside this one, sorted by name. One whose files name an asset of another depends on it.
// Equal content gives equal bytes. Throws a std::exception that names the file which is wrong.
std::vector<PackedBundle> packBundles(const std::string& folder);

// The bundle of that name which holds their manifest.
std::string packManifest(const std::string& name, const std::vector<PackedBundle>& bundles);

} // namespace Engine
