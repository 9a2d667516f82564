/*
 * Turns the asset service's callbacks into an object that a task can yield on. Load and
 * LoadMetadata each create a request, let the callbacks share it, and return it at once, still
 * unfinished; the reader looks at failure first, then at the files or infos.
 */
#include "client/online/delivery/asset_request.h"

#include "client/online/session/session_manager.h"

#include <stdexcept>

namespace Dunmere {

std::shared_ptr<AssetRequest> AssetRequest::Load(const Names& names) {
    const auto request = std::make_shared<AssetRequest>();
    const auto answered = [request](const Velcor::Assets::Paths& answer) {
        request->files = answer;
        // Set after the result, since the waiting task reads the result as soon as it sees this
        // flag.
        request->m_isFinished = true;
    };
    SessionManager::Instance()->LoadAssets(names, answered, Failing(request));
    return request;
}

std::shared_ptr<AssetRequest> AssetRequest::LoadMetadata(const Names& names) {
    const auto request = std::make_shared<AssetRequest>();
    const auto answered = [request](const Velcor::Assets::Infos& answer) {
        request->infos = answer;
        request->m_isFinished = true;
    };
    SessionManager::Instance()->LoadAssetsMetadata(names, answered, Failing(request));
    return request;
}

Velcor::Assets::ErrorCallback AssetRequest::Failing(std::shared_ptr<AssetRequest> request) {
    // Only the missing names are kept; the full list of requested names is ignored.
    return [request](const Names&, const Names& missing, Velcor::Assets::ErrorCode code, const std::string& message) {
        request->failure = Failure{missing, code, message};
        request->m_isFinished = true;
    };
}

std::string AssetRequest::ChecksumOf(const std::string& name) {
    const auto assets = SessionManager::Instance()->Assets();
    const auto checksum = assets ? assets->GetChecksum(name) : std::nullopt;
    // Reached both without an asset service and without a checksum for the name.
    if (!checksum) throw std::runtime_error("The download of " + name + " is gone");
    return *checksum;
}

} // namespace Dunmere
