/*
 * Supplies the meta game with the clock, random numbers, levels and client version through its
 * host overrides. News of quests and events goes the other way, to the player object if there is
 * one. The watched cutscenes form an ordered list whose last entry can be taken back.
 */
#include "client/data/offline_meta_game_state.h"

#include "base/clock.h"
#include "base/pack/crypto.h"
#include "client/data/cache/file_cache.h"
#include "client/data/configuration/level_pack_loader.h"
#include "client/data/player.h"
#include "client/online/sync/game_server.h"
#include "core/board/config/level_configuration.h"
#include "core/meta/config/master_configuration.h"
#include "engine/device/device.h"
#include "engine/math/random.h"

#include <limits>

namespace Dunmere {

using namespace Core::GameShared;

OfflineMetaGameState::OfflineMetaGameState() : m_levelPackLoader(std::make_unique<Highfold::LevelPackLoader>()) {}
OfflineMetaGameState::~OfflineMetaGameState() = default;

void OfflineMetaGameState::Init() { InitSaveData(*this, *this); }

void OfflineMetaGameState::QuestsUpdated() {
    if (const auto player = Player::Instance()) player->QuestsUpdated();
}

void OfflineMetaGameState::EventsUpdated() {
    if (const auto player = Player::Instance()) player->EventsUpdated();
}

Base::Date OfflineMetaGameState::Now() const { return Base::now(); }

Base::TimeSpan OfflineMetaGameState::ServerTimeOffset() const { return GameServer::ServerTimeOffset(); }

int32_t OfflineMetaGameState::RandomInt() {
    return Random(std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::max());
}

float OfflineMetaGameState::Random() { return Engine::Random::range(0.f, 1.f); }

int32_t OfflineMetaGameState::Random(int32_t min, int32_t max) { return Engine::Random::range(min, max); }

std::shared_ptr<const LevelConfiguration> OfflineMetaGameState::LoadLevel(int32_t levelId) {
    // A delivered level wins over the one bundled with the program, which is asked for when the
    // cache returns nothing.
    if (auto delivered = FileCache::GetLevel(levelId)) return delivered;
    return m_levelPackLoader->GetBundledLevel(levelId);
}

std::string OfflineMetaGameState::CurrentClientVersion() const { return Engine::device().version; }

std::string OfflineMetaGameState::NewGuid() {
    std::string bytes = Base::Pack::randomBytes(16);
    // The upper half of byte 6 becomes 4 and the top two bits of byte 8 become 10, so 0xff turns
    // into 0x4f and 0xbf.
    bytes[6] = char((bytes[6] & 0x0f) | 0x40); // the marks of a random one
    bytes[8] = char((bytes[8] & 0x3f) | 0x80);
    std::string text = Base::Pack::hex(bytes);
    // Each place counts the dashes put in before it, so the order must ascend. The digits end up
    // in groups of 8, 4, 4, 4 and 12.
    for (const std::size_t place : {8, 13, 18, 23}) text.insert(place, 1, '-');
    return text;
}

int32_t OfflineMetaGameState::LastWatchedCutsceneId() const {
    return WatchedCutscenes.IsEmpty() ? 0 : WatchedCutscenes[WatchedCutscenes.Count() - 1];
}

void OfflineMetaGameState::SaveWatchedCutscene(int32_t actionId) {
    // An id already in the list keeps its place: with 5 and 9 stored, saving 5 again leaves 9 the
    // last.
    if (!WatchedCutscenes.Contains(actionId)) WatchedCutscenes.Add(actionId);
}

void OfflineMetaGameState::RemoveLastWatchedCutsceneOnFailure() { WatchedCutscenes.Remove(LastWatchedCutsceneId()); }

} // namespace Dunmere
