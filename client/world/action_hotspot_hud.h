#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "engine/input/pointer.h"
#include "engine/loop/routine.h"
#include "engine/objects/event.h"

#include <cstdint>
#include <functional>

namespace Engine {
class Canvas;
}

namespace Highfold {

class CutsceneActionData;
class CutsceneActionHotspot;
class CutsceneActionHotspotView;
class CutsceneController;
class MetaHUD;

// The layer over the world that holds the card of a tapped hotspot. A purchase only shows the stars leave and has the
// action played: the world takes the price when the action has been watched.
class ActionHotspotHUD : public Kesmar::UI::UIView, public Engine::ClickHandler {
public:
    Engine::Event<> RaiseStarPurchase; // an action with a price is bought; its stars have not flown yet

    void OnAwake() override;

    void OpenHotspot(Ref<CutsceneActionData> actionData, Ref<CutsceneActionHotspot> owner,
                     Ref<CutsceneController> controller);
    bool IsOpen() const { return m_owner && !m_isBuying; }             // the card waits for the player
    void SetPreventClosing(bool locked) { m_preventClosing = locked; } // against taps beside the card and the back key
    void Hide();
    void ResetHud(); // closes it, also against the lock

    bool OnBackButtonPressed();
    void pointerClick(const Engine::PointerEvent& event) override;

    // Where a hotspot lies in the rectangle of this layer.
    bool GetHotspotScreenPosition(Ref<CutsceneActionHotspot> owner, Vector2& point) const;

private:
    using Action = std::function<void()>;

    void Purchase(Ref<CutsceneActionData> action, Ref<CutsceneController> controller);
    Engine::Routine FlyingStarsSequence(std::int64_t amount, Action onComplete);
    Engine::Routine StarUsageSequence(Action onComplete);

    void PlayThroughLayer();
    void Close();
    Engine::Routine ClosingSequence(Action onComplete);
    void ReopenOwner();
    void DestroyPanel();
    void ListenToBackButton(bool listens);

    Ref<CutsceneActionHotspotView> m_hotspotViewBlueprint;
    Ref<MetaHUD> m_metaHud;

    Ref<Engine::Canvas> m_canvas;
    Ref<CutsceneActionHotspotView> m_hotspotView;
    Ref<CutsceneActionHotspot> m_owner;
    bool m_listensToBackButton = false;
    bool m_preventClosing = false;
    bool m_preventHudAction = false; // it is closing
    bool m_isBuying = false;         // from a purchase until its action is handed over

    BOOST_DESCRIBE_CLASS(ActionHotspotHUD, (Kesmar::UI::UIView), (), (), (m_hotspotViewBlueprint, m_metaHud))
};

} // namespace Highfold
