/*
 * Poses a small skeleton and checks its bones, the mesh made from them and what its tracks tell.
 * The fixture builds the atlas in code and hands it to the loaded data before the figure gets that
 * data. Tests that compare notifications call listen() first; it writes name! for completed, name.
 * for ended and the bare name for an event into one string, so that their order can be read off.
 * The first frame of an animation shows its beginning, so reaching a later time takes one more
 * step.
 */
#include "engine/content/assets.h"
#include "engine/interface/canvas.h"
#include "engine/motion/skeleton_animation.h"
#include "engine/motion/skeleton_graphic.h"
#include "support/test_app.h"

#include <functional>
#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct Skeletons : testing::Test {
    TestApp app{{.content = "tests/engine/motion/content"}};
    const Ref<SkeletonData> data = Assets::get<SkeletonData>("/lamp");
    const Ref<SceneObject> object = make("object");
    Ref<SkeletonAnimation> figure;
    std::string told;
    std::function<void(TrackEntry::Ptr)> onCompleted, onEnded;

    Skeletons() {
        const auto atlas = makeAsset<SkeletonAtlasAsset>("atlas");
        const auto texture = makeAsset<Texture>("one", 80, 20), other = makeAsset<Texture>("other", 20, 20);
        float x = 0;
        // Three sprites of 20 lie side by side on a texture of 80, so their left edges are at 0,
        // 0.25 and 0.5 of its width. The glow has a texture of its own, which makes a second part
        // of the mesh necessary.
        for (const char* name : {"foot", "head", "head_red"}) {
            atlas->sprites.push_back(
                makeAsset<Sprite>(name, texture, Rect{{x, 0}, {20, 20}}, Vector2{0.5f, 0.5f}, 200.f));
            x += 20;
        }
        atlas->sprites.push_back(makeAsset<Sprite>("glow", other, Rect{{0, 0}, {20, 20}}, Vector2{0, 0}, 200.f));
        data->atlas = atlas;
        figure = object->add<SkeletonAnimation>();
        figure->data = data;
    }

    // The callbacks outlast clearState(), so one call serves a whole test.
    void listen() {
        SkeletonState& state = figure->state();
        state.completed.add([this](TrackEntry::Ptr entry) {
            told += entry->name() + "! ";
            if (onCompleted) onCompleted(entry);
        });
        state.ended.add([this](TrackEntry::Ptr entry) {
            told += entry->name() + ". ";
            if (onEnded) onEnded(entry);
        });
        state.told.add([this](TrackEntry::Ptr, const SkeletonData::Event& event) { told += event.name + " "; });
    }
};

void expectNear(Vector2 a, Vector2 b) {
    EXPECT_NEAR(a.x, b.x, 1e-5f);
    EXPECT_NEAR(a.y, b.y, 1e-5f);
}

} // namespace

TEST_F(Skeletons, BonesCarryEachOther) {
    const Skeleton& skeleton = figure->skeleton();
    const auto head = [&] { return *skeleton.findBone("head"); };
    expectNear(head().position, {0, 2}); // lengths of the world: 100 of a canvas are 1
    EXPECT_NEAR(head().angle(), 90, 1e-4f);
    expectNear(head().scale(), {2, 1});
    EXPECT_FALSE(skeleton.findBone("tail"));

    figure->state().setAnimation(0, "nod", false);
    app.step(0.5f);
    app.step(1);
    expectNear(head().position, {2, 1});
    EXPECT_NEAR(head().angle(), 0, 1e-4f);

    // Each slot is a quad, each texture a part.
    const Mesh& mesh = *object->get<MeshRenderer>()->mesh;
    // Three quads in the order foot, head, glow, so the head starts at vertex 4. Foot and head
    // share a texture and have six corners each, 12 in one part.
    ASSERT_EQ(mesh.vertices.size(), 12u);
    ASSERT_EQ(mesh.parts.size(), 2u);
    EXPECT_EQ(mesh.parts[0].texture->name(), "one");
    EXPECT_EQ(mesh.parts[0].corners, 12u);
    // The head is 0.2 by 0.1 around (2, 1), which puts this corner at 2 - 0.1 and 1 - 0.05.
    expectNear(mesh.vertices[4].position, {1.9f, 0.95f});
    expectNear(mesh.vertices[4].uv, {0.25f, 0});
    expectNear(mesh.vertices[8].position, {2.2f, 1});
    expectNear(mesh.vertices[10].position, {2.3f, 1.05f});

    // Switched off it keeps its pose; its functions work by hand.
    figure->setEnabled(false);
    EXPECT_TRUE(figure->skeleton().setSkin("red"));
    EXPECT_FALSE(figure->skeleton().setSkin("blue"));
    EXPECT_TRUE(app.log().has(Log::Error, "has no skin blue"));
    // Frames leave a disabled figure alone, so the mesh is built again by hand: the place stays,
    // and the texture moves from 20 / 80 to 40 / 80.
    figure->lateUpdate();
    expectNear(mesh.vertices[4].position, {1.9f, 0.95f});
    expectNear(mesh.vertices[4].uv, {0.5f, 0});
    figure->clearState();
    expectNear(head().position, {0, 2});
}

