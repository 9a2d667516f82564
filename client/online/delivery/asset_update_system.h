#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/online/startup/login_progress.h"
#include "client/online/startup/system_dependency_manager.h"
#include "client/online/startup/velcor_login_system.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace Dunmere {

// Brings the delivered content up to date.
// TODO(first version): it fetches nothing. Its check ends at once, and only tests fill its table of updates.
class AssetUpdateSystem : public Kesmar::SingletonBehaviour<AssetUpdateSystem, Kesmar::SingletonScopeGame>,
                          public ISystem {
public:
    // A newer version of a bundle, as the server has it.
    struct AssetInfo {
        std::int64_t size = 0; // bytes
        std::string hash;
    };

    LoginProgressEvent OnLoginProgress;

    void OnAwake() override {
        m_dependencyManager.emplace(*this, std::vector<ISystem*>{VelcorLoginSystem::Instance().get()});
    }
    SystemDependencyManager& DependencyManager() override { return m_dependencyManager.value(); }
    void Initialize(SystemDependencyManager& gate) override { gate.InitializeFinished(); }
    void ResetSystem() { DependencyManager().ReInitialize(); }
    bool IsBlocking() const { return false; }
    bool CheckedUpdatedAssets() const { return true; }
    Running CheckUpdatedAssets() { return nullptr; }
    std::optional<AssetInfo> GetAssetUpdateInfo(const std::string& asset) const {
        const auto update = m_assetsRequiringUpdate.find(asset);
        return update != m_assetsRequiringUpdate.end() ? std::optional(update->second) : std::nullopt;
    }

private:
    std::optional<SystemDependencyManager> m_dependencyManager;
    std::map<std::string, AssetInfo> m_assetsRequiringUpdate;

    BOOST_DESCRIBE_CLASS(AssetUpdateSystem, (Kesmar::Behaviour), (), (), (m_assetsRequiringUpdate))
};
BOOST_DESCRIBE_STRUCT(AssetUpdateSystem::AssetInfo, (), (size, hash))

} // namespace Dunmere
