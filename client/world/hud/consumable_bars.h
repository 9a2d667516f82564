#pragma once

#include "base/date.h"
#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/framework/widgets/ui_bar.h"
#include "engine/text/text.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Dunmere {

// Shows how much of a consumable the player holds. Locked, it keeps a number until a reward has arrived.
//
// TODO(first version): one format, and no effect when something flies into it.
class ConsumableAmountLabel : public Kesmar::Behaviour {
public:
    void OnAwake() override;

    std::int64_t Value() const { return m_value; }
    void Init(); // shows what the inventory has
    void SetValue(std::int64_t amount);
    void LockValue(std::int64_t amount);
    void UnlockValue();

private:
    std::string m_type;
    Ref<Engine::SdfText> m_label;
    std::int64_t m_value = 0;
    bool m_isLocked = false;

    BOOST_DESCRIBE_CLASS(ConsumableAmountLabel, (Kesmar::Behaviour), (), (), (m_type, m_label))
};

} // namespace Dunmere

// The player's coins.
//
// TODO(first version): it does not slide aside for the shop.
class CoinBar : public UIBar {
public:
    std::int64_t Value() const override { return m_label->Value(); }
    void LockValue(std::int64_t value) override { m_label->LockValue(value); }
    void UnlockValue() { m_label->UnlockValue(); }

    void enable() override { Reset(); }

private:
    Ref<Dunmere::ConsumableAmountLabel> m_label;

    BOOST_DESCRIBE_CLASS(CoinBar, (UIBar), (), (), (m_label))
};

namespace Highfold {

// The player's stars.
//
// TODO(first version): none flies out of it.
class StarsBar : public UIBar {
public:
    void BounceBar() {}
    Task CoSpawnFlyingStars(Ref<Engine::Transform>, Action callback) {
        callback();
        co_return;
    }
    std::int64_t Value() const override { return m_amountLabel->Value(); }
    void LockValue(std::int64_t value) override { m_amountLabel->LockValue(value); }
    void UnlockValue() { m_amountLabel->UnlockValue(); }

private:
    Ref<Dunmere::ConsumableAmountLabel> m_amountLabel;

    BOOST_DESCRIBE_CLASS(StarsBar, (UIBar), (), (), (m_amountLabel))
};

} // namespace Highfold

// The player's energy, and the time until the next point comes or until it is no longer unlimited.
//
// TODO(first version): it does not wait for the start-up of the inventory.
class EnergyBar : public UIBar {
public:
    static std::optional<Base::Date> InfiniteEnergyEndTime(); // none when it is limited

    void LockValue(std::int64_t energy) override; // for the rest of its life

    void wake() override;
    void update() override;

private:
    // What the texts say. They are written anew only when it changes.
    struct Reading {
        std::int64_t energy;
        bool isInfinite;
        std::optional<std::int64_t> secondsLeft; // none when nothing counts down

        bool operator==(const Reading&) const = default;
    };

    static Reading Read();
    void Show(const Reading& reading);
    void LanguageChanged() { m_shown.reset(); }

    Ref<Engine::SceneObject> m_iconInfinite;
    Ref<Engine::SdfText> m_amount, m_time;
    bool m_isLocked = false;
    std::optional<Reading> m_shown;

    BOOST_DESCRIBE_CLASS(EnergyBar, (UIBar), (), (), (m_iconInfinite, m_amount, m_time))
};
