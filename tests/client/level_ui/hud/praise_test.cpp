/*
 * Sends the events of a move straight to ComboVisuals and looks at which praise appears, with
 * which text, and when it must stay away. The play method of the fixture tells a whole move, start
 * to end, and waits for the effect to hide, so moves can follow one another within a test. The
 * last test watches the feedback line instead, which answers events fired by the rules' own event
 * manager.
 */
#include "client/level_ui/hud/combo_visuals.h"
#include "client/level_ui/hud/hud_app.h"
#include "client/support/world_app.h"
#include "engine/content/assets.h"

#include <gtest/gtest.h>
#include <set>

using namespace Dunmere;

class Combos : public testing::Test {
protected:
    using Bus = Core::GameShared::GameEventManager;
    using MatchType = Core::GameShared::MatchType;

    Combos() { app.enter(HudApp::plainLevel()); }

    // Tells the praise of a move, without the rules hearing of it. Gives the effect and its text, or nothing.
    std::pair<std::string, std::string> play(int matches, int boosters = 0) {
        const auto combos = app.find<ComboVisuals>();
        const auto collect = [&](MatchType type) {
            const Core::GameShared::MatchFinder::Match match({}, MatchGroup{}, type);
            combos->OnEvent({Bus::EventType::MatchCollected, &match});
        };
        combos->OnEvent({Bus::EventType::MoveStarted, {}});
        for (int i = 0; i < matches; ++i) collect(MatchType::MatchLinear3);
        // A booster sends two events, its match and its trigger, but must lengthen the chain by
        // one only.
        for (int i = 0; i < boosters; ++i) {
            collect(MatchType::BoosterTrigger);
            combos->OnEvent({Bus::EventType::BoosterTriggered, {}});
        }
        combos->OnEvent({Bus::EventType::MoveEnded, {}});

        const auto effect = app.find<MatchableComboVisual>();
        if (!effect) return {};
        // Name and text are taken before the wait, as the effect is hidden again 2.1 seconds
        // later.
        const std::pair shown(effect->object()->name(), textAt(effect, "Slip/Text"));
        app.run(2.1f);
        EXPECT_FALSE(effect->isActive());
        return shown;
    }
    // A reference into the loaded template: what a test erases here is missing from the next
    // praise.
    static std::vector<Highfold::ComboVisualData::ComboDetails>& data() {
        return Engine::Assets::get<Highfold::ComboVisualData>("/templates/hud/Combos")->ComboDetail;
    }

    HudApp app;
};

TEST_F(Combos, PraiseByTheLengthOfTheChain) {
    data().erase(data().begin() + 1); // a gap at 5
    // Matches and boosters add up: 2 and 2 give a chain of 4. A length of 5 finds its entry erased
    // and gets nothing, not the next lower one, while 12 exceeds the list and gets the highest,
    // Combo7.
    const struct {
        int matches, boosters;
        std::string effect;
    } cases[] = {{3, 0, ""}, {4, 0, "Combo4(Clone)"}, {2, 2, "Combo4(Clone)"},
                 {5, 0, ""}, {6, 0, "Combo6(Clone)"}, {11, 1, "Combo7(Clone)"}};
    for (const auto& [matches, boosters, effect] : cases) EXPECT_EQ(play(matches, boosters).first, effect) << matches;

    // An empty list has no highest entry to fall back on, so even a long chain must pass quietly.
    data().clear();
    EXPECT_EQ(play(6).first, "");
}

TEST_F(Combos, SayEveryTextButNoneTwiceInARow) {
    std::set<std::string> said;
    std::string last;
    for (int i = 0; i < 15; ++i) {
        const std::string text = play(4).second;
        // The exchange stores the new text and hands back the one before it, so each text is
        // compared with its direct predecessor.
        EXPECT_NE(text, std::exchange(last, text));
        said.insert(text);
    }
    EXPECT_EQ(said, (std::set<std::string>{"A good lead!", "Well spotted!", "Noted!"}));
}

TEST_F(Combos, EndWithTheLevel) {
    GameScene::Instance()->GameStateManager()->CheatWin();
    app.run(0.5f);
    ASSERT_TRUE(app.engine().IsLevelCompleted());
    // A chain of 6 is praised while the level runs; after the win it gets nothing.
    EXPECT_EQ(play(6).first, "");
}

TEST_F(Combos, TheFeedbackLineHidesItselfAndTheEngineMayOutliveIt) {
    const auto line = app.find("Praise/Safe/Feedback");
    const auto engine = GameScene::Instance()->GameStateManager()->Gamelogic();
    // The second round shows that the line comes back after hiding: it is visible one second after
    // the event and gone two seconds later.
    for (int time = 0; time < 2; ++time) {
        EXPECT_FALSE(line->isActive());
        engine->EventManager().Fire(Bus::EventType::GridReshuffled);
        app.run(1);
        EXPECT_TRUE(line->isActive());
        EXPECT_TRUE(textAt(line->transform(), "Text").starts_with("No move was left"));
        app.run(2);
    }
    // Loading another scene destroys the views, while engine is still used to fire events. They
    // must have stopped listening by then.
    app.load("Empty");
    app.step();
    engine->EventManager().Fire(Bus::EventType::GridReshuffled); // to a listener that is gone it would be an error
    engine->EventManager().Fire(Bus::EventType::MoveStarted);
}
