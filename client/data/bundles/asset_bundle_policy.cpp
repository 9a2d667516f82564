/*
 * Builds a file's name on the server by appending the hash first and then putting the low
 * resolution prefix in front, so "shared" with the hash "ab12" becomes "LORES_shared_ab12" on an
 * OpenGLES2 device, and also names the manifest bundle of each platform.
 */
#include "client/data/bundles/asset_bundle_policy.h"

namespace Dunmere {

std::string AssetBundlePolicy::GetRemoteFileName(const std::string& fileName,
                                                 const Kesmar::BundleHashMap* bundleHashMap) const {
    // A null map and a file that the map lacks end alike: the name stays without a hash.
    const std::string* hash = bundleHashMap ? bundleHashMap->find(fileName) : nullptr;
    const std::string name = hash ? WithHash(fileName, *hash) : fileName;
    return UseLowResolutionAssets() ? GetRemoteFileNameLowRes(name) : GetRemoteFileNameNormal(name);
}

std::optional<std::string> AssetBundlePolicy::PlatformName(Engine::Platform platform) {
    switch (platform) {
    // The desktop players use the same bundles as the iPhone.
    case Engine::Platform::OSXPlayer:
    case Engine::Platform::WindowsPlayer:
    case Engine::Platform::IPhonePlayer:
        return "iOS";
    case Engine::Platform::Android:
        return "Android";
    }
    return std::nullopt;
}

} // namespace Dunmere
