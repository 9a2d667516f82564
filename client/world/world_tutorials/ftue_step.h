#pragma once

#include "client/common.h"
#include "client/framework/localization/localization_key.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/loop/routine.h"

#include <exception>
#include <memory>
#include <vector>

namespace Highfold::FTUE {

class IGhostFace;

// What a step may use of the layer that it plays on.
class IFTUEManager {
public:
    virtual ~IFTUEManager() = default;
    virtual Ref<IGhostFace> GhostFace() const = 0;
    virtual Ref<Engine::UiRect> GhostPositionLeft() const = 0;
    virtual Ref<Engine::UiRect> GhostPositionRight() const = 0;
    virtual void SetOverlay(bool active, bool transparent) = 0; // the dimmer takes all touches, also when transparent
    virtual Ref<Engine::Canvas> Canvas() const = 0;
};

// Thrown by a step when the player has left what it is about. Its tutorial ends without a mark and without an error.
struct TutorialLeft : std::exception {};

// One scripted part of a world tutorial. It stands in the tutorial's layer, above the dimmer, and may leave dimmer and
// guide to the step after it.
class FTUEStep : public Engine::Component {
public:
    // What the player has to do.
    enum class ConditionType : int { Wait = 0, ItemPress = 1, TapAnywhere = 2 };
    BOOST_DESCRIBE_NESTED_ENUM(ConditionType, Wait, ItemPress, TapAnywhere)

    virtual Engine::Routine InitStepSequence(Ref<IFTUEManager> manager) = 0;
    virtual void RegisterAction();
    virtual void TapListener();
    virtual void ResetOverlayItems(); // puts back what is lifted
    virtual void Abort();             // takes back all that a sequence which has not ended may have left

    void InitAction();                       // starts the condition, and lifts the overlay items above the dimmer
    Vector2 HotspotToScreenPosition() const; // from the middle of the manager's canvas, in its units
    void LoadtText();

protected:
    using Listener = Base::Callback<void()>;

    Listener TapCallback() { return Listener::of<&FTUEStep::TapListener>(this); }
    static Engine::Routine WaitForTouch();

    void DimmerIn() { m_manager->SetOverlay(true, false); }
    void DimmerOut() { m_manager->SetOverlay(false, false); }
    Engine::Routine GuideEnters(Ref<Engine::UiRect> place);
    Engine::Routine GuideSays(std::size_t text);
    const Engine::Routine& GuideHides(); // runs by itself, so it may be waited for or not
    void ShowFinger(Ref<Engine::SceneObject> finger);
    void PlaceAtHotspot(Ref<Engine::SceneObject> object) const;

    std::vector<LocalizationKey> m_ghostTexts;
    ConditionType m_condition = ConditionType::Wait;
    Ref<Engine::Button> m_actionButton;
    bool m_removeActionButtonAfterAction = false;
    std::vector<Ref<Engine::SceneObject>> m_itemsOverlay;

    std::shared_ptr<Engine::Wait> m_conditionYield; // made by `InitAction`, for the step to wait for
    bool m_tapItem = false;
    Ref<IFTUEManager> m_manager;

private:
    // Where a lifted object came from.
    struct Origin {
        Ref<Engine::UiRect> rect;
        Ref<Engine::Transform> parent;
        int siblingIndex;
        Vector2 anchoredPosition, sizeDelta;
        Vector3 scale;
    };

    void Lift(Ref<Engine::UiRect> rect);

    Engine::Routine m_guideHiding;
    std::vector<Origin> m_trs;
    std::vector<Ref<Engine::SceneObject>> m_shownFingers;

    BOOST_DESCRIBE_CLASS(FTUEStep, (Engine::Component), (),
                         (m_ghostTexts, m_condition, m_actionButton, m_removeActionButtonAfterAction, m_itemsOverlay),
                         ())
};

} // namespace Highfold::FTUE
