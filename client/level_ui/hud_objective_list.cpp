/*
 * Fills a row of objective items from the status of the level and keeps them current. LevelLoaded
 * rebuilds the row, ObjectiveUpdated passes new totals to the matching item, and AddProgress adds
 * to a single item directly. These paths end in HudObjectiveItem::Update, which writes the label
 * and decides on sound and bounce.
 */
#include "client/level_ui/hud_objective_list.h"

#include "client/framework/audio_wrapper.h"
#include "client/framework/ingame_events.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"

#include <algorithm>

namespace Dunmere {

using Kesmar::Signals;
namespace Ingame = GameEvents::Ingame;

Engine::Ref<Engine::Sprite> ObjectiveSprites::GetSprite(ObjectiveType type) const {
    const auto found =
        std::find_if(m_sprites.begin(), m_sprites.end(), [type](const Item& item) { return item.type == type; });
    // Of two entries with the same type the first one wins.
    return found != m_sprites.end() ? found->sprite : nullptr;
}

void HudObjectiveItem::SetStatus(const ObjectiveStatus& status) { Update(status, false); }

void HudObjectiveItem::Update(const ObjectiveStatus& status, bool bounceLabelOnly) {
    // This has to come before m_status is overwritten, since both tests read the old status. The
    // first status, an unchanged count and changes after completion stay silent, while a step from
    // 9 to 10 of 10 still counts.
    const bool counts = m_isInitialized && !IsCompleted() && status.current != m_status.current;
    m_isInitialized = true;
    m_status = status;
    // With 12 collected of 10 the difference is -2, and the label is set to 0.
    m_label->setText(std::to_string(std::max<std::int64_t>(0, status.target - status.current)));
    m_label->object()->setActive(!IsCompleted());
    m_completed->setActive(IsCompleted());
    if (!counts) return;
    AudioWrappers::Core::AudioWrapper::Post(IsCompleted() ? "SFX/UI/LevelgoalReach" : "SFX/Gameplay/TileGoalCounter");
    // The label is hidden once the goal is reached, so the last bounce takes the whole item.
    Bounce(bounceLabelOnly && !IsCompleted() ? m_label->transform() : transform());
}

void HudObjectiveItem::Bounce(Engine::Ref<Engine::Transform> part) {
    // Gains in quick succession must not start a second scale tween on top of the first.
    if (m_bouncing) return;
    m_bouncing = Engine::Tween::scale(part, Engine::Vector3(1, 1, 1) * m_bounceScale, m_bounceDuration)
                     .ease(Engine::Ease::InSine)
                     .pingPong(2);
}

void HudObjectiveItem::SetIcon(Engine::Ref<Engine::Sprite> sprite) { m_icon->setSprite(sprite); }

void HudObjectiveItem::AddProgress(std::int64_t amount, bool bounceLabelOnly) {
    ObjectiveStatus status = m_status;
    status.current += amount;
    Update(status, bounceLabelOnly);
}

void HudObjectiveList::OnAwake() {
    *s_instance = this;
    Signals::Register<Ingame::LevelLoaded>(Ingame::LevelLoaded::Listener::of<&HudObjectiveList::LevelLoaded>(this));
    Signals::Register<Ingame::ObjectiveUpdated>(
        Ingame::ObjectiveUpdated::Listener::of<&HudObjectiveList::ObjectiveUpdated>(this));
}

void HudObjectiveList::OnDestroy() {
    // A newer list may have taken the slot already, and the end of the old one must not clear it.
    if (*s_instance == Engine::Ref<HudObjectiveList>(this)) *s_instance = nullptr;
    Behaviour::OnDestroy();
}

void HudObjectiveList::LevelLoaded() {
    SetObjectives(GameScene::Instance()->GameStateManager()->GetObjectiveStatus(), true);
}

void HudObjectiveList::SetObjectives(const Core::GameShared::GenericList<ObjectiveStatus>& objectives, bool reset) {
    if (reset) {
        // Clearing the vector drops just the references, so the objects are destroyed first.
        for (const auto& item : m_items) Engine::destroy(item->object());
        m_items.clear();
    }
    for (const ObjectiveStatus& status : objectives) {
        Engine::Ref<HudObjectiveItem> item = GetObjectiveItem(status.type);
        if (!item) {
            item = m_items.emplace_back(Engine::instantiate(m_itemBlueprint, transform()));
            item->SetIcon(m_sprites->GetSprite(status.type));
        }
        // This also stores the type by which GetObjectiveItem finds a new item the next time.
        item->SetStatus(status);
    }
}

Engine::Ref<HudObjectiveItem> HudObjectiveList::GetObjectiveItem(ObjectiveType type) const {
    const auto found =
        std::find_if(m_items.begin(), m_items.end(), [type](const auto& item) { return item->Status().type == type; });
    return found != m_items.end() ? *found : nullptr;
}

// The count does not go back: after 5, a late report of 4 is raised to 5, which Update takes as no
// change.
void HudObjectiveList::ObjectiveUpdated(ObjectiveType type, std::int64_t collected, std::int64_t target) {
    const auto item = GetObjectiveItem(type);
    if (!item) return;
    // What one phase reports may play in another order.
    item->SetStatus({{target, std::max(collected, item->Status().current)}, type});
}

std::shared_ptr<Kesmar::Coroutine> HudObjectiveList::GiveLevelCompleteCoins(int, Engine::Vector3, float) {
    return nullptr;
}

} // namespace Dunmere
