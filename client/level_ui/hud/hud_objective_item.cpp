/*
 * Shows one objective with its icon, the amount and a tick once it is reached. InitStatus gives
 * the first values; later SetStatus replaces them or AddProgress adds to them, and UpdateText
 * turns them into a label, effects and sounds. While m_isInitialized is false, the sounds and the
 * increment effect are held back; SetStatus turns it on. m_isCompleted lets the completion effect
 * play only once.
 */
#include "client/level_ui/hud/hud_objective_item.h"

#include "client/board_view/effects/shared_particle_system_cache.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/localization/formatting.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/game_time_manager.h"
#include "engine/interface/ui_rect.h"

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;
namespace Ingame = GameEvents::Ingame;

void HudObjectiveItem::OnAwake() {
    if (m_objectLinks.completedAnimation) m_objectLinks.completedAnimation->object()->setActive(false);
}

void HudObjectiveItem::OnStart() {
    // An item without a canvas does not listen to the banner either.
    if (!m_canvas) return;
    m_canvas->setOwnSorting(false);
    Signals::Register<Ingame::ObjectivesBannerAppearing, &HudObjectiveItem::BannerAppearing>(this);
    Signals::Register<Ingame::ObjectivesBannerDisappeared, &HudObjectiveItem::BannerDisappeared>(this);
}

void HudObjectiveItem::InitStatus(const ObjectiveStatus& status) {
    m_status = status;
    if (IsScore()) {
        Widen();
        // In a popup a score shows only its target, in a text of its own, so UpdateText is not
        // needed.
        if (isPopupItem) {
            InitPopupItem();
            m_objectLinks.winCoinsText->SetArgument("number", Kesmar::Formatting::FormatScore(status.target));
            return;
        }
        m_objectLinks.statusAmountLabel->setEnabled(true);
        m_objectLinks.targetAmountLabel->setEnabled(false);
    }
    UpdateText();
}

void HudObjectiveItem::InitPopupItem() {
    m_objectLinks.objectiveGroup->setActive(false);
    m_objectLinks.winCoinsTextSceneObject->setActive(true);
}

void HudObjectiveItem::Widen() {
    const auto rect = get<Engine::UiRect>();
    // Doubles the present width, so each further call would widen the item again.
    rect->setSizeDelta({rect->size().x * 2, rect->size().y});
}

void HudObjectiveItem::SetIcon(Ref<Engine::Sprite> icon) {
    m_icon = icon;
    if (m_objectLinks.iconImage) m_objectLinks.iconImage->setSprite(icon);
}

void HudObjectiveItem::SetStatus(const ObjectiveStatus& status) {
    // An older status cannot turn the counter back: at 7, a status with 5 is dropped whole,
    // including its target.
    if (status.current < m_status.current) return;
    m_status = status;
    if (isPopupItem && IsScore()) {
        m_objectLinks.winCoinsText->SetArgument("number", Kesmar::Formatting::FormatScore(status.target));
    } else {
        UpdateText();
    }
    // exchange returns the former value, so the first status sets the flag without a bounce and
    // later ones bounce.
    if (std::exchange(m_isInitialized, true)) Bounce(false);
}

void HudObjectiveItem::AddProgress(int amount, bool bounceLabelOnly) {
    // A counter grows by its target and a status by its current amount. Listeners are given the
    // current amount in both cases.
    if (m_mode == ModeType::Counter) m_status.target += amount;
    if (m_mode == ModeType::Status) m_status.current += amount;
    UpdateText();
    OnValueChanged.fire(m_status.current);
    Bounce(bounceLabelOnly);
}

void HudObjectiveItem::UpdateText() {
    // Skipped once completed, so neither the completion nor the increment effect plays after that.
    // If the first fill is already complete, the tick appears without the sound.
    if (!m_isCompleted && m_mode != ModeType::Counter) {
        if (IsCompleted()) {
            m_isCompleted = true;
            PlayCompletedFx();
            if (m_isInitialized) AudioWrapper::Post("SFX/UI/LevelgoalReach");
        } else if (m_isInitialized) {
            PlayIncrementFx();
        }
    }
    // Once the target is reached no new number is written.
    if (IsCompleted()) return;

    if (IsScore() && m_mode == ModeType::Status) {
        m_objectLinks.statusAmountLabel->setText(Kesmar::Formatting::FormatScore(m_status.current) + " / " +
                                                 Kesmar::Formatting::FormatScore(m_status.target));
        return;
    }
    m_objectLinks.targetAmountLabel->setText(std::to_string(m_startValue + ProgressLeft()));
    if (m_isInitialized) AudioWrapper::Post("SFX/Gameplay/TileGoalCounter");
}

void HudObjectiveItem::PlayCompletedFx() {
    const auto tick = m_objectLinks.completedAnimation;
    // Without a tick the labels stay visible and the particle effect is left out too.
    if (!tick) return;
    m_objectLinks.statusAmountLabel->setEnabled(false);
    m_objectLinks.targetAmountLabel->setEnabled(false);
    tick->object()->setActive(true);
    tick->play();
    if (!m_completedFx) return;
    const auto effect = Kesmar::SceneObjectPool::New(m_completedFx)->transform();
    effect->setParent(m_objectLinks.objectiveStatusPanel);
    // Placed after the change of parent, so that the effect sits on the icon and not where the
    // panel would put it.
    effect->setPosition(IconObject()->transform()->position());
    effect->setLocalScale({1, 1, 1});
}

void HudObjectiveItem::PlayIncrementFx() {
    if (!m_incrementFx) return;
    SharedParticleSystemCache::Instance()->Emit(m_incrementFx, IconObject()->transform()->position(),
                                                GameTimeManager::GameUIClock());
}

void HudObjectiveItem::Bounce(bool itemFlewToHUD) {
    // A running bounce is not restarted, so amounts that arrive quickly do not start a second
    // tween from a part that is already scaled.
    if (m_bounceTween) return;
    // Progress that flew in moves only the status panel; otherwise the whole item bounces.
    const auto part = itemFlewToHUD ? m_objectLinks.objectiveStatusPanel : transform();
    m_bounceTween =
        Tween::scale(part, Vector3(1, 1, 1) * m_bounce.scale, m_bounce.duration).ease(Ease::InSine).pingPong(2);
}

} // namespace Dunmere
