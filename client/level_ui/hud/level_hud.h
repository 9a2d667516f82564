#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"

namespace Dunmere {
class LevelNumberBadge;
}

namespace Highfold {

// The interface of a level. Its side bars always show.
class LevelHUD : public Kesmar::Behaviour {
public:
    Ref<Dunmere::LevelNumberBadge> LevelNumberBadge() const { return m_levelNumberBadge; }
    void ShowSideHUD(bool) {}
    void SetLevelCompletedTapToSkipVisible(bool) {}
    void SetCoinBar(bool) {}
    void SetEnergyBar(bool) {}

private:
    Ref<Dunmere::LevelNumberBadge> m_levelNumberBadge;

    BOOST_DESCRIBE_CLASS(LevelHUD, (Kesmar::Behaviour), (), (), (m_levelNumberBadge))
};

} // namespace Highfold
