/*
 * Combines the delivered record of a ranked event with the player's saved state to give place,
 * progress and upcoming levels. Levels come from a list that is prepared from pool, pattern, seed
 * and level count before it is read. The derived class supplies the number of levels won, which
 * decides where the player goes on. FillMock builds the shared part of a development delivery.
 */
#include "core/meta/events/ranked_event.h"

#include "core/board/config/consumable_type.h"
#include "core/meta/meta_game_exception.h"
#include "core/meta/state/synced_save_data.h"

namespace Core::GameShared {

bool RankedEvent::Data::Validate() const {
    // A leaderboard is not required; without one, score and rank are -1.
    return Schedule::Validate() && !levelDifficultyPattern.IsEmpty() && levelCount >= 1 && levelThreshold >= 1;
}

EventFilter<RankedEvent> RankedEvent::Filters::IsFinished(bool expected) {
    return [=](const RankedEvent& event) { return event.IsFinished() == expected; };
}

const RankedEvent::Data& RankedEvent::Delivered() const { return Required(m_data, "event configuration"); }

const Leaderboards* RankedEvent::Leaderboard() const {
    const auto& leaderboard = Delivered().leaderboard;
    return leaderboard ? &*leaderboard : nullptr;
}

int32_t RankedEvent::Score() const { return Leaderboard() ? Leaderboard()->GetScore(m_playerTag) : -1; }
int32_t RankedEvent::Rank() const { return Leaderboard() ? Leaderboard()->GetRank(m_playerTag) : -1; }

int32_t RankedEvent::Progress() const {
    // The state is missing until the player joins, which counts as no progress.
    const auto state = State();
    return state ? state->progress : 0;
}

int32_t RankedEvent::LevelThreshold() const {
    // A forced threshold of zero or below gives way to the delivered one.
    return m_forcedLevelThreshold > 0 ? m_forcedLevelThreshold : Delivered().levelThreshold;
}

bool RankedEvent::PrepareLevelCache(const LevelDifficultyPool* pool) {
    return m_levelList.Prepare(pool, LevelDifficultyPattern(), Seed(), LevelCount());
}

int32_t RankedEvent::GetLevelIdByIndex(int32_t index, const LevelDifficultyPool* pool) {
    PrepareLevelCache(pool);
    return m_levelList.GetLevelId(index);
}

GenericList<int32_t> RankedEvent::GetNextLevelIds(const LevelDifficultyPool* pool, int32_t count) {
    PrepareLevelCache(pool);
    // The number of levels won serves as the index of the next level: after 4 wins the list is
    // read from index 4, the fifth level.
    return m_levelList.GetLevelIds(LevelsWon(), count);
}

// Leaves type, start, end and level threshold to the caller, which must set the last three before
// the data can pass Validate().
void RankedEvent::FillMock(Data& data, const std::string& id, const std::string& playerTag, int32_t score) {
    data.id = id.empty() ? "mockedEndGame" : id;
    data.levelCount = 150;
    data.levelDifficultyPattern = {1, 1, 2, 3, 4, 3, 4, 5, 4, 3, 2, 5, 3, 4, 5};
    data.rewards = GenericList<GenericList<Reward>>::Filled(3, {{ConsumableType::Coins, 12}});
    GenericList<Leaderboards::Player> players = {{"001", "Ada", 6, 1},
                                                 {"002", "Ben", 5, 2},
                                                 {"003", "Cleo", 4, 3},
                                                 {"004", "Dan", 3, 4},
                                                 {playerTag, "Me", score, 5}};
    // Highest score first: for scores 6 and 5 the result is 0 - 1 = -1, which puts the 6 ahead.
    players.Sort([](const Leaderboards::Player& a, const Leaderboards::Player& b) {
        return (a.score < b.score) - (a.score > b.score);
    });
    data.leaderboard = Leaderboards{players};
}

} // namespace Core::GameShared
