#pragma once

#include "client/common.h"
#include "client/framework/tasks/coroutine.h"
#include "client/framework/views/ui_view.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "engine/motion/clip_player.h"

#include <functional>

namespace Dunmere {

// Shows the objectives before the level begins, and that it is won. It has no character and no look for hard levels
// yet.
class LevelObjectivesBanner : public Kesmar::UI::UIView {
public:
    struct ObjectLinks {
        Ref<HudObjectiveItem> itemBlueprint;
        Ref<ObjectiveSprites> sprites;
        Ref<Engine::Transform> itemsParent;
        Ref<Engine::SceneObject> objectiveLabel; // of a won level
        Ref<Engine::ClipPlayer> animator;
    };
    struct Animations {
        Ref<Engine::Clip> objectivesAppear, objectivesDisappear, levelCompleteAppear, levelCompleteDisappear;
    };

    void SetLevelComplete() { m_isLevelComplete = true; } // before it is shown
    void ShowObjectivesBanner();
    // The callback comes when the coins of a won level should appear. The banner removes itself.
    void HideObjectivesBanner(std::function<void()> spawnLevelCompleteCoinsCallback);
    void SpawnLevelCompleteCoins(); // for the clip

private:
    Task CoHide();

    ObjectLinks m_objectLinks;
    Animations m_animations;
    std::function<void()> m_spawnLevelCompleteCoinsCallback;
    bool m_isLevelComplete = false;

    BOOST_DESCRIBE_CLASS(LevelObjectivesBanner, (Kesmar::UI::UIView), (SpawnLevelCompleteCoins), (),
                         (m_objectLinks, m_animations))
};
BOOST_DESCRIBE_STRUCT(LevelObjectivesBanner::ObjectLinks, (),
                      (itemBlueprint, sprites, itemsParent, objectiveLabel, animator))
BOOST_DESCRIBE_STRUCT(LevelObjectivesBanner::Animations, (),
                      (objectivesAppear, objectivesDisappear, levelCompleteAppear, levelCompleteDisappear))

} // namespace Dunmere
