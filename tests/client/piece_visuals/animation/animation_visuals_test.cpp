/*
 * Runs the same timing checks on a look played by a clip player, an animator or a skeleton, to
 * hold the three to one behaviour. `PlayedLook` builds such a look on a tile of a staged level and
 * tells whether its pose changes within some time. Asking moves the level on, so the calls of a
 * test form one timeline.
 */
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/animation/animation_visuals.h"
#include "client/support/set_field.h"
#include "client/support/staged_level.h"
#include "engine/content/assets.h"

#include <gtest/gtest.h>

using namespace Dunmere;

namespace {

enum class PlayedBy { Clips, Animator, Skeleton };

// A look whose idle takes at most 0.8 s and begins after a delay, on one of the three players.
class PlayedLook {
public:
    PlayedLook(StagedLevel& level, PlayedBy player, bool loops, float delay) : m_level(level) {
        const auto object = Engine::make("Look");
        m_figure = Engine::make("Figure", object->transform())->transform();
        Engine::make("Halo", object->transform())->add<Engine::SpriteRenderer>();
        AnimationVisuals::Animations animations;
        animations.idle.clip = Engine::Assets::get<Engine::Clip>("/pieces/colour_looks/ColourGlowing");
        animations.idle.loop = loops;
        animations.idle.minDelay = animations.idle.maxDelay = delay;
        animations.matched.clip = Engine::Assets::get<Engine::Clip>("/pieces/colour_looks/ColourMatched");
        const auto idle = animations.idle.clip, matched = animations.matched.clip;

        // The private fields are filled while the object is inactive, so that its components
        // become active with their clips in place.
        object->setActive(false);
        if (player == PlayedBy::Clips) {
            setField(object->add<Engine::ClipPlayer>(), "m_clips", std::vector{idle, matched});
        } else if (player == PlayedBy::Animator) {
            const auto rest = Engine::Assets::get<Engine::Clip>("/pieces/colour_looks/ColourIdle");
            setField(
                object->add<Engine::Animator>(), "m_states",
                std::vector<Engine::Animator::State>{{"rest", rest}, {idle->name(), idle}, {matched->name(), matched}});
        } else {
            const auto suitcase = Engine::Assets::get<Engine::SceneObject>("/pieces/tiles/DetectableSuitcase");
            m_skeleton = Engine::instantiate(suitcase)->getInChildren<DunmereSkeletonAnimation>();
            // The skeleton takes names of animations where the other players take clips. No delay
            // is given here; it still comes from `animations`.
            ArmatureAnimationOverrides::Animations onSkeleton;
            onSkeleton.idle.clip = "scan";
            onSkeleton.idle.loop = loops;
            onSkeleton.matched.clip = "land";
            const auto overrides = object->add<ArmatureAnimationOverrides>();
            setField(overrides, "m_animator", m_skeleton);
            setField(overrides, "m_animations", onSkeleton);
        }
        look = object->add<AnimationVisuals>();
        setField(look, "m_animations", animations);
        // Takes the address of the field inside the look, by the offset in its record. The local
        // `animations` would not do, as it is another object at another address.
        m_animations = reinterpret_cast<const AnimationVisuals::Animations*>(
            reinterpret_cast<const char*>(look.get()) +
            Base::recordOf<AnimationVisuals>().find("m_animations")->offset);
        object->setActive(true);
        look->Init(level.tileAt({0, 0}), object->transform(), false);
        look->PostInit(MatchGroup::None);
    }
    ~PlayedLook() {
        look->Dispose(true);
        Engine::destroy(look->object());
    }

    void playMatched(bool clearTracks) { look->SetAnimation(m_animations->matched, clearTracks); }

    bool movesWithin(float seconds) {
        const Vector2 before = pose();
        bool hasMoved = false;
        // Goes on to the last frame even after a movement, so that a call takes its full time.
        // Part frames are dropped: 0.13 s are 7 frames and 0.83 s are 49.
        for (int frame = 0; frame < int(seconds * 60); ++frame) {
            m_level.step();
            hasMoved = hasMoved || pose() != before;
        }
        return hasMoved;
    }

    Ref<AnimationVisuals> look;

private:
    Vector2 pose() const {
        // The bone stands in for the figure, which only the clips of the other two players move.
        if (m_skeleton) return m_skeleton->skeleton().findBone("case")->localScale;
        return {m_figure->localAngles().z, m_figure->localScale().x};
    }

    StagedLevel& m_level;
    const AnimationVisuals::Animations* m_animations; // a look knows its animations by their places
    Ref<Engine::Transform> m_figure;
    Ref<DunmereSkeletonAnimation> m_skeleton;
};

} // namespace

TEST(AnimationPlayers, KeepDelaysLoopsAndPausesAlike) {
    StagedLevel level("mechanics/doubler");
    for (const PlayedBy player : {PlayedBy::Clips, PlayedBy::Animator, PlayedBy::Skeleton}) {
        for (const bool loops : {false, true}) {
            SCOPED_TRACE("player " + std::to_string(int(player)) + (loops ? ", looping" : ""));
            PlayedLook played(level, player, loops, 0.5f);
            level.step();
            // The step and 0.4 s make 25 frames, short of the 30 in a delay of 0.5 s. The next 7
            // go past it.
            EXPECT_FALSE(played.movesWithin(0.4f));
            EXPECT_TRUE(played.movesWithin(0.13f));

            GameTimeManager::GameClock()->SetIsPaused(true);
            level.step();
            EXPECT_FALSE(played.movesWithin(1));
            GameTimeManager::GameClock()->SetIsPaused(false);
            // 49 frames are more than the 48 of an idle of 0.8 s, so a single run ends here and
            // only a looping one moves afterwards.
            EXPECT_TRUE(played.movesWithin(0.83f));
            EXPECT_EQ(played.movesWithin(1.5f), loops);
        }
    }
}

TEST(AnimationPlayers, NeverLetADelayedIdleFollowAMatch) {
    StagedLevel level("mechanics/doubler");
    for (const PlayedBy player : {PlayedBy::Clips, PlayedBy::Animator, PlayedBy::Skeleton}) {
        SCOPED_TRACE(int(player));
        PlayedLook played(level, player, true, 0.5f);
        // Stops 0.05 s before the idle is due, so its delay would end during the match. The last 2
        // s would also show an idle that was merely late.
        level.run(0.45f);
        const Running matched = level.start(played.look->CoMatched(0));
        EXPECT_TRUE(played.movesWithin(0.2f));
        EXPECT_TRUE(matched->IsFinished());
        EXPECT_FALSE(played.movesWithin(2));
    }
}

// What does not clear the tracks is blended with the idle. A state, or a track of a skeleton, is replaced either way.
TEST(AnimationPlayers, EndALoopOnlyWhenTheyClear) {
    StagedLevel level("mechanics/doubler");
    for (const PlayedBy player : {PlayedBy::Clips, PlayedBy::Animator, PlayedBy::Skeleton}) {
        for (const bool clears : {false, true}) {
            SCOPED_TRACE("player " + std::to_string(int(player)) + (clears ? ", clearing" : ""));
            PlayedLook played(level, player, true, 0);
            level.run(0.1f);
            played.playMatched(clears);
            // The matched animation has run out after this, so whatever still moves is the idle.
            level.run(1.5f);
            EXPECT_EQ(played.movesWithin(1), !clears && player == PlayedBy::Clips);
        }
    }
}
