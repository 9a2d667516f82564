#include "client/data/offline_meta_game_state.h"

#include "base/clock.h"
#include "client/framework/signals/game_events.h"
#include "client/level/data/level_pack_loader.h"
#include "core/board/config/level_configuration.h"
#include "core/meta/config/master_configuration.h"
#include "engine/device/device.h"
#include "engine/math/random.h"

#include <limits>

namespace Dunmere {

using namespace Core::GameShared;

OfflineMetaGameState::OfflineMetaGameState(std::shared_ptr<const MasterConfiguration> masterConfig)
    : m_masterConfig(std::move(masterConfig)), m_levelPackLoader(std::make_unique<Highfold::LevelPackLoader>()) {}
OfflineMetaGameState::~OfflineMetaGameState() = default;

void OfflineMetaGameState::Init() { InitSaveData(*this, *this); }

void OfflineMetaGameState::QuestsUpdated() { Signals::Fire<GameEvents::QuestsUpdated>(); }

Base::Date OfflineMetaGameState::Now() const { return Base::now(); }

int32_t OfflineMetaGameState::RandomInt() { return Random(0, std::numeric_limits<int32_t>::max()); }

int32_t OfflineMetaGameState::Random(int32_t min, int32_t max) { return Engine::Random::range(min, max); }

std::shared_ptr<const LevelConfiguration> OfflineMetaGameState::LoadLevel(int32_t levelId) {
    // TODO(first version): a delivered pack in the `FileCache` goes before the one that ships.
    return m_levelPackLoader->GetBundledLevel(levelId);
}

std::string OfflineMetaGameState::CurrentClientVersion() const { return Engine::device().version; }

} // namespace Dunmere
