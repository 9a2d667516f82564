/*
 * Checks the visual components of the client, from shared materials and particles to skeletons,
 * tile maps and turning wheels. Each test builds its objects in code inside a fresh app and moves
 * time on by hand with app.step or app.run, so that results can be worked out to the number.
 * Fields that content would fill are written by name with set(), before the frames that use them.
 * Small local types stand in where a component needs a partner or hides what the test has to read.
 */
#include "client/framework/components/blueprint_tile_map.h"
#include "client/framework/components/landing_loop.h"
#include "client/framework/graphics/engine_skeleton_atlas_asset.h"
#include "client/framework/graphics/masked_particle_system.h"
#include "client/framework/graphics/shared_material_cache.h"
#include "client/framework/graphics/skeleton_graphic_ui.h"
#include "client/framework/graphics/skeleton_sequence.h"
#include "client/framework/widgets/animated_reward.h"
#include "client/framework/widgets/fps_counter.h"
#include "client/framework/widgets/image_animation.h"
#include "client/framework/widgets/wheel_control.h"
#include "client/type_table.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;
using Engine::make;
using Engine::Ref;
using Engine::Vector2;
using Engine::Vector3;

namespace {

struct Visuals : testing::Test {
    Engine::TestApp app{{.types = clientTypes}};
};

// What content sets in a component.
template<class T, class Value> void set(const Ref<T>& component, std::string_view field, Value value) {
    // Writes the raw bytes at the field's offset, with no check of the type. Value is deduced from
    // the argument and must therefore be exactly the type of the field: an int for a float would
    // store the wrong bits. The name has to exist, because the result of find is used as it comes.
    const std::size_t offset = Base::recordOf<T>().find(field)->offset;
    *reinterpret_cast<Value*>(reinterpret_cast<char*>(component.get()) + offset) = value;
}

} // namespace

TEST_F(Visuals, ShareMaterials) {
    const auto cache = SharedMaterialCache::Instance();
    const auto source = Engine::makeAsset<Engine::Material>("belt"), other = Engine::makeAsset<Engine::Material>("sea");
    const auto belt = cache->Get(source, {}, {0.5f, -0.25f}, nullptr);
    const auto sea = cache->Get(other);
    // The cache hands out a copy and leaves the source as it was.
    EXPECT_NE(belt, source);
    EXPECT_EQ(cache->Get(source), belt);
    // The first Get settles the scrolling of a material; a speed given later is ignored.
    EXPECT_EQ(cache->Get(other, {}, {1, 1}, nullptr), sea); // too late to scroll
    for (int i = 0; i < 12; ++i) app.step(0.25f);
    // 12 steps of 0.25 s make 3 s. 0.5 * 3 = 1.5 wraps to 0.5, and -0.25 * 3 = -0.75 keeps its
    // sign instead of becoming 0.25.
    EXPECT_EQ(belt->textureOffset("_MainTex"), Vector2(0.5f, -0.75f));
    EXPECT_EQ(sea->textureOffset("_MainTex"), Vector2());

    const auto copy = cache->Get(source, "left");
    // With a key, the key alone decides: another source under "left" still gets the first copy.
    EXPECT_EQ(cache->Get(other, "left"), copy);
    copy->set("_Radius", 3);
    cache->Release(source, "unknown");
    cache->Release(source, "left");
    // One Release frees the copy although Get was called twice, and an unknown key does no harm.
    // The free copy is then used again under "right", with its radius of 3 not reset.
    EXPECT_EQ(cache->Get(source, "right"), copy);
    EXPECT_EQ(copy->number("_Radius"), 3);
    Engine::destroyNow(cache->object());
    app.step();
    // The copies belong to the cache and go with it.
    EXPECT_FALSE(belt || sea || copy);
}

namespace {
// Opens fill to the test, which reads the vertices instead of drawing them.
struct Particles : Dunmere::MaskedParticleSystem {
    using MaskedParticleSystem::fill;
    BOOST_DESCRIBE_CLASS(Particles, (Dunmere::MaskedParticleSystem), (), (), ())
};
} // namespace

