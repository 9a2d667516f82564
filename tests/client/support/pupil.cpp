#include "client/support/pupil.h"

#include "client/board_view/views/expansion_area_view.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/playback/game_action_handler.h"
#include "client/story/cutscene/typewriter.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/level_tutorials/tutorial_finger.h"
#include "engine/drawing/scene/camera.h"

#include <gtest/gtest.h>

namespace Dunmere {

static Vector2 middleOnScreen(Ref<Engine::Component> part) {
    const auto rect = part->get<Engine::UiRect>();
    const auto canvas = part->getInParents<Engine::Canvas>();
    const Vector3 middle =
        rect ? rect->toWorld().point(Vector3(rect->rect().min + rect->size() * 0.5f)) : part->transform()->position();
    return Vector2((canvas ? canvas->touchCamera() : Engine::Camera::main())->worldToScreen(middle));
}

static Ref<Tutorial> newestPanel() {
    const auto panels = FTUE::Instance()->Root()->getAllInChildren<Tutorial>();
    return panels.empty() ? nullptr : panels.back();
}

static Ref<TutorialFinger> fingerOnButton() {
    for (const auto& finger : Engine::findAll<TutorialFinger>()) {
        if (finger->transform()->parent()->name().starts_with("ForcedAction")) return finger;
    }
    return nullptr;
}

static void expectReadable(Ref<Tutorial> panel) {
    const auto label = panel->getInChildren<Typewriter>()->get<Kesmar::UI::LocalizedSdfText>();
    EXPECT_EQ(label->text().find("LESSONS/"), std::string::npos);
    if (panel->WaitHide()) return; // a title lies on everything
    const auto card = Engine::as<Engine::UiRect>(label->transform()->parent());
    const auto expectFree = [&](Ref<Engine::Component> part) {
        EXPECT_FALSE(card->rect().contains(card->fromScreen(middleOnScreen(part)).value()))
            << label->LocalizationKey() << " lies on " << part->name();
    };
    for (const auto& lifted : Engine::findAll<FTUEHighlighter>()) {
        if (!lifted->IsHighlighted()) continue;
        // Of a hidden area only the label is lifted.
        Ref<Engine::Component> part = lifted;
        if (lifted->get<ExpansionAreaView>()) part = lifted->getInChildren<Engine::Canvas>();
        if (part) expectFree(part);
    }
    if (const auto finger = fingerOnButton()) expectFree(finger);
}

bool followLesson(LevelApp& app) {
    const auto panel = FTUE::IsRunning() ? newestPanel() : nullptr;
    if (!panel || panel->HasChosen()) return false;
    Ref<Engine::Component> target = panel->getInChildren<Engine::Button>();
    if (const auto hint = panel->transform()->child("Safe/Root/Body/Card/Onward"); hint->object()->isActive()) {
        target = hint;
    }
    if (!FTUE::IsAllowedAction(FTUE::UIAction::None) && !FTUE::Instance()->BlockInput()) target = fingerOnButton();
    if (!target) return false;
    expectReadable(panel);
    app.tap(middleOnScreen(target));
    app.run(0.3f); // the card goes
    return true;
}

void untilTurnByLessons(LevelApp& app) {
    for (int frame = 0; frame < 60 * 90; ++frame) {
        app.step();
        if (followLesson(app) || FTUE::IsBlocking()) continue;
        const auto scene = GameScene::Instance();
        if (!scene || !scene->GameStateManager()->Gamelogic() || scene->GameActionHandler()->IsBusy()) continue;
        if (app.isOver() || (!scene->IsInputLocked() && scene->GameStateManager()->IsTurnEnded())) {
            if (const auto panel = FTUE::IsRunning() ? newestPanel() : nullptr) expectReadable(panel);
            return app.untilTurn();
        }
    }
    FAIL() << "The lessons do not end";
}

} // namespace Dunmere
