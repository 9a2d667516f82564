#pragma once

#include "base/date.h"
#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/framework/widgets/ui_bar.h"
#include "engine/text/text.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Dunmere {

// Shows how much of a consumable the player holds. Locked, it keeps a number until a reward has arrived.
class ConsumableAmountLabel : public Kesmar::Behaviour {
public:
    enum class Format : int { None = 0, Space = 1, Coma = 2, Kilo = 3 };

    void OnAwake() override;
    void disable() override;

    std::int64_t Value() const { return m_value; }
    Ref<Engine::UiRect> TweenTarget() const { return m_tweenTarget; }
    Ref<Engine::SdfText> Label() const { return m_label; }

    void Init(); // shows what the inventory has
    void SetValue(std::int64_t amount);
    void LockValue(std::int64_t amount);
    void UnlockValue();
    void SpawnHitParticles(const std::string& sortingLayer = {});

private:
    std::string Formatted(std::int64_t amount) const;

    std::string m_type;
    Ref<Engine::SdfText> m_label;
    Ref<Engine::UiRect> m_tweenTarget;
    Ref<Engine::SceneObject> m_hitFx;
    Format m_writingFormat = Format::Coma;
    std::int64_t m_value = 0;
    bool m_isLocked = false;
    std::vector<Ref<Engine::SceneObject>> m_hitFxInstances;

    BOOST_DESCRIBE_CLASS(ConsumableAmountLabel, (Kesmar::Behaviour), (), (),
                         (m_type, m_label, m_tweenTarget, m_hitFx, m_writingFormat))
};
BOOST_DESCRIBE_ENUM(ConsumableAmountLabel::Format, None, Space, Coma, Kilo)

} // namespace Dunmere

// The player's coins.
class CoinBar : public UIBar {
public:
    std::int64_t Value() const override { return m_label->Value(); }
    void LockValue(std::int64_t value) override { m_label->LockValue(value); }
    void UnlockValue() { m_label->UnlockValue(); }
    void SetLeft(bool left); // out of the way of the shop

    void enable() override { Reset(); }

private:
    Ref<Dunmere::ConsumableAmountLabel> m_label;

    BOOST_DESCRIBE_CLASS(CoinBar, (UIBar), (), (), (m_label))
};

namespace Highfold {

// The player's stars.
class StarsBar : public UIBar {
public:
    std::int64_t Value() const override { return m_amountLabel->Value(); }
    void LockValue(std::int64_t value) override { m_amountLabel->LockValue(value); }
    void UnlockValue() { m_amountLabel->UnlockValue(); }
    void BounceBar();
    Task CoSpawnFlyingStars(Ref<Engine::Transform> target, Action callback); // one star leaves the bar for the target

private:
    Ref<Dunmere::ConsumableAmountLabel> m_amountLabel;
    Ref<Engine::SceneObject> m_flyingStarBlueprint;
    Ref<Engine::Transform> m_spawnPoint;

    BOOST_DESCRIBE_CLASS(StarsBar, (UIBar), (), (), (m_amountLabel, m_flyingStarBlueprint, m_spawnPoint))
};

} // namespace Highfold

// The player's energy, and the time until the next point comes or until it is no longer unlimited.
class EnergyBar : public UIBar {
public:
    static std::optional<Base::Date> InfiniteEnergyEndTime(); // none when it is limited

    void LockValue(std::int64_t energy) override; // for the rest of its life
    bool CanPurchase() const;                     // only without any energy
    Base::TimeSpan TimeLeft() const;              // until the next point

    void wake() override;
    void update() override;

private:
    // What the texts say. They are written anew only when it changes.
    struct Reading {
        std::int64_t energy;
        bool isInfinite;
        std::optional<std::int64_t> secondsLeft; // none when nothing counts down

        bool IsForSale() const { return !isInfinite && energy == 0; }
        bool operator==(const Reading&) const = default;
    };

    Reading Read();
    void Show(const Reading& reading);
    void ShowPlus(bool show) override; // only while energy is for sale
    void LanguageChanged() { m_shown.reset(); }

    Ref<Engine::SceneObject> m_iconInfinite;
    Ref<Engine::SdfText> m_amount, m_time;
    Base::Date m_nextLifeTimeLocal; // in UTC
    bool m_isLocked = false;
    std::optional<Reading> m_shown;

    BOOST_DESCRIBE_CLASS(EnergyBar, (UIBar), (), (), (m_iconInfinite, m_amount, m_time))
};
