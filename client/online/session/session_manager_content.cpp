#include "base/fields.h"
#include "client/online/backend/app_configuration.h"
#include "client/online/session/session_manager.h"

namespace Dunmere {

void SessionManager::GetAppConfig(TextCallback callback) {
    if (!m_appConfiguration) return Later([callback] { callback(std::nullopt); });
    const auto failed = [callback](Velcor::AppConfiguration::ErrorCode code, const std::string& message) {
        LogFilteredError(message, "Failed to fetch App Configuration, error code: " +
                                      std::string(Base::enumName(code)) + "\n" + message);
        callback(std::nullopt);
    };
    m_appConfiguration->Fetch(callback, failed);
}

void SessionManager::LoadAssets(const Velcor::Assets::Names& assetList, Velcor::Assets::SuccessCallback onSuccess,
                                Velcor::Assets::ErrorCallback onError, Velcor::Assets::ProgressCallback onProgress) {
    if (!m_assets) return Later([=] { onError(assetList, {}, Velcor::Assets::ErrorCode::ErrorOther, OfflineText); });
    m_assets->Load(assetList, std::move(onSuccess), std::move(onError), std::move(onProgress));
}

void SessionManager::LoadAssetsMetadata(const Velcor::Assets::Names& assetList,
                                        Velcor::Assets::LoadMetadataSuccessCallback onSuccess,
                                        Velcor::Assets::ErrorCallback onError) {
    if (!m_assets) return Later([=] { onError(assetList, {}, Velcor::Assets::ErrorCode::ErrorOther, OfflineText); });
    m_assets->LoadMetadata(assetList, std::move(onSuccess), std::move(onError));
}

void SessionManager::RemoveObsoleteAssets() {
    if (!m_assets) return;
    const auto done = [](const Velcor::Assets::Names& removed) {
        std::string names;
        for (const std::string& name : removed) names += (names.empty() ? "" : "\n") + name;
        Engine::Log::info("Removed obsolete assets:\n" + names);
    };
    m_assets->RemoveObsoleteAssets(done, [](Velcor::Assets::ErrorCode code, const std::string& message) {
        Engine::Log::error("Failed to remove obsolete assets, status " + std::string(Base::enumName(code)) + ": " +
                           message);
    });
}

} // namespace Dunmere
