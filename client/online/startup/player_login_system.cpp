#include "client/online/startup/player_login_system.h"

#include "client/data/cache/file_cache.h"
#include "client/data/player.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/story/content/story_manager.h"

namespace Dunmere {

bool PlayerLoginSystem::HasFinished() {
    const auto login = Instance();
    return login && login->DependencyManager().IsSystemInitialized();
}

void PlayerLoginSystem::WhenFinished(SystemDependencyManager::InitializedDelegate callback) {
    if (const auto login = Instance()) login->DependencyManager().WaitInitialization(std::move(callback));
}

void PlayerLoginSystem::Initialize(SystemDependencyManager&) { Kesmar::RunCoroutine(object(), CoLogin()); }

void PlayerLoginSystem::ResetSystem() {
    DependencyManager().ReInitialize();
    ClientOperationManager::Instance()->Reset();
}

Task PlayerLoginSystem::CoLogin() {
    co_yield nullptr; // until the other systems have woken up, or have been reset too

    const auto player = Player::Instance();
    const auto cached = BuildInfo::Get()->offlineAssets ? FileCache::GetMasterConfiguration() : nullptr;
    player->LoadMasterConfiguration(cached ? cached : player->MasterConfig());
    player->GetMetaGame()->StartSession();
    ClientOperationManager::Instance()->Init();

    const Running bundles = Kesmar::RunCoroutine(object(), player->StoryManager().LoadAssetBundles());
    co_yield Co::WaitOrContinue(bundles);
    player->InitStoryManager();
    if (!player->StoryManager().Validate()) {
        Engine::Log::error("Cannot complete login: StoryManager is in invalid state");
        co_return;
    }
    DependencyManager().InitializeFinished();
}

} // namespace Dunmere
