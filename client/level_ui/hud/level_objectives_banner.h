#pragma once

#include "client/common.h"
#include "client/data/configuration/difficulty_content.h"
#include "client/framework/localization/localized_text.h"
#include "client/framework/views/ui_view.h"
#include "client/level_ui/hud/objective_item_blueprints.h"
#include "client/level_ui/popups/character_expression.h"
#include "engine/interface/image.h"
#include "engine/interface/ui_rect.h"
#include "engine/motion/clip_player.h"

#include <functional>

namespace Dunmere {

// Maren presents the objectives and moves before a level begins, and cheers when it is won. The HUD waits for the
// signal that the banner has gone.
class LevelObjectivesBanner : public Kesmar::UI::UIView {
public:
    struct ObjectLinks {
        Ref<ObjectiveItemBlueprints> objectiveBlueprints;
        Ref<Engine::UiRect> itemsParent;
        Ref<Engine::SdfText> objectiveLabel; // of a won level
        Ref<Engine::ClipPlayer> animator;
    };
    struct Animations {
        Ref<Engine::Clip> objectivesAppear, objectivesDisappear, levelCompleteAppear, levelCompleteDisappear;
    };

    void OnStart() override;

    void SetLevelComplete() { m_isLevelComplete = true; } // before it is shown
    void ShowObjectivesBanner();
    // The callback comes when the coins of a won level should appear. The banner removes itself.
    void HideObjectivesBanner(std::function<void()> spawnLevelCompleteCoinsCallback);
    void SpawnLevelCompleteCoins(); // for the clip

private:
    void CreateItems(const GenericList<Objective>& objectives);
    const char* CharacterAnimation() const;
    void Play(const Engine::Clip& clip);
    Task CoHide();

    Ref<Engine::Image> m_image;
    Ref<Kesmar::UI::LocalizedSdfText> m_text; // the title
    Ref<DifficultyContent> m_difficultyContents;
    ObjectLinks m_objectLinks;
    Animations m_animations;
    Ref<CharacterExpression> m_expression;

    std::function<void()> m_spawnLevelCompleteCoinsCallback;
    bool m_isLevelComplete = false;

    BOOST_DESCRIBE_CLASS(LevelObjectivesBanner, (Kesmar::UI::UIView), (SpawnLevelCompleteCoins), (),
                         (m_image, m_text, m_difficultyContents, m_objectLinks, m_animations, m_expression))
};
BOOST_DESCRIBE_STRUCT(LevelObjectivesBanner::ObjectLinks, (),
                      (objectiveBlueprints, itemsParent, objectiveLabel, animator))
BOOST_DESCRIBE_STRUCT(LevelObjectivesBanner::Animations, (),
                      (objectivesAppear, objectivesDisappear, levelCompleteAppear, levelCompleteDisappear))

} // namespace Dunmere
