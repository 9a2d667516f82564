#pragma once

#include "client/framework/behaviour.h"

#include <functional>

namespace Dunmere {

// Shows the objectives before the level begins, and that it is won. For now it shows nothing and is over at once.
class LevelObjectivesBanner : public Kesmar::Behaviour {
public:
    void SetLevelComplete() {}
    void ShowObjectivesBanner();
    // The callback comes when the coins of a won level should appear.
    void HideObjectivesBanner(const std::function<void()>& spawnLevelCompleteCoinsCallback);

private:
    BOOST_DESCRIBE_CLASS(LevelObjectivesBanner, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
