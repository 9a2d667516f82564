#pragma once

#include "client/common.h"
#include "core/board/config/pre_game_booster.h"
#include "core/board/runtime/generic_list.h"

#include <memory>

namespace Engine {
class SceneObject;
} // namespace Engine
namespace Kesmar::UI {
class Popup;
}

namespace Dunmere {

class LevelStartPopup;

// What a live event does around the levels that it is a part of. None of the game's events has one: the tier events of
// `EventController` listen to signals. Level flows ask it where such an event would have its say.
class IEventFlow {
public:
    using Host = Ref<Engine::SceneObject>;

    virtual ~IEventFlow() = default;

    virtual bool IsActive() const = 0;
    virtual Running TryStartFlow(Host host) = 0;
    virtual Running ResumeFlow(Host host) = 0;
    virtual void InitLevelStartPopup(Ref<LevelStartPopup> popup) = 0;
    virtual GenericList<PreGameBooster> GetAdditionalPreGameBoosters() = 0;
    virtual bool InterruptLeavingLevel(Ref<Kesmar::UI::Popup> popup) = 0; // true: the event takes it over
    virtual void LeaveLevelCanceled() = 0;
    virtual void OnLevelStarted(const Gamelogic& gamelogic) = 0;
    virtual void OnLevelCompleted(const Gamelogic* gamelogic) = 0;
    virtual void OnLevelFailed(const Gamelogic& gamelogic) = 0;
};

} // namespace Dunmere