TEST_F(Skeletons, TellOnceAndInOrder) {
    listen();
    for (const float seconds : {1 / 120.f, 0.3f, 3.f}) {
        SCOPED_TRACE(seconds);
        figure->clearState();
        told.clear();
        const auto nod = figure->state().setAnimation(0, "nod", false);
        figure->state().addAnimation(0, "rest", true);
        for (float now = -seconds; now < 1.3f; now += seconds) app.step(seconds);
        // The looping rest may add more, so just the first 13 characters count: lit nod! nod.
        EXPECT_EQ(told.substr(0, 10), "lit nod! n");
        EXPECT_EQ(told.substr(10, 3), "od.");
        EXPECT_TRUE(nod->isComplete());
        EXPECT_EQ(figure->state().current(0)->name(), "rest");
    }

    // One that is replaced or cleared before its end never completes; an unknown one does at once.
    told.clear();
    // Ends the rest that the loop above left running, hence the list begins with it.
    figure->clearState();
    figure->state().setAnimation(1, "nod", false);
    app.step(0.1f);
    const auto unknown = figure->state().setAnimation(1, "missing", true);
    app.step(0.1f);
    EXPECT_TRUE(unknown->isComplete());
    EXPECT_TRUE(app.log().has(Log::Error, "has no animation missing"));
    figure->state().clearTracks();
    EXPECT_EQ(told, "rest. nod. missing! missing. ");
}

TEST_F(Skeletons, ListenersMayChangeEverything) {
    listen();
    int count = 0;
    onCompleted = [&](TrackEntry::Ptr entry) {
        if (++count < 3) figure->state().setAnimation(entry->track(), "nod", false);
        // The third round clears the tracks from inside a callback, and the end of nod must still
        // be told once.
        if (count == 3) figure->clearState();
    };
    figure->state().setAnimation(2, "nod", false);
    for (int i = 0; i < 8; ++i) app.step(1);
    EXPECT_EQ(told, "lit nod! nod. lit nod! nod. lit nod! nod. ");
    onCompleted = [&](TrackEntry::Ptr) { destroyNow(object); };
    figure->state().setAnimation(0, "nod", true);
    app.step(1);
    app.step(1);
    EXPECT_FALSE(figure);
    app.step(1);
}

TEST_F(Skeletons, StandInCanvases) {
    const auto canvas = make<UiRect>("canvas");
    canvas->add<Canvas>();
    const auto lamp = make<UiRect>("lamp", canvas->transform());
    const auto graphic = lamp->add<SkeletonGraphic>();
    graphic->data = data;
    graphic->initialAnimation = "rest";
    graphic->setColour({1, 0, 0, 1});
    app.step();
    const auto drawn = app.drawn();
    ASSERT_EQ(drawn.size(), 1u);
    EXPECT_EQ(drawn[0].object, lamp);
    // From the middle of the foot it is 200 up to the head and 10 more to its top, with 5 below:
    // 215. Foot and head share a texture, so one thing is drawn.
    EXPECT_EQ(drawn[0].rect.size, Vector2(10, 215)); // from the foot to the head
}