TEST_F(Visuals, ParticlesArePartsOfACanvas) {
    const auto canvas = make<Engine::UiRect>("Canvas");
    canvas->add<Engine::Canvas>();
    // Without a ParticleSystem beside it the component switches itself off.
    EXPECT_FALSE(make<Engine::UiRect>("Bare", canvas->transform())->add<Particles>()->enabled());

    const auto object = make<Engine::UiRect>("Spark", canvas->transform());
    const auto system = object->add<Engine::ParticleSystem>();
    system->maxParticles = 8000;
    system->shape = Engine::ParticleSystem::Shape::Point;
    // No stream and no speed: the one particle emitted below stays where it is put.
    system->rateOverTime = system->startSpeed = 0;
    system->startLife = 1;
    system->startSize = 10;
    system->startRotation = 90;
    system->sheet = {.across = 4, .down = 2};
    const auto graphic = object->add<Particles>();
    // Adding the component cuts the limit to 5000, so the 8000 had to be set before.
    EXPECT_EQ(system->maxParticles, 5000);
    system->emit(1, {20, 30, 0});
    Engine::Time::setScale(0); // they go on
    // 30 steps of 0.02 s are 0.6 s, within the life of 1 s, so the particle must still be there.
    for (int i = 0; i < 30; ++i) app.step(0.02f);
    std::vector<Engine::Vertex> quad;
    graphic->fill(quad);
    ASSERT_EQ(quad.size(), 4);
    // Centre (20, 30) and size 10 put the first corner at (15, 25). A quarter turn clockwise takes
    // its offset (-5, -5) to (-5, 5), hence (15, 35).
    EXPECT_NEAR(quad[0].position.x, 15, 1e-3f); // turned clockwise: the first corner is now where the second was
    EXPECT_NEAR(quad[0].position.y, 35, 1e-3f);
    // A cell of the 4 by 2 sheet is 0.25 wide and 0.5 high, which is the distance between these
    // two corners.
    EXPECT_EQ(quad[0].uv, Vector2(0, 0.5f));
    EXPECT_EQ(quad[2].uv, Vector2(0.25f, 1));
    Engine::Time::setScale(1);
}

TEST_F(Visuals, RewardsFlyToTheirPlace) {
    const auto panel = make("Panel"), reward = make("Reward", panel->transform());
    const auto animated = panel->add<AnimatedReward>();
    set(animated, "m_reward", reward);
    reward->transform()->setPosition({1, 2, 0});
    const auto fly = Engine::start(animated, animated->AnimateRewardSequence({5, 6, 0}));
    app.run(0.8f);
    EXPECT_FALSE(fly.isRunning());
    EXPECT_EQ(reward->transform()->position(), Vector3(5, 6, 0));
    EXPECT_GE(reward->transform()->localScale().x, 5);
    const auto shrink = Engine::start(animated, animated->RemoveRewardSequence());
    app.run(0.3f);
    // The panel is switched off, not the reward, which returns to the place and scale it had
    // before the flight and so is ready for another.
    EXPECT_FALSE(panel->isActive());
    EXPECT_EQ(reward->transform()->position(), Vector3(1, 2, 0));
    EXPECT_EQ(reward->transform()->localScale(), Vector3(1, 1, 1));
}

namespace {

// A landing item that writes down what happens to it. The text is static and shared by the three
// offers, so it shows their order; it also outlives a test and has to be cleared first.
struct Offer : Engine::Component, ILandingItem {
    static inline std::string shown;
    bool hasNews = true, isLast = false;

    void Init() override { shown += "init "; }
    bool RequireSequence() const override { return hasNews; }
    Engine::Routine LandingSequence() override {
        co_yield Engine::Seconds(0.1);
        shown += name();
    }
    bool IsBlocking() const override { return isLast; }
    BOOST_DESCRIBE_CLASS(Offer, (Engine::Component), (), (), ())
};

// Keeps a single callback, so that the test can fire it by hand. Unregister drops it only when it
// is the same one, which is how the test sees that the loop asks with what it registered.
struct Connector : LandingLoopConnectionBase {
    Callback callback;
    void Register(Callback wanted) override { callback = wanted; }
    void Unregister(Callback wanted) override {
        if (callback == wanted) callback = {};
    }
    BOOST_DESCRIBE_CLASS(Connector, (LandingLoopConnectionBase), (), (), ())
};

} // namespace

