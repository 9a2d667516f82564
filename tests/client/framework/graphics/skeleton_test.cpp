/*
 * Checks skeletons that play a list of animations, interface elements that follow bones, and
 * atlases built from sprites. The first two tests use a small skeleton made in code, with two
 * bones and two short animations, so that times and places can be worked out by hand. The atlas
 * test needs no skeleton: it looks at when regions are built and which materials are shared.
 */
#include "client/framework/graphics/engine_skeleton_atlas_asset.h"
#include "client/framework/graphics/skeleton_graphic_ui.h"
#include "client/framework/graphics/skeleton_sequence.h"
#include "client/support/set_field.h"
#include "client/type_table.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;
using Engine::make;
using Engine::Ref;

namespace {
struct Figures : testing::Test {
    Engine::TestApp app{{.types = clientTypes}};
};
} // namespace

static Ref<Engine::SkeletonData> makeSkeleton() {
    const auto data = Engine::makeAsset<Engine::SkeletonData>("figure");
    // The bones are read from text: the hand hangs on the foot at {30, 40}, turned by 90 degrees
    // and twice as long in x. The overlay test expects these numbers again.
    Base::read(Base::typeOf<Engine::SkeletonData>, data.get(),
               Base::JsonDocument(R"({"bones": [{"name": "foot"},
                   {"name": "hand", "parent": "foot", "position": [30, 40], "angle": 90, "scale": [2, 1]}]})")
                   .root());
    for (const char* name : {"A", "B"}) data->animations[name].length = 0.1f;
    // Called after bones and animations are filled in, as both were written past the asset.
    data->changed();
    return data;
}

TEST_F(Figures, SkeletonsPlaySequences) {
    const auto data = makeSkeleton();
    const struct {
        bool loopLast, repeat;
        // A is listed for two rounds and B for one: "AAB". Looping the last item repeats B,
        // repeating the sequence starts again with A.
        const char* played;
    } cases[] = {{false, false, "AAB"}, {true, false, "AABBBBB"}, {false, true, "AABAABA"}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.played);
        const auto object = make("Figure");
        const auto figure = object->add<Engine::SkeletonAnimation>();
        figure->data = data;
        std::string played;
        // The names have one letter, so the length of the string is also the number of rounds
        // completed.
        figure->state().completed.add([&](const Engine::TrackEntry::Ptr& entry) { played += entry->name(); });
        const auto sequence = object->add<SkeletonSequence>();
        setField(sequence, "m_animator", figure);
        setField(sequence, "m_items", std::vector<SkeletonSequence::SequenceItem>{{"A", 0, 2}, {"B", 0, 1}});
        setField(sequence, "m_loopLastItem", one.loopLast);
        setField(sequence, "m_repeatSequence", one.repeat);
        // The comma steps a frame before each comparison. The frame limit makes a sequence that
        // gets stuck fail instead of running forever.
        while (app.step(0.05f), played.size() < std::strlen(one.played) && Engine::Time::frame() < 100) {
        }
        EXPECT_EQ(played, one.played);
        // The figure must be gone before the next case makes its own.
        Engine::destroyNow(object);
    }
}

TEST_F(Figures, OverlaysFollowBones) {
    const auto canvas = make<Engine::UiRect>("Canvas");
    canvas->add<Engine::Canvas>();
    const auto object = make<Engine::UiRect>("Figure", canvas->transform());
    const auto graphic = object->add<Engine::SkeletonGraphic>();
    graphic->data = makeSkeleton();
    const auto figure = object->add<SkeletonGraphicUI>();
    // The shift of 100 tells the two overlays apart: one is a child of the figure and moves with
    // it, the other hangs on the canvas.
    object->transform()->setLocalPosition({100, 0, 0});
    const auto inside = Engine::as<Engine::UiRect>(make<Engine::UiRect>("Inside", object->transform())->transform());
    const auto beside = Engine::as<Engine::UiRect>(make<Engine::UiRect>("Beside", canvas->transform())->transform());
    figure->AddOverlay(inside, "hand");
    figure->AddOverlay(beside, "hand");
    // An unknown bone is reported, and the overlay goes on following the hand it had before.
    figure->AddOverlay(beside, "tail");
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "tail"));
    app.step();
    // As a child of the figure it takes the bone's own values.
    EXPECT_NEAR(inside->localPosition().x, 30, 1e-3f);
    EXPECT_NEAR(inside->localPosition().y, 40, 1e-3f);
    EXPECT_NEAR(inside->localAngles().z, 90, 1e-3f);
    EXPECT_NEAR(inside->localScale().x, 2, 1e-3f);
    // On the canvas the figure's place is added: 100 + 30 = 130.
    EXPECT_NEAR(beside->localPosition().x, 130, 1e-2f);
    figure->RemoveOverlay(inside);
    object->transform()->setLocalPosition({0, 0, 0});
    app.step();
    // Removing one overlay leaves the other attached, which follows the figure back to 0 + 30.
    EXPECT_NEAR(beside->localPosition().x, 30, 1e-2f);
}

TEST_F(Figures, AtlasesShareTheMaterialsOfTheirTextures) {
    const auto texture = Engine::makeAsset<Engine::Texture>("sheet", 64, 32);
    const auto sprite = [&](const char* name, Engine::Rect rect) {
        return Engine::makeAsset<Engine::Sprite>(name, texture, rect);
    };
    const auto arm = sprite("arm", {{0, 0}, {16, 8}}), leg = sprite("leg", {{16, 8}, {16, 8}});
    const auto atlas = Engine::makeAsset<Dunmere::Skeleton::EngineSkeletonAtlasAsset>("one");
    // Without sprites there is nothing to build from, so the atlas is null and the log says why.
    EXPECT_FALSE(atlas->GetAtlas());
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Materials not set for atlas asset: one"));
    atlas->SetSprites({arm, leg});
    // New sprites make the regions stale; the next GetAtlas builds them.
    EXPECT_FALSE(atlas->AreRegionsUpToDate());
    ASSERT_TRUE(atlas->GetAtlas());
    EXPECT_TRUE(atlas->AreRegionsUpToDate());
    // Both sprites lie on one texture and so need one material.
    EXPECT_EQ(atlas->MaterialCount(), 1);
    const auto& region = *atlas->GetAtlas()->find("leg");
    // In a sheet of 64 by 32, the leg reaches from 16 to 32 across and from 8 to 16 up: 16 / 64 =
    // 0.25 and 32 / 64 = 0.5. v is the upper edge, 16 / 32 = 0.5, and v2 the lower, 8 / 32 = 0.25.
    EXPECT_EQ(std::tuple(region.u, region.v, region.u2, region.v2), std::tuple(0.25f, 0.5f, 0.5f, 0.25f));
    const auto other = Engine::makeAsset<Dunmere::Skeleton::EngineSkeletonAtlasAsset>("other");
    other->SetSprites({leg});
    // Called for its effect: it builds the atlas before the materials are compared.
    other->GetAtlas();
    // Sharing goes beyond a single atlas: the same texture leads to the same material in both.
    EXPECT_EQ(other->PrimaryMaterial(), atlas->PrimaryMaterial());
}
