/*
 * Adds secret reports, weeks and tutorial levels to a ranked event. SetConfig lets in only records
 * of this class, and the getters read from that record, while the level progress comes from the
 * player's saved state. GetNextLevelId chooses between the tutorial levels and the event's own
 * list. Mock and EditorMockFinish produce a delivery and a closing reward for development.
 */
#include "core/meta/events/secrets_event.h"

#include "base/fields.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/meta/config/level_packs.h"
#include "core/meta/meta_game.h"
#include "core/meta/meta_game_exception.h"
#include "core/meta/rewards/meta_game_reward_manager.h"
#include "core/meta/state/synced_save_data.h"

namespace Core::GameShared {

bool SecretsEvent::Data::Validate() const {
    return RankedEvent::Data::Validate() && maxSecret >= 1 && week >= 1 && maxWeek >= week;
}

std::string SecretsEvent::Data::Serialize() const { return Base::toJson(*this); }

void SecretsEvent::SetConfig(std::shared_ptr<const Event> config) {
    // A null or a record of another class leaves m_data empty. Config() casts m_data statically,
    // which holds because nothing but this class's Data is stored here.
    m_data = std::dynamic_pointer_cast<const Data>(std::move(config));
}

std::shared_ptr<ItemBundle> SecretsEvent::GetPendingReward() const {
    // Secrets rewards are kept in a list of their own, apart from the one the base class searches.
    return FindReward(m_metaGame.GetSecretsEventRewards());
}

int32_t SecretsEvent::LevelProgress() const {
    const auto state = State();
    return state ? state->level : 0;
}

int32_t SecretsEvent::MaxSecret() const { return Required(Config(), "event configuration").maxSecret; }
int32_t SecretsEvent::Week() const { return Required(Config(), "event configuration").week; }
int32_t SecretsEvent::MaxWeek() const { return Required(Config(), "event configuration").maxWeek; }

int32_t SecretsEvent::GetNextLevelId(const LevelFTUEDifficultyPool* pool) {
    // Two counters are at work: the played total picks the tutorial level, the wins in this event
    // pick from its list. With 3 tutorial levels, a total of 1 gives ftueLevels[1]; from a total
    // of 3 on, a player without wins here starts at index 0.
    const int32_t played = m_metaGame.TotalSecretsLevelsPlayed();
    if (pool && played < pool->ftueLevels.Count()) return pool->ftueLevels[played];
    return GetLevelIdByIndex(LevelsWon(), pool ? &pool->pool : nullptr);
}

SecretsEvent::Data SecretsEvent::Mock(const TimeProvider& serverTime, const std::string& playerTag,
                                      std::optional<int32_t> progress, int32_t maxSecret, const std::string& id,
                                      int32_t minutesOffset, int32_t durationMinutes, int32_t week, int32_t maxWeek) {
    // A negative offset gives an event that has already started: -10 with a duration of 60 began
    // ten minutes ago and ends in fifty.
    const Base::Date start = serverTime.Now() + minutesOffset * Base::Minute;
    Data data;
    // The progress becomes the player's score on the mocked leaderboard; the saved state is not
    // touched.
    FillMock(data, id, playerTag.empty() ? "player" : playerTag, progress.value_or(0));
    data.type = TYPE_STR;
    data.start = PortableCompatibility::TimeStampFromDateTime(start);
    data.end = PortableCompatibility::TimeStampFromDateTime(start + durationMinutes * Base::Minute);
    data.levelThreshold = 1664;
    data.maxSecret = maxSecret;
    data.week = week;
    data.maxWeek = maxWeek;
    return data;
}

void SecretsEvent::EditorMockFinish(IMetaGameSyncedSaveData& saveData) const {
    // The event's id is passed as the source, since FindReward matches bundles to events by it.
    MetaGameRewardManager::CreateBundle({}, "Secrets-" + Id(), ItemBundle::SourceType::SecretsLeaderboard, Id(),
                                        saveData, m_metaGame.Logger());
}

} // namespace Core::GameShared
