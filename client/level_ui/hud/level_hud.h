#pragma once

#include "client/common.h"
#include "client/level_ui/hud/in_game_feedback.h"
#include "client/level_ui/hud/ingame_left_bar.h"
#include "client/world/hud/main_hud.h"
#include "core/board/config/level_configuration.h"

namespace Highfold {

// The interface of a level: the two side bars, and the bars at the top that it shares with the world.
class LevelHUD : public MainHud {
public:
    using LevelDifficulty = Core::GameShared::LevelDifficulty;

    void OnStart() override;

    Ref<Dunmere::LevelNumberBadge> LevelNumberBadge() const { return m_leftBar->LevelNumberBadge(); }
    Ref<UIBar> Settings() const override { return PlayerTweenTarget()->get<UIBar>(); }

    void ShowSideHUD(bool value);
    void SetLevelCompletedTapToSkipVisible(bool visible) { m_levelCompletedTapToSkip->setActive(visible); }
    void SetShop(bool value) override;
    void InitializeUI(LevelDifficulty difficulty); // puts the left bar of that difficulty in the place of another

private:
    Ref<Dunmere::IngameLeftBar> LeftBarBlueprint(LevelDifficulty difficulty) const;

    Ref<Engine::UiRect> m_uiRoot;
    Ref<Dunmere::IngameLeftBar> m_leftBar;
    Ref<IngameBar> m_rightBar;
    Ref<Dunmere::IngameLeftBar> m_leftBarNormal, m_leftBarHard, m_leftBarExtreme;
    Ref<Engine::SceneObject> m_levelCompletedTapToSkip;
    Ref<InGameFeedback> m_feedback;
    LevelDifficulty m_difficulty = LevelDifficulty::Average;

    BOOST_DESCRIBE_CLASS(LevelHUD, (MainHud), (), (),
                         (m_uiRoot, m_leftBar, m_rightBar, m_leftBarNormal, m_leftBarHard, m_leftBarExtreme,
                          m_levelCompletedTapToSkip, m_feedback))
};

} // namespace Highfold
