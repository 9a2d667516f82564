/*
 * Plays detectors on a staged level, calling their views directly and then stepping the level to
 * read clips, colours and counts. A crossing told to one cell has to reach each cell and pillar,
 * and a collected suitcase has to keep the board busy until it is counted.
 */
#include "client/piece_visuals/animation/detector_layer_visuals.h"
#include "client/piece_visuals/animation/dunmere_skeleton_animation.h"
#include "client/support/staged_level.h"
#include "engine/drawing/scene/sprite_renderer.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace Dunmere;

TEST(Detectors, LightUpAsAWholeAndTheAlarmGoesFirst) {
    StagedLevel level("mechanics/detector");
    const auto cells = level.board->getAllInChildren<DetectorLayerVisuals>();
    const auto pillars = level.board->getAllInChildren<DetectorPillarVisuals>();
    // `all_of` is true of an empty range, so without pillars their checks would pass for nothing.
    ASSERT_GE(pillars.size(), 6u);
    const auto allPlay = [&](const char* cellClip, const char* pillarClip) {
        const auto plays = [](const char* clip) {
            return [clip](const auto& look) { return look->template get<Engine::ClipPlayer>()->isPlaying(clip); };
        };
        return std::all_of(cells.begin(), cells.end(), plays(cellClip)) &&
               std::all_of(pillars.begin(), pillars.end(), plays(pillarClip));
    };
    cells.front()->TileCrossed();
    EXPECT_TRUE(allPlay("FieldValid", "PillarValid"));
    cells.back()->DetectableCrossed();
    EXPECT_TRUE(allPlay("FieldAlarm", "PillarAlarm"));
    level.run(0.3f);
    cells.front()->TileCrossed();
    EXPECT_TRUE(allPlay("FieldAlarm", "PillarAlarm"));
    level.run(1.5f);
    EXPECT_TRUE(allPlay("FieldIdle", "PillarIdle"));
}

TEST(Detectors, StayLitWhileTilesCrossQuickly) {
    StagedLevel level("mechanics/detector");
    const auto cell = level.board->getAllInChildren<DetectorLayerVisuals>().front();
    const auto light = cell->transform()->child("Field/Valid")->get<Engine::SpriteRenderer>();
    cell->TileCrossed();
    level.run(0.25f);
    const float before = light->colour.a;
    EXPECT_GT(before, 0);
    // The light is still on at 0.25 s. Starting again from the dark would leave it weaker a frame
    // later, not stronger.
    cell->TileCrossed();
    level.step();
    EXPECT_GT(light->colour.a, before);
}

TEST(Detectors, TheSuitcaseIsSeenThroughThenOpensAndHoldsTheLevelUntilItHasCounted) {
    StagedLevel level("mechanics/detector");
    const auto suitcase = level.tileAt({1, 7});
    const int id = suitcase->id;
    const auto playing = [&] {
        return suitcase->getInChildren<DunmereSkeletonAnimation>()->state().current(0)->name();
    };
    level.start(suitcase->CoDetected());
    // Started in the same frame as the detection, so the opening has to wait for the scan: at 0.2
    // s it still scans, at 0.55 s it opens.
    level.start(suitcase->CoCollected());
    level.run(0.2f);
    EXPECT_EQ(playing(), "scan");
    level.run(0.35f);
    EXPECT_EQ(playing(), "open");
    // Gives up after 180 frames, or 3 s. Until the count, no frame may find the board idle.
    for (int frame = 0; frame < 180 && level.counted(ObjectiveType::DetectableSuitcase) == 0; ++frame) {
        ASSERT_TRUE(level.board->IsTweeningObjectives());
        level.step();
    }
    level.run(0.5f);
    EXPECT_EQ(level.counted(ObjectiveType::DetectableSuitcase), 1);
    EXPECT_FALSE(level.board->GridObjectExists(id));
    EXPECT_FALSE(level.board->IsTweeningObjectives());
}
