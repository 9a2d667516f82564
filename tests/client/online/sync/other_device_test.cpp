// One player on two devices: what the other one has done arrives while this one is being played.
#include "client/data/player.h"
#include "client/level/flows/level_flow.h"
#include "client/level/game_scene.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "client/support/story_reader.h"
#include "client/support/synced_app.h"
#include "core/meta/operations/story_operations.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Dunmere;

namespace {

// Both devices know of level 3 and of action 102. The other one goes on from there, while this one hears nothing of the
// game server until the test lets it.
class TwoDevices {
public:
    // The order matters. The folder is copied when the shared part is on the server, so both
    // devices are the same player. Then only the other one plays on. The server fails before this
    // device opens, or it would hear of everything at its start. 180 seconds put it after the two
    // earlier sessions, at 60 and 120.
    TwoDevices(int levelsThere, std::initializer_list<int> actionsThere) {
        play(m_here.path(), 3, {1, 2, 3, 101, 102});
        std::filesystem::copy(m_here.path(), m_there.path(), std::filesystem::copy_options::recursive);
        play(m_there.path(), levelsThere, actionsThere);
        m_server.fail("gameserver/", TestServer::gone());
        const bool hasStory = actionsThere.size() > 0;
        app.emplace(m_server, GameOptions{.hasStory = hasStory, .data = m_here.path(), .secondsLater = 180});
    }

    // The saga progress is the sign that the other state has arrived, so the other device must
    // have won at least one level.
    void hearOfTheOther() {
        const int before = Player::Instance()->SagaProgress();
        m_server.heal();
        EXPECT_TRUE(runUntil(*app, [&] { return Player::Instance()->SagaProgress() > before; }));
    }

private:
    void play(const std::string& folder, int levels, std::initializer_list<int> actions) {
        SyncedApp device(m_server, {.data = folder, .secondsLater = m_seconds += 60});
        for (int level = 0; level < levels; ++level) device.winAtOnce();
        MetaGame& metaGame = *Player::Instance()->GetMetaGame();
        for (const int action : actions) {
            // Actions after 101 cost a star, which the operation itself does not take.
            if (action > 101) metaGame.LoseConsumables("Stars", 1);
            metaGame.OperationManager().Apply<Core::GameShared::CutsceneWatchedOperation>(action, std::nullopt,
                                                                                          std::nullopt);
        }
        // The device closes at the end of this method, so the server must have everything by now.
        device.flush();
        device.expectInSync();
    }

    TestServer m_server;
    const TestFolder m_here, m_there;
    double m_seconds = 0;

public:
    // Declared last, so that it goes before the server and the folder it uses.
    std::optional<SyncedApp> app;
};

int levelPlayed() {
    return LevelId::GetLevelNumber(GameScene::Instance()->SceneData().levelData->levelFlow->LevelId());
}

} // namespace

TEST(OtherDevice, ItsStoryShowsAsSoonAsThePlayerIsFree) {
    TwoDevices player(1, {103, 104});
    ASSERT_EQ(StoryReader::offeredActions(), (std::vector<int>{103}));
    StoryReader reader(*player.app);
    // Both devices have now paid for 103. The answer arrives while its story plays here, and that
    // must neither stop the story nor take a second star.
    reader.buy(103);
    player.hearOfTheOther();
    EXPECT_TRUE(StoryReader::isPlaying());
    reader.watch(StoryReader::Pace::Skips);
    EXPECT_TRUE(runUntil(*player.app, [] { return StoryReader::offeredActions() == std::vector<int>{105}; }));
    player.app->flush();
    // With one star for a win: 3 - 1 for 102, then 1 - 2 on the other device, which leaves 1.
    EXPECT_EQ(player.app->held("Stars"), 1) << "103 was paid for on the other device";
    player.app->expectInSync();
}

TEST(OtherDevice, ItsLevelsAreNotPlayedAgain) {
    TwoDevices player(5, {});
    const auto offer = player.app->openStartPopup();
    player.hearOfTheOther();
    // The other device has brought the progress from 3 to 8. The open popup has to go, and the
    // next level is 9.
    EXPECT_FALSE(offer) << "it is for level 4";
    player.app->untilLevel();
    EXPECT_EQ(levelPlayed(), 9);
}

TEST(OtherDevice, NextLeadsOnFromItsLevels) {
    TwoDevices player(5, {});
    player.app->untilLevel();
    player.hearOfTheOther();
    // Level 4 was begun at progress 3, but is won at progress 8. That makes 9, so Next leads to
    // 10.
    player.app->win();
    player.app->answer("Stage/Next");
    player.app->play();
    EXPECT_EQ(levelPlayed(), 10);
}