TEST_F(Visuals, LandingItemsComeOneAfterAnother) {
    Offer::shown.clear();
    const auto a = make("a")->add<Offer>(), b = make("b")->add<Offer>(), c = make("c")->add<Offer>();
    const auto connector = make("Connector")->add<Connector>();
    const auto loop = make("Loop")->add<LandingLoop>();
    set(loop, "m_connector", Ref<LandingLoopConnectionBase>(connector));
    set(loop, "m_landingList", std::vector<Ref<Engine::Object>>{a, nullptr, b->object(), make("Lamp"), c});
    // The list mixes a component, an empty entry, a scene object and a lamp that is no landing
    // item. The loop has to cope with them all.
    b->isLast = true;
    app.step();
    // Fires the callback as a real connection would. Half a second is ample for three items of 0.1
    // s one after another.
    const auto land = [&] {
        Offer::shown.clear();
        connector->callback();
        app.run(0.5f);
        return Offer::shown;
    };
    // Init runs once per offer and before the first landing.
    EXPECT_EQ(Offer::shown, "init init init ");
    // b blocks, so c does not get its turn.
    EXPECT_EQ(land(), "ab");
    b->hasNews = false;
    // Without news b is skipped, and a skipped item does not block. The lamp is logged and passed
    // over on the way to c.
    EXPECT_EQ(land(), "ac");
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "[LandingLoop] Lamp SceneObject is not ILandingItem"));
    Engine::destroyNow(loop->object());
    // A loop that is destroyed must take its callback back, or the connector would call into a
    // dead object.
    EXPECT_FALSE(connector->callback);
}

// Builds a figure in code: the hand sits at (30, 40) from the foot, turned by 90 degrees and twice
// as wide. A and B last 0.1 s each. changed() comes last, once bones and animations have been
// written straight into the data.
static Ref<Engine::SkeletonData> makeSkeleton() {
    const auto data = Engine::makeAsset<Engine::SkeletonData>("figure");
    Base::read(Base::typeOf<Engine::SkeletonData>, data.get(),
               Base::JsonDocument(R"({"bones": [{"name": "foot"},
                   {"name": "hand", "parent": "foot", "position": [30, 40], "angle": 90, "scale": [2, 1]}]})")
                   .root());
    for (const char* name : {"A", "B"}) data->animations[name].length = 0.1f;
    data->changed();
    return data;
}

TEST_F(Visuals, SkeletonsPlaySequences) {
    const auto data = makeSkeleton();
    // The items are A twice and B once. Looping the last one goes on with B, repeating starts
    // again with A. The strings show enough rounds to tell the cases apart.
    const struct {
        bool loopLast, repeat;
        const char* played;
    } cases[] = {{false, false, "AAB"}, {true, false, "AABBBBB"}, {false, true, "AABAABA"}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.played);
        const auto object = make("Figure");
        const auto figure = object->add<Engine::SkeletonAnimation>();
        figure->data = data;
        std::string played;
        // Heard at the end of every round, so an item that plays twice leaves two letters.
        figure->state().completed.add([&](const Engine::TrackEntry::Ptr& entry) { played += entry->name(); });
        const auto sequence = object->add<SkeletonSequence>();
        set(sequence, "m_animator", figure);
        set(sequence, "m_items", std::vector<SkeletonSequence::SequenceItem>{{"A", 0, 2}, {"B", 0, 1}});
        set(sequence, "m_loopLastItem", one.loopLast);
        set(sequence, "m_repeatSequence", one.repeat);
        // Steps first, then compares the lengths. The limit of 100 frames keeps a stuck sequence
        // from hanging the test. It counts over the three cases together: 17 rounds of 0.1 s need
        // about 34 frames.
        while (app.step(0.05f), played.size() < std::strlen(one.played) && Engine::Time::frame() < 100) {
        }
        EXPECT_EQ(played, one.played);
        // The listener holds a reference to played, so the figure has to go before that string
        // does.
        Engine::destroyNow(object);
    }
}

TEST_F(Visuals, OverlaysFollowBones) {
    const auto canvas = make<Engine::UiRect>("Canvas");
    canvas->add<Engine::Canvas>();
    const auto object = make<Engine::UiRect>("Figure", canvas->transform());
    const auto graphic = object->add<Engine::SkeletonGraphic>();
    graphic->data = makeSkeleton();
    const auto figure = object->add<SkeletonGraphicUI>();
    object->transform()->setLocalPosition({100, 0, 0});
    const auto inside = Engine::as<Engine::UiRect>(make<Engine::UiRect>("Inside", object->transform())->transform());
    const auto beside = Engine::as<Engine::UiRect>(make<Engine::UiRect>("Beside", canvas->transform())->transform());
    figure->AddOverlay(inside, "hand");
    figure->AddOverlay(beside, "hand");
    // An unknown bone is logged by name and leaves the overlay on the hand it already follows.
    figure->AddOverlay(beside, "tail");
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "tail"));
    app.step();
    // inside is a child of the figure and gets the plain position of the bone. beside hangs on the
    // canvas, so the figure's 100 is added: 130.
    EXPECT_NEAR(inside->localPosition().x, 30, 1e-3f);
    EXPECT_NEAR(inside->localPosition().y, 40, 1e-3f);
    EXPECT_NEAR(inside->localAngles().z, 90, 1e-3f);
    EXPECT_NEAR(inside->localScale().x, 2, 1e-3f);
    EXPECT_NEAR(beside->localPosition().x, 130, 1e-2f);
    figure->RemoveOverlay(inside);
    object->transform()->setLocalPosition({0, 0, 0});
    app.step();
    // With the figure back at 0, beside has followed from 130 to 30.
    EXPECT_NEAR(beside->localPosition().x, 30, 1e-2f);
}

