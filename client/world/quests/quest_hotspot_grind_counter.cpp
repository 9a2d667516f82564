/*
 * Shows the progress of a grind quest as a bar and a label. SetQuest hides the counter for other
 * quests, or registers it for three signals, whose handlers change the bar through SetProgress.
 * That keeps the amount on show in m_visibleProgress. UpdateState jumps to the amount of the meta
 * game, while Deduct and Gain move relative to the amount on show, so the bar can lag behind and
 * catch up.
 */
#include "client/world/quests/quest_hotspot_grind_counter.h"

#include "client/data/configuration/static_data.h"
#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/time_manager.h"
#include "core/meta/state/synced_save_data.h"

#include <algorithm>
#include <utility>

namespace Dunmere {

void QuestHotspotGrindCounter::SetQuest(const Quest* quest) {
    // An amount of 0 is refused because ShareOf divides by it.
    const bool isShown = quest && quest->type == Core::GameShared::QuestType::Grind && quest->grindAmount > 0;
    m_quest = isShown ? std::optional(*quest) : std::nullopt;
    object()->setActive(isShown);
    m_fillGlow->object()->setActive(false);
    if (!isShown) return;

    m_icon->setSprite(FixerData::GetIcon(FixerData::FIXED_FIXER_TYPE));
    UpdateState();
    Signals::Register<GameEvents::QuestsUpdated, &QuestHotspotGrindCounter::UpdateState>(this);
    Signals::Register<GameEvents::GrindQuestProgressWillIncrease, &QuestHotspotGrindCounter::Deduct>(this);
    Signals::Register<GameEvents::GrindQuestProgressIncreased, &QuestHotspotGrindCounter::Gain>(this);
}

int QuestHotspotGrindCounter::CurrentProgress() const {
    if (!m_quest) return 0;
    const auto metaGame = Player::Instance()->GetMetaGame();
    const auto state = metaGame->GetQuestState(m_quest->id);
    // A completed quest counts as full whatever its count; otherwise a count of 12 for an amount
    // of 10 gives 10.
    if (metaGame->HasCompletedQuest(m_quest->id) || (state && state->isCompleted)) return m_quest->grindAmount;
    return state ? std::min(state->count, m_quest->grindAmount) : 0;
}

void QuestHotspotGrindCounter::UpdateState() {
    // Without a state the counter hides, even for a completed quest, for which CurrentProgress
    // would give the full amount.
    if (m_quest && Player::Instance()->GetMetaGame()->GetQuestState(m_quest->id)) {
        SetProgress(CurrentProgress(), false);
    } else {
        object()->setActive(false);
    }
}

void QuestHotspotGrindCounter::SetProgress(int progress, bool animate) {
    if (!m_quest) return;
    // The old amount is where an animation starts: at 7 of 10, Deduct(3) shows 4/10 at once, and
    // Gain(3) then fills the bar from 0.4 to 0.7.
    const int previous = std::exchange(m_visibleProgress, progress);
    m_label->setText(std::to_string(progress) + "/" + std::to_string(m_quest->grindAmount));

    // A gain that is still running would end on its own amount.
    Engine::Tweens::cancelAll(object());
    m_isAnimating = animate;
    m_fillGlow->object()->setActive(animate);
    if (animate) {
        Animate(ShareOf(previous), ShareOf(progress));
    } else {
        m_fill->setFillAmount(ShareOf(progress));
    }
}

void QuestHotspotGrindCounter::Animate(float from, float to) {
    const auto* clock = Kesmar::Managers::TimeManager::Instance()->DefaultClock();
    const auto setGlow = [this](float alpha) { m_fillGlow->setColour(m_fillGlow->colour().withAlpha(alpha)); };
    const auto setFill = [this](float amount) {
        m_fill->setFillAmount(amount);
        m_fillGlow->setFillAmount(amount);
    };
    // Runs after 0.5 s, when the bar has reached its new amount; the glow goes on fading until 1.5
    // s.
    const auto filled = [this] { m_isAnimating = false; };
    const auto faded = [this] { m_fillGlow->object()->setActive(false); };

    setGlow(0);
    Tween::value(object(), 0, 1, 0.2f).ease(Ease::InSine).on(clock).onUpdate(setGlow);
    Tween::value(object(), from, to, 0.5f).ease(Ease::OutSine).on(clock).onUpdate(setFill).onEnd(filled);
    Tween::value(object(), 1, 0, 1).delay(0.5f).ease(Ease::OutSine).on(clock).onUpdate(setGlow).onEnd(faded);
}

} // namespace Dunmere
