#pragma once

#include "client/framework/tasks/game_time_manager.h"
#include "engine/loop/time.h"

// The seconds of this frame for an effect that names its clock. "None" is the time of the engine.
inline float TimeStepOf(GameTimeManager::Group clock) {
    return clock == GameTimeManager::Group::None ? Engine::Time::delta() : GameTimeManager::GetClock(clock)->Dt();
}
