#pragma once

#include "client/online/backend/async_service.h"
#include "core/wire/delivery.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Velcor {

// Downloads the backend's files into "assets/" of the temporary cache folder. A file gets there only with the size and
// the hash that its metadata names, and one that is there with them is not fetched again.
class Assets : public SessionService {
public:
    enum class ErrorCode : std::int32_t { ErrorAssetNotFound = -1, ErrorOther = -100 };
    using Info = Core::Wire::AssetInfo;
    using Names = std::vector<std::string>;
    using Paths = std::map<std::string, std::string>; // by name
    using Infos = std::map<std::string, Info>;

    using SuccessCallback = std::function<void(const Paths&)>;
    // Missing are only those that the backend does not have; the others may be asked for again.
    using ErrorCallback =
        std::function<void(const Names& requested, const Names& missing, ErrorCode, const std::string& message)>;
    using ProgressCallback =
        std::function<void(const Paths& downloaded, const Names& loading, double totalBytes, double loadedBytes)>;
    using LoadMetadataSuccessCallback = std::function<void(const Infos&)>;
    using RemoveObsoleteAssetsCompleteCallback = std::function<void(const Names& removed)>;
    using RemoveObsoleteAssetsFailedCallback = std::function<void(ErrorCode, const std::string& message)>;

    explicit Assets(const std::shared_ptr<Session>& session) : SessionService("Velcor.Assets", session) {}

    void Load(const Names& names, SuccessCallback success, ErrorCallback error, ProgressCallback progress = {});
    void LoadMetadata(const Names& names, LoadMetadataSuccessCallback success, ErrorCallback error);
    void RemoveObsoleteAssets(RemoveObsoleteAssetsCompleteCallback complete, RemoveObsoleteAssetsFailedCallback failed);
    // Of the downloaded file as it is now, so a damaged one does not pass for current.
    std::optional<std::string> GetChecksum(const std::string& name) const;

    void OnUpdate() override;

private:
    struct Loading;
    void Advance(const std::shared_ptr<Loading>& loading);
    void Download(const std::shared_ptr<Loading>& loading, const Info& info);

    std::vector<std::shared_ptr<Loading>> m_loadings;
};
BOOST_DESCRIBE_ENUM(Assets::ErrorCode, ErrorAssetNotFound, ErrorOther)

} // namespace Velcor
