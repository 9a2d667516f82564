/*
 * Checks the town map, the backgrounds that replace it and the characters on it. MapApp starts the
 * world and keeps the location controller, the map, its tiles and its camera at hand. The map
 * tests move the camera by fingers or by FocusTarget and FocusLocation, then compare where it
 * looks. The location tests go through the controller, which decides whether the map or a
 * background is seen and when a caller is told of an arrival.
 */
#include "client/data/configuration/game_data.h"
#include "client/data/configuration/story_assets.h"
#include "client/framework/components/blueprint_tile_map.h"
#include "client/framework/input/pan_and_zoom.h"
#include "client/framework/signals/game_events.h"
#include "client/support/set_field.h"
#include "client/support/world_app.h"
#include "client/world/map/character_visuals.h"
#include "client/world/map/location_controller.h"
#include "client/world/map/location_visuals.h"
#include "client/world/map/map_view.h"
#include "engine/content/assets.h"
#include "support/accepted_picture.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <set>

using namespace Dunmere;

namespace {

// Members are set in the order of their declaration: map is taken from locations, so locations has
// to stay above it.
class MapApp : public WorldApp {
public:
    using WorldApp::WorldApp;

    const Ref<Highfold::LocationController> locations = find<Highfold::LocationController>();
    const Ref<MapView> map = locations->MapView();
    const Ref<Kesmar::BlueprintTileMap> town = find<Kesmar::BlueprintTileMap>();
    const Ref<Engine::Camera> camera = find<Kesmar::Camera::PanAndZoom>()->ActiveCamera();

    // Drops the depth, so that only the place on the map is compared.
    Vector2 looksAt() const { return Vector2(camera->transform()->position()); }
    // Moves in ten steps with a frame after each: {200, -100} goes by 20 and -10 at a time. The
    // finger stays down at the end, so a second one can join it, and the caller has to release it.
    void drag(Vector2 from, Vector2 by, int finger = 0) {
        press(from, finger);
        step();
        for (int i = 1; i <= 10; ++i) {
            move(from + by * (float(i) / 10), finger);
            step();
        }
    }
};

} // namespace

// Draws in memory at a small size and compares the picture with the accepted one. The character is
// hung below the map's Location, so her position is relative to that.
TEST(Map, LooksAsAccepted) {
    LevelApp app(Engine::Drawing::InMemory, {667, 375});
    const auto map = Engine::instantiate(Engine::Assets::get<Engine::SceneObject>("/templates/map/Map"));
    const auto maren = Engine::instantiate(Engine::Assets::get<CharacterVisuals>("/templates/characters/Maren"),
                                           map->transform()->child("Location"));
    maren->transform()->setLocalPosition({480, -375, 0});
    maren->SetExpression(CharacterVisuals::Expression::Happy);
    app.step();
    expectAccepted(*app.picture(), "map");
}

TEST(Map, HasEveryLocationOfTheGame) {
    MapApp app;
    Signals::Fire<GameEvents::LocationsUpdated>(); // a view without a location would log an error
    for (const auto& [id, location] : Data::GameData::Get()->GetProgressionConfig()->locations) {
        // Without an animation the camera is there at once, so it can be compared without a step
        // in between.
        const auto view = app.locations->FocusLocation(id);
        ASSERT_TRUE(view) << id;
        EXPECT_LT((app.looksAt() - Vector2(view->transform()->position())).length(), 0.001f) << id;
    }
    // An unknown id gives an empty result and an error in the log.
    EXPECT_FALSE(app.locations->FocusLocation("LOC_Moon"));
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Missing map location: LOC_Moon"));
}

