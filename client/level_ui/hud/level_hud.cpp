/*
 * Runs the interface of a level: hides the tap-to-skip hint and sets up the feedback line at the
 * start, moves the side bars, and replaces the left bar when the difficulty shown changes.
 */
#include "client/level_ui/hud/level_hud.h"

#include "client/level_ui/popups/level_utils.h"
#include "client/world/hud/consumable_bars.h"

namespace Highfold {

void LevelHUD::OnStart() {
    MainHud::OnStart();
    SetLevelCompletedTapToSkipVisible(false);
    m_feedback->Init();
}

void LevelHUD::ShowSideHUD(bool value) {
    for (const Ref<IngameBar>& bar : {Ref<IngameBar>(m_leftBar), m_rightBar}) {
        if (value) bar->object()->setActive(true); // the end of a level has switched it off
        if (bar->object()->isActive()) bar->ShowBarMovement(value);
    }
}

void LevelHUD::SetShop(bool value) {
    // Switched on for either value, before the base class deals with the shop.
    Coin()->object()->setActive(true);
    MainHud::SetShop(value);
}

void LevelHUD::InitializeUI(LevelDifficulty difficulty) {
    difficulty = Dunmere::LevelUtils::GetLevelDifficultyForUI(difficulty);
    // Both sides are difficulties as the UI shows them, so levels that map to the same one keep
    // their bar.
    if (m_leftBar && difficulty == m_difficulty) return;
    DestroyObject(m_leftBar);
    m_leftBar = Engine::instantiate(LeftBarBlueprint(difficulty), m_uiRoot);
    m_leftBar->transform()->moveFirst();
    m_difficulty = difficulty;
}

Ref<Dunmere::IngameLeftBar> LevelHUD::LeftBarBlueprint(LevelDifficulty difficulty) const {
    if (difficulty == LevelDifficulty::Hard) return m_leftBarHard;
    if (difficulty == LevelDifficulty::Extreme) return m_leftBarExtreme;
    return m_leftBarNormal;
}

} // namespace Highfold
