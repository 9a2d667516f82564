#include "client/world/hud/consumable_bars.h"

#include "base/clock.h"
#include "client/data/player.h"
#include "client/framework/localization/formatting.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/kesmar_events.h"
#include "client/level_ui/inventory/inventory_system.h"

#include <algorithm>

namespace Dunmere {

void ConsumableAmountLabel::OnAwake() {
    const auto init = Base::Callback<void()>::of<&ConsumableAmountLabel::Init>(this);
    InventorySystem::Instance()->DependencyManager().WaitInitialization(init);
    Signals::Register<GameEvents::ConsumableUpdated>(init);
}

void ConsumableAmountLabel::Init() { SetValue(InventorySystem::Instance()->GetAmount(m_type)); }

void ConsumableAmountLabel::SetValue(std::int64_t amount) {
    if (m_isLocked) return;
    m_value = amount;
    m_label->setText(Kesmar::Formatting::FormatScore(amount));
}

void ConsumableAmountLabel::LockValue(std::int64_t amount) {
    m_isLocked = false;
    SetValue(std::max<std::int64_t>(amount, 0));
    m_isLocked = true;
}

void ConsumableAmountLabel::UnlockValue() {
    m_isLocked = false;
    Init();
}

} // namespace Dunmere

std::optional<Base::Date> EnergyBar::InfiniteEnergyEndTime() {
    using Dunmere::Player;
    Player::Instance()->GetMetaGame()->Update();
    return Player::IsEnergyInfinite() ? std::optional(Player::GetEnergyInfiniteDateTime()) : std::nullopt;
}

void EnergyBar::LockValue(std::int64_t energy) {
    m_isLocked = true;
    SetValue(std::max<std::int64_t>(energy, 0));
}

void EnergyBar::wake() {
    Signals::Register<Kesmar::KesmarEvents::LocalizationChanged, &EnergyBar::LanguageChanged>(this);
}

void EnergyBar::update() {
    if (m_isLocked) return;
    const Reading reading = Read();
    if (reading != m_shown) Show(reading);
    // Each time that the bar is raised or shown, it sets the plus without looking at the energy.
    m_plusBtn->setActive(!reading.isInfinite && reading.energy == 0);
}

EnergyBar::Reading EnergyBar::Read() {
    using Dunmere::Player;
    bool isFull = false;
    Base::Date end;
    const std::int64_t energy = Player::GetEnergy(isFull, end);
    const bool isInfinite = Player::IsEnergyInfinite();
    if (isFull && !isInfinite) return {energy, false, std::nullopt};

    if (isInfinite) end = Player::GetEnergyInfiniteDateTime();
    const Base::TimeSpan left = std::max(end - Base::now(), Base::TimeSpan());
    if (left == Base::TimeSpan()) Player::Instance()->GetMetaGame()->Update(); // the next reading has the new point
    return {energy, isInfinite, left.whole(Base::Second)};
}

void EnergyBar::Show(const Reading& reading) {
    m_shown = reading;
    SetValue(reading.energy);
    m_amount->setText(reading.isInfinite ? "" : std::to_string(reading.energy));
    m_iconInfinite->setActive(reading.isInfinite);
    m_time->setText(reading.secondsLeft ? Kesmar::Formatting::FormatCountdownTournamentTimeWithSpace(
                                              *reading.secondsLeft * Base::Second)
                                        : Kesmar::UI::Localizer::Localize("ENERGY/full"));
    m_button->setInteractable(reading.energy == 0);
}
