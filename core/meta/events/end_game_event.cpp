/*
 * Runs the end-game event on top of the ranked event: it takes the configuration, names the
 * location, reports won levels and picks the next level. A win goes through the operation manager
 * as an operation rather than changing the progress here. The progress in turn is the index of the
 * next level.
 */
#include "core/meta/events/end_game_event.h"

#include "base/fields.h"
#include "core/board/config/level_configuration.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/meta/meta_game.h"
#include "core/meta/operations/event_level_operations.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

std::string EndGameEvent::Data::Serialize() const { return Base::toJson(*this); }

void EndGameEvent::SetConfig(std::shared_ptr<const Event> config) {
    // Stores either this class's own Data or null. Config() relies on that, as it casts
    // statically.
    m_data = std::dynamic_pointer_cast<const Data>(std::move(config));
}

std::string EndGameEvent::LocationId() const {
    // IsAlive comes first, so the configuration is not read for an event that is over. Such an
    // event, or one with an empty location, gets the fixed name.
    return IsAlive() && !Config()->location.empty() ? Config()->location : "LOC_BookStore";
}

void EndGameEvent::OnLevelCompleted(const Gamelogic* gamelogic) {
    // Without a game there is nothing to read the difficulty from: the win counts as Average and
    // carries no statistics.
    const auto difficulty =
        gamelogic ? LevelDifficulty(gamelogic->LevelConfiguration().difficulty) : LevelDifficulty::Average;
    m_metaGame.OperationManager().Apply<EndGameLevelCompleteOperation>(Id(), difficulty,
                                                                       gamelogic ? &gamelogic->GameStats() : nullptr);
}

// After three wins the index is 3. As the progress does not change on a loss here, the same level
// comes again.
int32_t EndGameEvent::GetNextLevelId(const LevelDifficultyPool* pool) { return GetLevelIdByIndex(LevelsWon(), pool); }

EndGameEvent::Data EndGameEvent::Mock(const TimeProvider& serverTime, const std::string& playerTag,
                                      std::optional<int32_t> progress, const std::string& id) {
    Data data;
    FillMock(data, id, playerTag, progress.value_or(0));
    data.type = TYPE_STR;
    // The mock event starts at the current server time and ends twenty minutes later.
    data.start = PortableCompatibility::TimeStampFromDateTime(serverTime.Now());
    data.end = PortableCompatibility::TimeStampFromDateTime(serverTime.Now() + 20 * Base::Minute);
    data.levelThreshold = 1;
    return data;
}

} // namespace Core::GameShared
