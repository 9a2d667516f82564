#pragma once

#include "client/framework/tasks/time_manager.h"

#include <array>

// The clocks of the game: "Game" for a level, with "GameGrid" for its board and "GameUI" for its interface. Without a
// manager, when the app quits, there is none of them.
class GameTimeManager : public Kesmar::SingletonBehaviour<GameTimeManager, Kesmar::SingletonScopeGame> {
public:
    using Clock = Kesmar::Managers::Clock;

    // By which components choose their clock in a file.
    enum class Group : int { None = 0, Game = 1, GameGrid = 2, GameUI = 3, Default = 4 };

    static Clock* DefaultClock();
    static Clock* GameClock() { return GetClock(Group::Game); }
    static Clock* GameGridClock() { return GetClock(Group::GameGrid); }
    static Clock* GameUIClock() { return GetClock(Group::GameUI); }
    static Clock* GetClock(Group group); // throws std::out_of_range for what is no group
    static void Reset();                 // all of them run, at scale 1

    void OnAwake() override;

private:
    std::array<Clock*, 5> m_groupClocks{}; // by group

    BOOST_DESCRIBE_CLASS(GameTimeManager, (Kesmar::Behaviour), (), (), ())
};
BOOST_DESCRIBE_ENUM(GameTimeManager::Group, None, Game, GameGrid, GameUI, Default)
