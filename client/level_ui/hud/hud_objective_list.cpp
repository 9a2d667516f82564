#include "client/level_ui/hud/hud_objective_list.h"

#include "client/board_view/effects/shared_particle_system_cache.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/pooled_instance.h"
#include "client/board_view/visuals/tween_visuals.h"
#include "client/data/player.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "core/board/config/consumable_type.h"
#include "core/board/config/level_configuration.h"
#include "engine/interface/canvas.h"

#include <algorithm>

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;
namespace Ingame = GameEvents::Ingame;

Ref<Engine::Sprite> ObjectiveSprites::GetSprite(ObjectiveType type) const {
    const auto found =
        std::find_if(m_sprites.begin(), m_sprites.end(), [type](const Item& item) { return item.type == type; });
    return found != m_sprites.end() ? found->sprite : nullptr;
}

void HudObjectiveItem::SetStatus(const ObjectiveStatus& status) { Update(status, false); }

void HudObjectiveItem::Update(const ObjectiveStatus& status, bool bounceLabelOnly) {
    const bool wasWanted = std::exchange(m_isInitialized, true) && !IsCompleted();
    const std::int64_t before = ProgressLeft();
    m_status = status;
    m_label->setText(std::to_string(m_startValue + ProgressLeft()));
    m_label->object()->setActive(!IsCompleted());
    m_completed->setActive(IsCompleted());
    if (!wasWanted || ProgressLeft() == before) return;
    AudioWrapper::Post(IsCompleted() ? "SFX/UI/LevelgoalReach" : "SFX/Gameplay/TileGoalCounter");
    Bounce(bounceLabelOnly && !IsCompleted() ? m_label->transform() : transform());
}

void HudObjectiveItem::Bounce(Ref<Engine::Transform> part) {
    if (m_bouncing) return;
    m_bouncing = Tween::scale(part, Vector3(1, 1, 1) * m_bounceScale, m_bounceDuration).ease(Ease::InSine).pingPong(2);
}

void HudObjectiveItem::SetIcon(Ref<Engine::Sprite> sprite) { m_icon->setSprite(sprite); }

void HudObjectiveItem::AddProgress(std::int64_t amount, bool bounceLabelOnly) {
    ObjectiveStatus status = m_status;
    (m_mode == ModeType::Counter ? status.target : status.current) += amount;
    Update(status, bounceLabelOnly);
}

void HudObjectiveList::OnAwake() {
    *s_instance = this;
    Signals::Register<Ingame::LevelLoaded, &HudObjectiveList::LevelLoaded>(this);
    Signals::Register<Ingame::ObjectiveUpdated, &HudObjectiveList::ObjectiveUpdated>(this);
}

void HudObjectiveList::OnDestroy() {
    if (*s_instance == Ref<HudObjectiveList>(this)) *s_instance = nullptr;
    Behaviour::OnDestroy();
}

void HudObjectiveList::LevelLoaded() {
    SetObjectives(GameScene::Instance()->GameStateManager()->GetObjectiveStatus(), true);
}

void HudObjectiveList::SetObjectives(const GenericList<ObjectiveStatus>& objectives, bool reset) {
    if (reset) {
        for (const auto& item : m_items) Engine::destroy(item->object());
        m_items.clear();
        if (m_coinElement) Engine::destroy(m_coinElement->object());
        m_hasStartedLevelComplete = false;
    }
    for (const ObjectiveStatus& status : objectives) {
        Ref<HudObjectiveItem> item = GetObjectiveItem(status.type);
        if (!item) {
            item = m_items.emplace_back(Engine::instantiate(m_itemBlueprint, transform()));
            item->SetIcon(m_sprites->GetSprite(status.type));
        }
        item->SetStatus(status);
    }
}

Ref<HudObjectiveItem> HudObjectiveList::GetObjectiveItem(ObjectiveType type) const {
    const auto found =
        std::find_if(m_items.begin(), m_items.end(), [type](const auto& item) { return item->Status().type == type; });
    return found != m_items.end() ? *found : nullptr;
}

void HudObjectiveList::ObjectiveUpdated(ObjectiveType type, std::int64_t collected, std::int64_t target) {
    const auto item = GetObjectiveItem(type);
    if (!item) return;
    // What one phase reports may play in another order.
    item->SetStatus({{target, std::max(collected, item->Status().current)}, type});
}

// The coins of a won level

Running HudObjectiveList::GiveLevelCompleteCoins(int amount, Vector3 startPosition, float scale) {
    if (!std::exchange(m_hasStartedLevelComplete, true)) RunGameUICoroutine(object(), CoShowCoinCounter());
    return RunGameUICoroutine(object(), CoGiveCoins(amount, startPosition, scale));
}

static Tween Fade(HudObjectiveItem& item, float alpha, Ease ease) {
    return Tween::alpha(item.get<Engine::CanvasGroup>(), alpha, 0.2f).ease(ease).on(GameTimeManager::GameUIClock());
}

// It takes the place of the objectives, and begins with what the level gives anyway.
Task HudObjectiveList::CoShowCoinCounter() {
    std::vector<Tween> fading;
    for (const auto& item : m_items) fading.push_back(Fade(*item, 0, Ease::InSine));
    co_yield Co::Wait(std::move(fading));
    for (const auto& item : m_items) item->object()->setActive(false); // pieces may be on their way to them

    const auto label = GameScene::Instance()->GameStateManager()->LevelConfiguration().difficultyLabel;
    int coins = 0;
    for (const auto& reward :
         Player::Instance()->MasterConfig()->economyConfig.GetLevelRewards(LevelDifficultyLabel(label))) {
        if (reward.type == ConsumableType::Coins) coins = int(reward.amount);
    }
    m_coinElement = Engine::instantiate(m_coinCounterBlueprint, transform());
    m_coinElement->SetMode(HudObjectiveItem::ModeType::Counter);
    m_coinElement->InitStartAmount(coins);
    m_coinElement->SetStatus({});
    m_coinElement->get<Engine::CanvasGroup>()->alpha = 0;
    Fade(*m_coinElement, 1, Ease::OutSine);
}

Task HudObjectiveList::CoGiveCoins(int amount, Vector3 startPosition, float scale) {
    while (!m_coinElement) co_yield nullptr;
    const auto board = GameScene::Instance()->GridView();
    const PooledInstance coin(m_coinBlueprint);
    const auto place = coin.Object()->transform();
    place->setParent(board->transform());
    place->setLocalScale(Vector3(1, 1, 1) * scale);
    place->setPosition({startPosition.x, startPosition.y, -9});
    const auto target = m_coinElement->TweenTarget();
    const auto flight =
        RunGameUICoroutine(coin.Object(), TweenVisuals::CoTweenToUI(board, coin.Object(), target->object(), 1,
                                                                    TweenVisuals::CollectTweenType::Normal, scale));
    co_yield Co::Wait(flight);
    m_coinElement->AddProgress(amount, true);
    AudioWrapper::Post("SFX/UI/LevelCompleteGainCoin");
    SharedParticleSystemCache::Instance()->Emit(m_coinHitFxBlueprint, target->position(),
                                                GameTimeManager::GameUIClock());
}

} // namespace Dunmere