TEST(Map, FollowsTheFingersAndNeverShowsItsEdge) {
    MapApp app(Engine::Drawing::Off, {1666, 750});
    // The point of the world under the finger at the start. After the drag the same point must lie
    // under the finger's new place.
    const Vector2 finger{800, 400}, grabbed(app.camera->screenToWorld(finger));
    app.drag(finger, {200, -100});
    EXPECT_LT((Vector2(app.camera->screenToWorld(finger + Vector2(200, -100))) - grabbed).length(), 0.05f);

    const float before = app.camera->orthographicSize;
    // The first finger still rests at {1000, 300}. The second goes from {600, 300} to {300, 300},
    // so their distance grows from 400 to 700 and the map must come closer, which means a smaller
    // orthographic size.
    app.drag({600, 300}, {-300, 0}, 1);
    EXPECT_LT(app.camera->orthographicSize, before);
    for (const int each : {0, 1}) app.release(each);
    app.step();

    // Pulls the camera far out towards each corner in turn: corner (0, 1) gives a target at (-500,
    // 500).
    for (const Vector2 corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 0), Vector2(1, 1)}) {
        const auto beyond = Engine::make("Beyond");
        beyond->transform()->setPosition((corner - Vector2(0.5f, 0.5f)) * 1000);
        app.map->SetZoomedIn();
        app.map->FocusTarget(beyond);
        // Zooming out comes last, because the view then grows around a place chosen while it was
        // small, and has to be pushed back inside.
        app.map->SetZoomedOut();
        const auto point = app.town->WorldPositionToPoint(app.camera->viewportToWorld(corner));
        // The corner of the view must lie on a tile. Past the edge there is none.
        EXPECT_TRUE(std::ranges::any_of(app.town->Tiles(), [&](const auto& tile) { return tile->position == point; }))
            << point.ToString();
    }
}

TEST(Map, GlidesToTheLastTargetOnly) {
    MapApp app;
    // Both calls move the camera at once, so the glide below starts from the shop.
    const auto station = app.map->FocusLocation("LOC_PD"), shop = app.map->FocusLocation("LOC_BookStore");
    std::string arrived;
    app.map->FocusTarget(station->object(), {.animate = true, .callback = [&] { arrived += "station"; }});
    app.run(0.4f);
    // Halfway from the shop to the station, so the second glide starts while the first is still
    // under way.
    EXPECT_NEAR(app.looksAt().x, (station->transform()->position().x + shop->transform()->position().x) / 2, 0.3f);
    // The new target replaces the old one together with its callback. If the first were still
    // called, arrived would hold both names.
    app.map->FocusTarget(shop->object(), {.animate = true, .speed = 2, .callback = [&] { arrived += "shop"; }});
    app.run(0.5f);
    EXPECT_EQ(arrived, "shop");
    EXPECT_NEAR(app.looksAt().x, shop->transform()->position().x, 0.001f);
}

TEST(Map, WithoutItsCameraNothingOfItIsDrawnOrTakesFingers) {
    MapApp app;
    const Vector2 before = app.looksAt();
    app.locations->DisableMapCamera();
    app.drag({800, 400}, {200, 0});
    EXPECT_EQ(app.looksAt(), before);
    // Switching the camera off must also take the town out of the picture: nothing below the
    // town's parent may be among the things drawn.
    for (const auto& drawn : app.drawn()) {
        EXPECT_FALSE(drawn.object->transform()->isBelow(app.town->transform()->parent().get())) << drawn.object->name();
    }
}

TEST(Locations, ABackgroundTakesThePlaceOfTheMap) {
    MapApp app;
    const auto desk = Engine::makeAsset<Data::LocationData>("Desk"),
               bare = Engine::makeAsset<Data::LocationData>("Bare");
    const auto picture = Engine::Assets::get<Engine::Texture>("/art/board/LevelBackground");
    setField(desk, "m_levelBackground", picture);
    // Names what is seen after one more frame. The parts are joined, so a map and a background
    // shown together give "mapdesk" and not one of the two. An empty result means neither.
    const auto shown = [&] {
        app.step();
        const auto image = app.locations->LocationVisuals()->get<Engine::RawImage>();
        return std::string(app.map->isActive() && app.town->isActive() ? "map" : "") +
               (image->isActive() ? image->texture() == picture ? "desk" : "another picture" : "");
    };
    EXPECT_EQ(shown(), "map");
    // Without data an error is logged and the map stays as it was.
    app.locations->SetLocationBackground(nullptr, false);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Location data is null"));
    EXPECT_EQ(shown(), "map");

    app.locations->SetLocationBackground(desk, false);
    const auto first = app.locations->LocationVisuals();
    EXPECT_EQ(shown(), "desk");
    app.locations->FadeLocationBackgroundToMap();
    EXPECT_EQ(shown(), "map");
    app.locations->SetLocationBackground(desk, false);
    EXPECT_EQ(shown(), "desk");
    // Fading to the map keeps the visuals, and the same background is shown again with the same
    // object.
    EXPECT_EQ(app.locations->LocationVisuals(), first);

    app.locations->HideLocationBackground();
    app.locations->SetLocationBackground(bare, false);
    // A location without a picture still takes the map away, so nothing is seen.
    EXPECT_EQ(shown(), "");
    // Hiding has destroyed the old visuals, and a reference to a destroyed object counts as empty.
    EXPECT_FALSE(first);
    EXPECT_TRUE(app.locations->LocationVisuals()->FindHotspot("Door")) << "made while the map was shown";
}

