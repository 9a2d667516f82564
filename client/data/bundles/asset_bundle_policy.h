#pragma once

#include "client/data/bundles/bundle_hash_map.h"
#include "client/framework/components/behaviour.h"
#include "engine/device/device.h"

#include <optional>
#include <string>

namespace Kesmar {

// How bundles are named outside the game.
class IAssetBundlePolicy {
public:
    virtual ~IAssetBundlePolicy() = default;
    // The name of a file on the server. The map may be null.
    virtual std::string GetRemoteFileName(const std::string& fileName, const BundleHashMap* bundleHashMap) const = 0;
    // The name of the manifest bundle; none for a platform without bundles.
    virtual std::optional<std::string> GetPlatformName(Engine::Platform platform) const = 0;
};

} // namespace Kesmar

namespace Dunmere {

// A bundle's name on the server carries its hash, so that each version is another file, and says whether it is made
// for weak devices.
class AssetBundlePolicy : public Kesmar::Behaviour, public Kesmar::IAssetBundlePolicy {
public:
    static constexpr const char* LOW_RESOLUTION_FILE_NAME_PREFIX = "LORES_";

    std::string GetRemoteFileName(const std::string& fileName,
                                  const Kesmar::BundleHashMap* bundleHashMap) const override;
    std::optional<std::string> GetPlatformName(Engine::Platform platform) const override {
        return PlatformName(platform);
    }

    // The build names its files with these.
    static std::optional<std::string> PlatformName(Engine::Platform platform);
    static std::string WithHash(const std::string& fileName, const std::string& hash) { return fileName + "_" + hash; }

    static bool UseLowResolutionAssets() { return Engine::device().graphics == Engine::Graphics::OpenGLES2; }
    static std::string GetRemoteFileNameLowRes(const std::string& fileName) {
        return LOW_RESOLUTION_FILE_NAME_PREFIX + fileName;
    }
    static std::string GetRemoteFileNameNormal(const std::string& fileName) { return fileName; }

private:
    BOOST_DESCRIBE_CLASS(AssetBundlePolicy, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
