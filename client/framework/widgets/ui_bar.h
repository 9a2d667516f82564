#pragma once

#include "engine/interface/button.h"
#include "engine/interface/ui_rect.h"
#include "engine/loop/routine.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

// An element of the HUD with a number and a button: coins, energy, stars.
class UIBar : public Engine::Component {
public:
    enum class BarState : int { Inactive = 0, IdleShow = 1, IdleHide = 2, MoveShow = 3, MoveHide = 4 };
    using Action = std::function<void()>;

    Engine::Event<BarState> RaiseBarState; // told each time it is set

    virtual std::int64_t Value() const { return m_value; }
    virtual void SetValue(std::int64_t value) { m_value = value; }
    virtual Engine::Ref<Engine::UiRect> TweenTarget() const { return get<Engine::UiRect>(); } // where rewards fly to

    // Raised, it lies above popups and its button does something else.
    virtual void SetBar(bool raise) { SetBar(raise, nullptr); }
    virtual void SetBar(bool raise, Action onPress);
    virtual void InitBar(Action onPress);
    virtual void Reset();
    virtual void LockValue(std::int64_t) {} // freezes the number that is shown

    // Moves it in or out. The completion does not come when it has no clip for that.
    virtual void ShowBar(bool show, Action onComplete = nullptr, bool force = false, bool ignoreReset = false);
    bool IsOnScreen() const { return m_state == BarState::IdleShow; }
    bool IsShown() const { return IsOnScreen() || m_state == BarState::MoveShow; } // or about to be

    void SpawnHitParticles(const std::string& sortingLayer = {});
    // An effect from the pool on the target, for the caller to give back. Without a layer it keeps its own.
    static Engine::Ref<Engine::SceneObject> SpawnHitEffect(Engine::Ref<Engine::SceneObject> blueprint,
                                                           Engine::Ref<Engine::Transform> target,
                                                           const std::string& sortingLayer);

    void disable() override;

protected:
    void SetCanvas(bool raise);
    virtual void ShowPlus(bool show);

    Engine::Ref<Engine::Button> m_button;
    Engine::Ref<Engine::SceneObject> m_plusBtn;

private:
    void SetState(BarState state);
    void ListenTo(Base::Callback<void()> onPress); // replaces all other listeners
    void RunDefaultAction();
    float ProgressOnTheWay(bool show) const;
    Engine::Routine Move(BarState end, Action onComplete);

    Engine::Ref<Engine::SceneObject> m_hitFx;
    std::string m_showAnimName = "ShowTopBarElement", m_hideAnimName = "HideTopBarElement";
    Action m_defaultAction;
    std::int64_t m_value = 0;
    std::vector<Engine::Ref<Engine::SceneObject>> m_hitFxInstances;
    BarState m_state = BarState::Inactive;

    BOOST_DESCRIBE_CLASS(UIBar, (Engine::Component), (), (m_button, m_plusBtn),
                         (m_hitFx, m_showAnimName, m_hideAnimName))
};