TEST(Locations, OnlyWhoIsThereAlreadyIsCalledBack) {
    MapApp app;
    Ref<LocationView> arrivedAt;
    const auto arrived = [&](Ref<LocationView> view) { arrivedAt = view; };
    // The first call has a way to go: it returns a task that is still running after 0.1 s and done
    // after 0.25 s, and the callback isn't used.
    const auto way = app.locations->MoveToLocation("LOC_BookStore", false, arrived, false);
    EXPECT_EQ(app.locations->LocationId(), "LOC_BookStore");
    app.run(0.1f);
    EXPECT_FALSE(way->IsFinished());
    app.run(0.15f);
    EXPECT_TRUE(way->IsFinished());
    EXPECT_FALSE(arrivedAt);

    // Already there, so no task is returned and the callback is made within the call.
    EXPECT_FALSE(app.locations->MoveToLocation("LOC_BookStore", false, arrived, false));
    EXPECT_EQ(arrivedAt->Id(), "LOC_BookStore");
}

TEST(Locations, FallbackVisualsGiveEachPlaceholderAwayOnce) {
    LevelApp app;
    const auto visuals = Engine::instantiate(Engine::Assets::get<LocationVisuals>("/templates/map/FallbackVisuals"));
    std::set<int> given;
    for (const char* name : {"Door", "Desk", "Door", "Safe", "Stove", "Desk"}) {
        EXPECT_EQ(visuals->FindHotspot(name)->name(), name);
        // Asked a second time for the same name, it must give the same object. The six names hold
        // four different ones, hence four ids.
        given.insert(visuals->FindHotspot(name).id());
    }
    EXPECT_EQ(given.size(), 4u);
    // All four names above have their placeholder, and a fifth name gets nothing.
    EXPECT_FALSE(visuals->FindHotspot("Window"));
}

TEST(CharacterVisuals, TheNeutralHeadStandsInForThoseThatAreMissing) {
    using enum ClientConfiguration::CharacterExpression;
    LevelApp app;
    const auto maren = Engine::instantiate(Engine::Assets::get<CharacterVisuals>("/templates/characters/Maren"));
    const auto head = below(maren, "Base/Head")->get<Engine::Image>();
    // A disabled image counts as "nothing", whatever sprite it may still hold.
    const auto shows = [&](CharacterVisuals::Expression expression) {
        maren->SetExpression(expression);
        return head->enabled() ? head->sprite()->name() : "nothing";
    };
    EXPECT_EQ(shows(Sad), "portrait_sad");
    EXPECT_EQ(shows(Eureka), "portrait_neutral");
    // The head shows the neutral sprite at this moment, so it can serve as the only expression
    // left.
    setField(maren, "m_expressions", CharacterVisuals::Expressions{.neutral = head->sprite()});
    EXPECT_EQ(shows(Happy), "portrait_neutral");
    setField(maren, "m_expressions", CharacterVisuals::Expressions{});
    // Without even a neutral sprite the head is switched off instead of keeping the last picture.
    EXPECT_EQ(shows(Happy), "nothing");
}
