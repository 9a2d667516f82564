#pragma once

#include "client/common.h"
#include "engine/content/bundle_packer.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Dunmere {

// What the build derives from the content of the running engine: the files that the app brings along, and those that
// the server delivers. Both come from the same bytes, so a new installation has nothing to update but the bundles.
// What goes wrong is thrown.
class Shipment {
public:
    // What differs from one start of a build to the next.
    struct Start {
        bool cheats = false;
        std::string branch, commitShort;
        std::optional<std::string> automation{}; // the run that plays by itself; empty: the first
        int automationSpeedIndex = 0;
    };
    static std::string SettingsOf(const std::string& content, const Start& start); // needs no engine

    Shipment();

    void Ship() const;                             // into the content, with the settings of a player
    void Deliver(const std::string& folder) const; // it holds nothing else afterwards

private:
    using FileSet = std::map<std::string, std::string>; // bytes by name

    std::string LevelHashes() const;
    std::string BundleHashes() const;

    std::shared_ptr<const MasterConfiguration> m_master;
    FileSet m_levelPacks;
    std::vector<Engine::PackedBundle> m_bundles;
};

} // namespace Dunmere
