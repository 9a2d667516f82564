#include "client/online/session/velcor_wrapper.h"

#include "client/framework/tasks/coroutine_extensions.h"

namespace Dunmere {

void VelcorWrapper::GetAccessToken(std::function<void(Token)> callback, bool) {
    Kesmar::Invoke(
        object(), [callback] { callback({}); }, 0);
}

void VelcorWrapper::LoadAssets(const Kesmar::AssetNames& assetsToLoad, Kesmar::AssetDownloadSuccessDelegate,
                               Kesmar::AssetDownloadFailureDelegate onFailure, Kesmar::AssetDownloadProgressDelegate) {
    Kesmar::Invoke(
        object(), [=] { onFailure(assetsToLoad, {}, "ErrorOther", "Nobody is logged in"); }, 0);
}

} // namespace Dunmere
