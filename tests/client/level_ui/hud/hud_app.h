/*
 * Gives the HUD tests a common way to open a level, make moves on its board and touch objects of
 * its HUD. A test enters a level first, as the other helpers look into the running GameScene;
 * actions on the board then wait until the rules have taken them, so that the next line can rely
 * on it.
 */
#pragma once

#include "client/common.h"
#include "client/data/player.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/support/level_app.h"
#include "client/support/text_level.h"
#include "core/board/config/consumable_type.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "core/rules/gamelogic.h"
#include "engine/drawing/scene/camera.h"
#include "engine/text/text.h"

#include <gtest/gtest.h>
#include <string>

namespace Dunmere {

// A level whose HUD a test reads and touches. Paths begin in the HUD's safe area.
class HudApp : public LevelApp {
public:
    using LevelApp::LevelApp;

    // `makeMove` swaps (2, 3) and (3, 3) for three green ones.
    static std::shared_ptr<LevelConfiguration> plainLevel() {
        // The G at index 3 of the fourth row moves to index 2, where the fifth and sixth rows have
        // a G as well.
        return textLevel({"RGBPORGB", "GBPORGBP", "BPORGPBO", "PORGBORG", "ORGPBPRG", "RBGPORGB", "GBPORGBP"});
    }
    void enter(std::shared_ptr<const LevelConfiguration> level) {
        open(std::move(level), 1);
        untilBannerHasGone();
    }
    void untilBannerHasGone() {
        // The turn comes back first; the 0.6 seconds after it let the remaining animations end.
        untilTurn();
        run(0.6f);
    }
    void swipe(Point from, Point to) { // and waits until the rules have the move
        // A reference, so the count read in the loop grows with the list.
        const auto& inputs = GameScene::Instance()->GameStateManager()->Inputs().inputs;
        const int before = inputs.Count();
        // Press, move and release fall into separate frames, as with a real finger.
        press(on(from));
        step();
        move(on(to));
        step();
        release();
        for (int frame = 0; frame < 60 && inputs.Count() == before; ++frame) step();
        EXPECT_GT(inputs.Count(), before);
    }
    void makeMove() { swipe({3, 3}, {2, 3}); }
    // Progress counts the levels already done: level 21 is reached with 20.
    static void reachLevel(int number) { Player::Instance()->GetMetaGame()->Cheats().SetSagaProgress(number - 1); }

    Ref<Engine::SceneObject> hud(const std::string& path) { return find("HUD/Safe/" + path); }
    std::string text(const std::string& path) { return hud(path)->get<Engine::SdfText>()->text(); }
    void touch(Ref<Engine::SceneObject> object) {
        tap(Vector2(Engine::Camera::main()->worldToScreen(object->transform()->position())));
    }
};

} // namespace Dunmere
