/*
 * Builds a tiny world of white squares, lets the background creator picture it with two cameras,
 * and samples the written files to learn what was drawn. The manager's LevelBackgrounds list links
 * the steps: it holds the file names by which the tests find the pictures in the temporary cache.
 * The other tests check the picture behind a level started from the story, and that the list stays
 * empty when nothing is drawn.
 */
#include "client/board_view/effects/ppfx.h"
#include "client/data/player.h"
#include "client/level/game_scene.h"
#include "client/story/content/story_manager.h"
#include "client/story/journal/level_background_creator.h"
#include "client/support/career_app.h"
#include "client/support/set_field.h"
#include "client/support/story_reader.h"
#include "engine/content/files.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/interface/image.h"

#include <gtest/gtest.h>

using namespace Dunmere;

namespace {

// A black place whose upper right quarter is white, and a person who covers the rest. Its second camera blurs.
Ref<LevelBackgroundCreator> makePlace() {
    const auto root = Engine::make("Place");
    // Squares and cameras are placed relative to the root, so this shift moves them together and
    // leaves the picture unchanged.
    root->transform()->setPosition({500, 500, 0});
    const auto addSquare = [&](const char* name, Vector3 middle) {
        const auto square = Engine::make(name, root->transform());
        square->transform()->setLocalPosition(middle);
        // One pixel at 0.05 pixels per unit gives a square 20 units wide. With its middle at (10,
        // 10) it reaches from 0 to 20 both ways and so touches the centre of the view.
        const auto sprite = Engine::makeAsset<Engine::Sprite>("White", Engine::Texture::white(),
                                                              Engine::Rect{{0, 0}, {1, 1}}, Vector2(0.5f, 0.5f), 0.05f);
        square->add<Engine::SpriteRenderer>()->sprite = sprite;
        return square;
    };
    addSquare("Wall", {10, 10, 0});
    // The tag marks this square as a person and the next one carries the name of an action. Both
    // are as white as the wall, so either would show up as a bright quarter if it were not left
    // out.
    addSquare("Maren", {-10, 10, 0})->setTag("CutsceneCharacter");
    addSquare("Action 7", {10, -10, 0});

    std::vector<Ref<Engine::Camera>> cameras;
    for (const bool blurs : {false, true}) {
        const auto object = Engine::make("Camera", root->transform());
        // Switched off before the camera is added, so the cameras do not draw by themselves.
        object->setActive(false);
        object->transform()->setLocalPosition({0, 0, -10});
        cameras.push_back(object->add<Engine::Camera>());
        if (blurs) object->add<PPFX>()->blurRadius = 20;
    }
    const auto creator = root->add<LevelBackgroundCreator>();
    setField(creator, "m_backgroundCameras", cameras);
    setField(creator, "m_actionRoots", std::vector{root->transform()});
    return creator;
}

TEST(LevelBackgrounds, ShowThePlaceWithoutItsPeopleAtHalfTheSize) {
    WorldApp app(Engine::Drawing::InMemory, {401, 200});
    makePlace()->CreateBackgrounds();
    const auto& files = Player::Instance()->StoryManager().LevelBackgrounds;
    ASSERT_EQ(files, (std::vector<std::string>{"bg_0.png", "bg_1.png"}));

    for (const std::string& file : files) {
        SCOPED_TRACE(file);
        const auto picture =
            Engine::Texture::decode(file, Engine::Files::read(Engine::Folders::temporaryCache() + "/" + file).value());
        // Half of 401 is 200.5, which becomes 201; 200 gives exactly 100.
        EXPECT_EQ(picture->size(), Vector2(201, 100));
        EXPECT_GT(picture->sample({0.75f, 0.75f}).r, 0.95f);
        EXPECT_LT(picture->sample({0.25f, 0.75f}).r, 0.05f);
        EXPECT_LT(picture->sample({0.75f, 0.25f}).r, 0.05f);
        // Both points lie about 2.5 pixels outside the wall: 0.488 * 201 is 98.1 against an edge
        // at 100.5, and 0.475 * 100 is 47.5 against 50. Only the blurred picture may carry light
        // that far.
        for (const Vector2 besideWall : {Vector2(0.488f, 0.75f), Vector2(0.75f, 0.475f)}) {
            EXPECT_EQ(picture->sample(besideWall).r > 0.1f, file == "bg_1.png");
        }
    }
}

TEST(LevelBackgrounds, OneLiesBehindALevelThatStartsFromTheStory) {
    CareerApp app(GameOptions{.drawing = Engine::Drawing::InMemory, .screen = {160, 120}, .hasStory = true});
    StoryReader(app).standBefore(Player::Instance()->StoryManager().GetChapterData(1, 1)->Actions().at(1)->Id(), 0);
    pressPlayInWorld(app);
    app.play();
    const auto background = GameScene::Instance()->LevelBackgroundView();
    // The 160 by 120 screen gives a picture of 80 by 60, and the view keeps its ratio of 4 to 3
    // whatever size it takes.
    EXPECT_EQ(background->get<Engine::RawImage>()->texture()->size(), Vector2(80, 60));
    const Vector2 shown = background->get<Engine::UiRect>()->size();
    EXPECT_NEAR(shown.x / shown.y, 4.f / 3, 0.01f);
}

TEST(LevelBackgrounds, AreLeftOutWhereNothingIsDrawn) {
    WorldApp app;
    makePlace()->CreateBackgrounds();
    EXPECT_TRUE(Player::Instance()->StoryManager().LevelBackgrounds.empty());
}

} // namespace
