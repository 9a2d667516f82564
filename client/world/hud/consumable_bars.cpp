/*
 * Feeds the bars that show what the player owns. An amount label reads the inventory when it is
 * ready and after each ConsumableUpdated signal, unless a lock holds a chosen value in its place.
 * The stars bar sets such a lock before a star flies to its target. The energy bar instead polls
 * in update: Read takes a reading from the player, and Show is called only when it differs from
 * the last one.
 */
#include "client/world/hud/consumable_bars.h"

#include "base/clock.h"
#include "client/data/player.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/localization/formatting.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/kesmar_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/world/hud/tween_meta.h"

#include <algorithm>

namespace Dunmere {

void ConsumableAmountLabel::OnAwake() {
    // A value locked before this point is kept; otherwise the text is blank until the inventory is
    // ready.
    if (!m_isLocked) m_label->setText("");
    const auto init = Base::Callback<void()>::of<&ConsumableAmountLabel::Init>(this);
    InventorySystem::Instance()->DependencyManager().WaitInitialization(init);
    Signals::Register<GameEvents::ConsumableUpdated>(init);
}

void ConsumableAmountLabel::Init() { SetValue(InventorySystem::Instance()->GetAmount(m_type)); }

void ConsumableAmountLabel::SetValue(std::int64_t amount) {
    if (m_isLocked) return;
    m_value = amount;
    m_label->setText(Formatted(amount));
}

std::string ConsumableAmountLabel::Formatted(std::int64_t amount) const {
    switch (m_writingFormat) {
    case Format::Space:
        return Kesmar::Formatting::FormatScoreWithSpace(amount);
    case Format::Coma:
        return Kesmar::Formatting::FormatScore(amount);
    case Format::Kilo:
        return Kesmar::Formatting::AbbreviateNumber(amount, 2);
    default:
        return std::to_string(amount);
    }
}

void ConsumableAmountLabel::LockValue(std::int64_t amount) {
    // SetValue ignores a locked label, so the lock is lifted for the one write. A new lock thus
    // replaces an older one, and a negative amount shows as 0.
    m_isLocked = false;
    SetValue(std::max<std::int64_t>(amount, 0));
    m_isLocked = true;
}

void ConsumableAmountLabel::UnlockValue() {
    m_isLocked = false;
    // Updates that came during the lock were dropped, so the amount is read anew.
    Init();
}

void ConsumableAmountLabel::SpawnHitParticles(const std::string& sortingLayer) {
    if (m_hitFx) m_hitFxInstances.push_back(UIBar::SpawnHitEffect(m_hitFx, m_tweenTarget, sortingLayer));
}

void ConsumableAmountLabel::disable() {
    // The exchange empties the member first, so an effect is not given back to the pool twice.
    for (const auto& effect : std::exchange(m_hitFxInstances, {})) Kesmar::SceneObjectPool::Dispose(effect);
}

} // namespace Dunmere

// Beside its other clips: alone it would stop a bar that is still moving in.
void CoinBar::SetLeft(bool left) {
    get<Engine::ClipPlayer>()->blend(left ? "CoinBarElementSlideLeft" : "CoinBarElementSlideRight");
}

namespace Highfold {

void StarsBar::BounceBar() { TweenMeta::Wobble(object()); }

Task StarsBar::CoSpawnFlyingStars(Ref<Engine::Transform> target, Action callback) {
    // One star per call leaves the shown value, say from 5 to 4, before the flight starts.
    LockValue(Value() - 1);
    if (m_flyingStarBlueprint) {
        const auto star = Engine::instantiate(m_flyingStarBlueprint, target);
        star->transform()->setPosition(m_spawnPoint->position());
        star->transform()->setLocalScale({1, 1, 1});
        const auto flight = RunGameUICoroutine(star, TweenMeta::CoTweenToUI(star, target->object(), 0.66f));
        co_yield Co::Wait(flight);
        Engine::destroy(star);
    }
    // Runs also without a star to fly, so the caller can go on.
    if (callback) callback();
}

} // namespace Highfold

std::optional<Base::Date> EnergyBar::InfiniteEnergyEndTime() {
    using Dunmere::Player;
    // Both reads below then see the state after the update.
    Player::Instance()->GetMetaGame()->Update();
    return Player::IsEnergyInfinite() ? std::optional(Player::GetEnergyInfiniteDateTime()) : std::nullopt;
}

void EnergyBar::LockValue(std::int64_t energy) {
    m_isLocked = true;
    SetValue(std::max<std::int64_t>(energy, 0));
    InfiniteEnergyEndTime(); // brings the energy up to date for the last time
}

bool EnergyBar::CanPurchase() const { return Dunmere::Player::GetEnergy() == 0; }

Base::TimeSpan EnergyBar::TimeLeft() const { return std::max(m_nextLifeTimeLocal - Base::now(), Base::TimeSpan()); }

void EnergyBar::wake() {
    Signals::Register<Kesmar::KesmarEvents::LocalizationChanged, &EnergyBar::LanguageChanged>(this);
    object()->setActive(false);
    Dunmere::InventorySystem::Instance()->DependencyManager().WaitInitialization([self = Ref<EnergyBar>(this)] {
        // The bar may be gone by the time the inventory is ready.
        if (self) self->object()->setActive(true);
    });
}

void EnergyBar::update() {
    if (m_isLocked || !Dunmere::Player::Instance()->GetMetaGame()) return;
    if (!Dunmere::InventorySystem::Instance()->DependencyManager().IsSystemInitialized()) return;
    const Reading reading = Read();
    // m_shown is empty at first, so the first reading is shown in any case.
    if (reading != m_shown) Show(reading);
}

EnergyBar::Reading EnergyBar::Read() {
    using Dunmere::Player;
    bool isFull = false;
    const std::int64_t energy = Player::GetEnergy(isFull, m_nextLifeTimeLocal);
    const bool isInfinite = Player::IsEnergyInfinite();
    // Full energy has no countdown, unless infinite energy runs, whose end then counts.
    if (isFull && !isInfinite) return {energy, false, std::nullopt};

    const Base::Date end = isInfinite ? Player::GetEnergyInfiniteDateTime() : m_nextLifeTimeLocal;
    const Base::TimeSpan left = std::max(end - Base::now(), Base::TimeSpan());
    if (left == Base::TimeSpan()) Player::Instance()->GetMetaGame()->Update(); // the next reading has the new point
    // Whole seconds keep update from redrawing in each frame.
    return {energy, isInfinite, left.whole(Base::Second)};
}

void EnergyBar::Show(const Reading& reading) {
    // Stored before ShowPlus, which decides by m_shown and not by its argument.
    m_shown = reading;
    SetValue(reading.energy);
    m_amount->setText(reading.isInfinite ? "" : std::to_string(reading.energy));
    m_iconInfinite->setActive(reading.isInfinite);
    m_time->setText(reading.secondsLeft ? Kesmar::Formatting::FormatCountdownTournamentTimeWithSpace(
                                              *reading.secondsLeft * Base::Second)
                                        : Kesmar::UI::Localizer::Localize("ENERGY/full"));
    m_button->setInteractable(reading.IsForSale());
    ShowPlus(true);
}

void EnergyBar::ShowPlus(bool) { UIBar::ShowPlus(m_shown && m_shown->IsForSale()); }
