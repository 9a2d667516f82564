/*
 * Builds the game's clocks below the default clock of TimeManager and hands them out by group.
 * That default clock must exist before OnAwake runs, because the others hang from it.
 */
#include "client/framework/tasks/game_time_manager.h"

using Kesmar::Managers::TimeManager;

void GameTimeManager::OnAwake() {
    const auto manager = TimeManager::Instance();
    Clock* all = manager->DefaultClock();
    Clock* game = manager->NewClock("Game", all);
    Clock* grid = manager->NewClock("GameGrid", game);
    Clock* interface = manager->NewClock("GameUI", game);
    // In the order of Group, whose numbers are the indices; None and Default both give the default
    // clock.
    m_groupClocks = {all, game, grid, interface, all};
}

GameTimeManager::Clock* GameTimeManager::DefaultClock() {
    const auto manager = TimeManager::Instance();
    return manager ? manager->DefaultClock() : nullptr;
}

GameTimeManager::Clock* GameTimeManager::GetClock(Group group) {
    const auto manager = Instance();
    return manager ? manager->m_groupClocks.at(std::size_t(group)) : nullptr;
}

void GameTimeManager::Reset() {
    const auto manager = Instance();
    if (!manager) return;
    // Meets the default clock twice, and the second time finds its values already set.
    for (Clock* clock : manager->m_groupClocks) {
        clock->SetIsPaused(false);
        clock->SetTimeScale(1);
    }
}
