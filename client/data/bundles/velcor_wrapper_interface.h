#pragma once

#include "engine/objects/event.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Kesmar {

using AssetNames = std::vector<std::string>;
using AssetPaths = std::map<std::string, std::string>; // the local file of each asset

using VelcorLoginDelegate = Engine::Event<>::Listener;
using AssetDownloadSuccessDelegate = std::function<void(const AssetPaths& assets)>;
using AssetDownloadFailureDelegate = std::function<void(const AssetNames& assetList, const AssetNames& assetsMissing,
                                                        const std::string& status, const std::string& message)>;
using AssetDownloadProgressDelegate = std::function<void(const AssetPaths& downloaded, const AssetNames& loading,
                                                         double totalToDownload, double nowDownloaded)>;

// The backend, for components that know nothing of the game's logins. They find it on their own object.
class IVelcorWrapper {
public:
    using Token = std::optional<std::string>;

    virtual ~IVelcorWrapper() = default;

    virtual bool IsLoggedIn() const = 0;
    virtual Engine::Event<>& OnLogin() = 0; // fires once; who comes later asks `IsLoggedIn`
    virtual Token AccessToken() const = 0;
    virtual bool IsAccessTokenExpired() const = 0; // also when there is none
    virtual void GetAccessToken(std::function<void(Token)> callback, bool forceRefresh) = 0;
    virtual std::string AppEnv() const = 0;

    // Ends in one of the first two callbacks, in a later frame. The third may be empty.
    virtual void LoadAssets(const AssetNames& assetsToLoad, AssetDownloadSuccessDelegate onSuccess,
                            AssetDownloadFailureDelegate onFailure, AssetDownloadProgressDelegate onProgress) = 0;
};

} // namespace Kesmar
