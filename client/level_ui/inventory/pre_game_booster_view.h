#pragma once

#include "client/common.h"
#include "client/scenes/scene_view.h"
#include "client/world/level_tutorials/ftue_action_target.h"
#include "core/board/config/pre_game_booster.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/interface/ui_rect.h"
#include "engine/text/text.h"

#include <cstdint>
#include <string>

namespace Dunmere {

// The button of one booster that the player may take into a level. A press selects it or, without stock, offers more.
// While the booster is unlimited it shows the time that is left, and counts as selected.
class PreGameBoosterView : public Engine::Component {
public:
    void SetBooster(Ref<ISceneView> sceneView, const PreGameBoosterConfig& config, bool isFree);
    void SetSelected(bool selected);
    void SetTemporary() { m_isTemporary = true; } // it is a reward, and a press only says so
    void Clicked();

    const std::string& Id() const { return m_config.id; }
    bool IsSelected() const { return m_isSelected || m_infinite; }
    bool IsTemporary() const { return m_isTemporary; }
    bool IsFree() const { return m_isFree || !m_config.price || m_config.price->amount == 0; }

    // It goes after three seconds, or at the next touch.
    Ref<Engine::SceneObject> ShowTooltip(Ref<Engine::SceneObject> blueprint, Ref<Engine::UiRect> target);
    void DisposeTooltip();

    void start() override { m_button->setEnabled(true); }
    void update() override;

private:
    void ShowSelected();
    void ShowAmount();
    void ShowTimeLeft();
    void OfferMore();
    void Purchased(const SoftIAP& pack);
    void OnTouchBegin(Vector3) { DisposeTooltip(); }

    Ref<Engine::Image> m_icon, m_ring;
    Ref<Engine::SceneObject> m_paid, m_redBadge, m_checkmark, m_lock, m_selection, m_timerBox;
    Ref<Engine::SdfText> m_amountTxt, m_timerTxt;
    Ref<Engine::Button> m_button;
    Ref<Engine::SceneObject> m_purchaseFx, m_tooltipBlueprint, m_lockTooltip;
    Ref<Engine::Transform> m_tooltipContainer;

    PreGameBoosterConfig m_config;
    Ref<ISceneView> m_sceneView;
    bool m_isSelected = false, m_isTemporary = false, m_isFree = false, m_unlocked = false, m_infinite = false;
    int m_unlockLevel = 0;
    std::int64_t m_amount = 0;
    std::string m_type;               // the consumable that can be unlimited; empty when none can
    std::int64_t m_shownSeconds = -1; // what the timer says
    Ref<FTUEActionTarget> m_ftueActionTarget;
    Ref<Engine::SceneObject> m_tooltip;

    BOOST_DESCRIBE_CLASS(PreGameBoosterView, (Engine::Component), (Clicked), (),
                         (m_icon, m_ring, m_paid, m_redBadge, m_checkmark, m_lock, m_selection, m_timerBox, m_amountTxt,
                          m_timerTxt, m_button, m_purchaseFx, m_tooltipBlueprint, m_lockTooltip, m_tooltipContainer))
};

} // namespace Dunmere