TEST_F(Visuals, AtlasesShareTheMaterialsOfTheirTextures) {
    const auto texture = Engine::makeAsset<Engine::Texture>("sheet", 64, 32);
    const auto sprite = [&](const char* name, Engine::Rect rect) {
        return Engine::makeAsset<Engine::Sprite>(name, texture, rect);
    };
    const auto arm = sprite("arm", {{0, 0}, {16, 8}}), leg = sprite("leg", {{16, 8}, {16, 8}});
    const auto atlas = Engine::makeAsset<Dunmere::Skeleton::EngineSkeletonAtlasAsset>("one");
    // An atlas without sprites gives null and logs an error.
    EXPECT_FALSE(atlas->GetAtlas());
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Materials not set for atlas asset: one"));
    atlas->SetSprites({arm, leg});
    // Setting the sprites builds nothing yet; GetAtlas does that when it is first asked.
    EXPECT_FALSE(atlas->AreRegionsUpToDate());
    ASSERT_TRUE(atlas->GetAtlas());
    EXPECT_TRUE(atlas->AreRegionsUpToDate());
    // Two sprites of one texture need one material.
    EXPECT_EQ(atlas->MaterialCount(), 1);
    const auto& region = *atlas->GetAtlas()->find("leg");
    // leg covers x 16 to 32 of 64 and y 8 to 16 of 32. That gives u from 0.25 to 0.5, while v is
    // the upper edge, 16 / 32 = 0.5, and v2 the lower, 0.25.
    EXPECT_EQ(std::tuple(region.u, region.v, region.u2, region.v2), std::tuple(0.25f, 0.5f, 0.5f, 0.25f));
    const auto other = Engine::makeAsset<Dunmere::Skeleton::EngineSkeletonAtlasAsset>("other");
    other->SetSprites({leg});
    other->GetAtlas();
    // The material goes with the texture and not with the atlas, so a second atlas finds the same
    // one.
    EXPECT_EQ(other->PrimaryMaterial(), atlas->PrimaryMaterial());
}

TEST_F(Visuals, TilesLieInRows) {
    // Point (x, y) lies at ((x - y) / 2, (x + y) / 4), so (2, 3) is at (-0.5, 1.25). Going back,
    // halves round to the even number: (1.5, 0) gives 1.5 and -1.5, (2.5, 0) gives 2.5 and -2.5,
    // and both end at (2, -2).
    const auto map = make("Map")->add<IsometricBlueprintTileMap>();
    using Point = BlueprintTileMap::Point;
    const std::pair<Vector3, Point> places[] = {
        {{0.5f, 0.25f, 0}, {1, 0}}, {{1.5f, 0, 0}, {2, -2}}, {{2.5f, 0, 0}, {2, -2}}, {{-0.5f, 1.25f, 0}, {2, 3}}};
    for (const auto& [place, point] : places) EXPECT_EQ(map->LocalPositionToPoint(place), point) << place.x;
    EXPECT_EQ(map->PointToLocalPosition({1, 0}), Vector3(0.5f, 0.25f, 0));

    map->transform()->setPosition({10, 0, 0});
    const auto tile = make("a")->add<BlueprintTileMapTile>(), other = make("b")->add<BlueprintTileMapTile>();
    tile->object()->add<Engine::SpriteRenderer>();
    // Places are in world space. With the map at x = 10 this one is (0.5, 1.25) on the map, which
    // is point (3, 2).
    map->DragAndDropTile(other, {10.5f, 1.25f});
    map->DragAndDropTile(tile, {12, 1});
    // The second drop moves the tile from (4, 0) to (2, 3) and must not enter it twice. Rows are
    // named after -(x + y), so it shares row -5 with the other at (3, 2).
    map->DragAndDropTile(tile, {9.5f, 1.25f});
    tile->UpdateSortingOrder(*map);
    EXPECT_EQ(map->Tiles().size(), 2);
    EXPECT_EQ(tile->transform()->parent()->name(), "-5");
    EXPECT_EQ(tile->transform()->parent(), other->transform()->parent());
    EXPECT_EQ(tile->get<Engine::SpriteRenderer>()->sortingOrder(), -5);
}

