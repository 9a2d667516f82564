/*
 * Takes a test from the splash into the world and gives it ways to find, tap and read what is
 * shown there. Elements are named by a root and a path below it, which below() resolves for the
 * other helpers. Waiting is done by stepping frames up to a limit and then throwing, so a game
 * that hangs ends the test with a message.
 */
#include "client/support/world_app.h"

#include "client/data/player.h"
#include "client/framework/views/popup_host.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/scenes/scene_manager.h"
#include "client/world/hud/play_button.h"
#include "client/world/world_scene.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "engine/drawing/scene/camera.h"
#include "engine/interface/canvas.h"
#include "engine/text/text.h"

#include <stdexcept>

namespace Dunmere {

Ref<Engine::SceneObject> below(Ref<Engine::Component> root, std::string_view path) {
    const auto child = root->transform()->child(path);
    // A wrong path stops here with its name instead of failing later on a null child.
    if (!child) throw std::runtime_error(root->name() + " has no " + std::string(path));
    return child->object();
}

const std::string& textAt(Ref<Engine::Component> root, std::string_view path) {
    // The reference belongs to the text component, so it must not be kept longer than that lives.
    return below(root, path)->get<Engine::SdfText>()->text();
}

Vector2 onScreen(Ref<Engine::SceneObject> object) {
    const auto canvas = object->getInParents<Engine::Canvas>(Engine::See::All);
    const auto camera = canvas ? canvas->touchCamera() : Engine::Camera::main();
    // This is the object's own position, which need not be the middle of its rectangle. Without a
    // camera it is taken as a screen point already.
    const Vector3 place = object->transform()->position();
    return Vector2(camera ? camera->worldToScreen(place) : place);
}

void tapAt(Engine::TestApp& app, Ref<Engine::Component> root, std::string_view path) {
    app.tap(onScreen(below(root, path)));
}

void untilSceneStands(Engine::TestApp& app) {
    for (int frame = 0; frame < 60 * 30 && SceneManager::Instance()->IsChangingScene(); ++frame) app.step();
    // The loop also ends when its 1800 frames are used up, so the state is asked once more.
    if (SceneManager::Instance()->IsChangingScene()) throw std::runtime_error("The scene change does not end");
}

Ref<PlayButton> untilWorldShowsPlayButton(Engine::TestApp& app) {
    for (int frame = 0; frame < 60 * 30; ++frame) {
        app.step();
        // The splash is handled within the loop, so this works both from the start of the game and
        // on the way back from a level.
        if (splashOffersPlay()) pressPlayOnSplash(app);
        if (!WorldScene::Instance() || SceneManager::Instance()->IsChangingScene()) continue;
        for (const auto& button : Engine::findAll<PlayButton>()) { // after the last level it is the second one
            // A button with its disabled look showing is passed over, and the search goes on to
            // the next one or the next frame.
            if (below(button, "Body/Button/Disabled")->isActive()) continue;
            if (button->IsOnScreen() && button->Button()->isActive() && button->Button()->isInteractable())
                return button;
        }
    }
    throw std::runtime_error("The world shows no play button");
}

void pressPlayInWorld(Engine::TestApp& app) { tapAt(app, untilWorldShowsPlayButton(app), "Body/Button"); }

void enterLevelFromWorld(Engine::TestApp& app) {
    pressPlayInWorld(app);
    // Gives the popup time to open before its own play button is looked up.
    app.run(0.5f);
    tapAt(app, Kesmar::UI::PopupHost::TopmostPopup(), "Panel/Play");
}

WorldApp::WorldApp(Engine::Drawing drawing, Vector2 screen)
    : WorldApp(GameOptions{.drawing = drawing, .screen = screen}) {}

WorldApp::WorldApp(GameOptions options) : SplashApp(options) {
    // Without the story the world is ready once its play button can be pressed. With it, that
    // button is not waited for, only the end of the scene change.
    if (!options.hasStory) {
        untilWorldShowsPlayButton(*this);
        return;
    }
    pressPlayOnSplash(*this);
    untilSceneStands(*this);
    step(); // what plays by itself has begun
}

void WorldApp::hold(const std::string& type, std::int64_t amount) {
    Player::Instance()->GetMetaGame()->Cheats().SetConsumables(type, amount);
    // Comes after the change, so that whoever is notified reads the new amount.
    InventorySystem::Instance()->NotifyConsumablesUpdated();
}

std::int64_t WorldApp::held(const std::string& type) { return Player::Instance()->GetMetaGame()->GetConsumables(type); }

} // namespace Dunmere