TEST_F(Visuals, FrameRatesAreSampled) {
    const auto object = make<Engine::UiRect>("Label");
    const auto text = object->add<Engine::SdfText>();
    const auto counter = object->add<FPSCounter>();
    const auto label = object->add<UI::FPSCounterLabel>();
    set(counter, "m_limitSamples", 5);
    set(label, "m_showAverage", true);
    app.step();
    EXPECT_EQ(text->text(), ""); // it listens after the first notice
    // Ends the counter's own sampling, so that the calls of UpdateFPS below set the samples.
    counter->Stop();
    counter->UpdateFPS();
    // Each rate runs for one second. The limit of five drops the 100, and 75 counts as 60. This
    // leaves 30, 60, 50, 40 and 20: 200 / 5 = 40 on average, 40 in the middle.
    for (const int rate : {100, 30, 75, 50, 40, 20}) {
        for (int i = 0; i < rate; ++i) app.step(1 / float(rate));
        counter->UpdateFPS();
    }
    EXPECT_EQ(text->text(), "<size=60%>FPS: </size>20.0\n<size=60%>5s AVG: </size>40.0");
    float average, median, minimum, maximum;
    counter->GetValues(average, median, minimum, maximum);
    EXPECT_NEAR(average, 40, 0.01f);
    EXPECT_NEAR(median, 40, 0.01f);
    EXPECT_NEAR(minimum, 20, 0.01f);
    EXPECT_NEAR(maximum, 60, 0.01f);
}

TEST_F(Visuals, WheelsTurnAndPicturesMove) {
    const auto wheel = make("Wheel")->add<WheelControl>();
    const auto angle = [&] { return wheel->transform()->angles().z; };
    wheel->speed = 90;
    wheel->controller = 1;
    for (int i = 0; i < 5; ++i) app.step(1);
    // 5 s at 90 degrees a second are 450, or 90 past a full turn. Adding 360 before fmod keeps a
    // negative angle out of the comparison.
    EXPECT_NEAR(std::fmod(angle() + 360, 360.f), 90, 1e-3f);
    wheel->toZeroAngle = 0.5f;
    // Half of the rest is covered by the short way round: 350 goes up to 355, and 100 goes down to
    // 50.
    for (const auto& [from, shown] : {std::pair(350.f, 355.f), {100.f, 50.f}}) {
        wheel->angle = from;
        app.step();
        EXPECT_NEAR(std::fmod(angle() + 360, 360.f), shown, 1e-3f);
    }

    const auto part = make("Part", wheel->transform())->add<WheelRotation>();
    const auto lamp = make("Lamp")->add<Highfold::ZRotator>();
    part->mainRotator = wheel->transform();
    part->magnitude = lamp->magnitude = 20;
    part->offset = lamp->offset = 1;
    // With no frequency, time drops out and the swing stays at 20 * cos(1), about 10.8.
    part->frequency = 0;
    lamp->frequency = 0;
    app.step();
    const float swung = 20 * std::cos(1.f);
    EXPECT_NEAR(part->transform()->angles().z, swung, 1e-3f); // against the wheel: not turned with it
    EXPECT_NEAR(lamp->transform()->angles().z, swung, 1e-3f);

    const auto picture = make<Engine::UiRect>("Picture");
    // Kept inactive until the sprites are set, so that the film has its pictures when it is
    // switched on and shows the first at once.
    picture->setActive(false);
    const auto image = picture->add<Engine::Image>();
    const auto film = picture->add<ImageAnimation>();
    std::vector<Ref<Engine::Sprite>> sprites;
    for (int i = 0; i < 4; ++i) {
        sprites.push_back(
            Engine::makeAsset<Engine::Sprite>("frame", Engine::Texture::white(), Engine::Rect{{}, {1, 1}}));
    }
    set(film, "m_sprites", sprites);
    picture->setActive(true);
    EXPECT_EQ(image->sprite(), sprites[0]);
    app.step(0.3f);
    app.step(0.3f);
    // Two steps of 0.3 s bring it two pictures on.
    EXPECT_EQ(image->sprite(), sprites[2]);
}
