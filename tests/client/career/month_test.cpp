// A player who comes every day for a month, and closes the window when he has had enough. Each day is a new start on
// the same folder and the same server, and has what the day before has won, claimed and paid.
#include "client/career/career_save.h"
#include "client/career/regular.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/services/events/single_player_event.h"
#include "client/story/journal/journal_button.h"
#include "client/support/test_server.h"
#include "client/world/hud/meta_hud.h"
#include "core/board/config/consumable_type.h"
#include "core/meta/operations/bundle_operations.h"
#include "core/wire/billing.h"

#include <cstdlib>
#include <gtest/gtest.h>
#include <map>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

// The seed chooses the save too. CAREER_SEED=5 plays another month.
std::vector<int> allMonths() {
    if (const char* seed = std::getenv("CAREER_SEED")) return {std::atoi(seed)};
    if (playsLong()) return {0, 1, 2, 3, 4, 5, 6};
    return {2};
}

class DailyGuest : public Regular {
public:
    DailyGuest(GameOptions options, unsigned seed) : Regular(std::move(options), seed) { countPurchases(); }

    void restart(Ending ending, double secondsLater) override {
        Regular::restart(ending, secondsLater);
        countPurchases();
    }

    // A turn or a story action that counts already, though it is still shown: who closes the game has both.
    bool isSettling() {
        if (GameScene::Instance()) return PopupHost::Empty() && !isAtBoard();
        const auto hud = app().find<Highfold::MetaHUD>();
        return hud && !hud->JournalButton()->Button()->isInteractable();
    }
    bool hasBegunLevel() { return isAtBoard() && app().engine().MovesMade() > 3; }

    int purchasesReceived = 0;

private:
    void countPurchases() {
        Signals::Register<GameEvents::MetaGameOperationApplied>([this](const auto& operation, bool isReapplied) {
            const auto* claim = dynamic_cast<const Core::GameShared::ClaimItemBundleOperation*>(&operation);
            if (claim && claim->bundleId == "Bundle1" && !isReapplied) ++purchasesReceived;
        });
    }
};

class Month : public testing::TestWithParam<int> {
protected:
    static const OfflineMetaGameState& state() { return Player::Instance()->State(); }

    // Without energy, which comes back over night.
    static std::string achievements(const Player::SyncedSaveData& state) {
        std::map<std::string, std::int64_t> counts = {{"levels", state.SagaProgress},
                                                      {"levels after the end", state.SeamProgress},
                                                      {"story actions", state.WatchedCutscenes.Count()}};
        for (const auto& held : *state.Consumables) counts[held->type] = held->Amount();
        counts.erase(ConsumableType::Energy);
        std::string text;
        for (const auto& [what, count] : counts) text += std::to_string(count) + " " + what + ", ";
        return text;
    }

    static bool isGiftWaiting() {
        const auto source = Core::GameShared::ItemBundle::SourceType::DailyLoginWeekly;
        return Player::Instance()->GetMetaGame()->GetBundle(source) != nullptr;
    }

    // Until he has had enough. Gives what he has done last.
    std::string play() {
        int& wins = player.met["LevelCompletedPopup"];
        const int winsBefore = wins;
        player.playUntil([this] { return player.purchasesReceived == purchases; });
        EXPECT_EQ(wins, winsBefore) << "What he has bought comes only after a level";
        switch (player.below(6)) {
        case 0:
            player.playUntil([] { return !isGiftWaiting(); });
            return "claimed the gift";
        case 1:
            player.playUntil([this] { return player.hasBegunLevel(); });
            return "begun a level";
        case 2:
            buy(player.below(2) == 0 ? "operation/wallet" : Core::Wire::Purchase::Path);
            return "bought something";
        case 3: {
            int looks = player.below(400);
            player.playUntil([&] { return --looks < 0 && !player.isSettling(); });
            return "done anything";
        }
        default:
            const int goal = wins + 1 + player.below(3);
            player.playUntil([&] { return wins == goal; });
            return "won a level";
        }
    }

    // The server never answers such a request of the purchase.
    void buy(const std::string& request) {
        server.fail(request, TestServer::silent());
        const int before = server.count(Core::Wire::Purchase::Path);
        player.goesShopping = true;
        player.playUntil([&] { return server.count(Core::Wire::Purchase::Path) > before; });
        player.goesShopping = false;
        server.heal();
        ++purchases;
    }

    void comeTomorrow() {
        player.app().step(); // which saves what he has just got
        noteEvents();
        const std::string before = achievements(state());
        const Core::GameShared::DailyLoginBonusState gifts = *state().DailyLoginBonusState;
        const bool isNextDue = !isGiftWaiting();

        const Base::Date tomorrow = Base::now().midnight() + Base::Day + (6 + player.below(16)) * Base::Hour;
        const auto ending = player.below(2) == 0 ? Newcomer::Ending::Quit : Newcomer::Ending::Killed;
        player.restart(ending, double((tomorrow - Base::now()).whole(Base::Second)));

        EXPECT_EQ(achievements(state()), before);
        EXPECT_EQ(achievements(*server.responder().StateOf(Player::Instance()->SaveFileUserId())), before);
        noteEvents();
        if (gifts.lastClaimTimestamp == 0) return; // they begin at a later level
        EXPECT_TRUE(isGiftWaiting());
        EXPECT_EQ(state().DailyLoginBonusState->currentCycleStreak, (gifts.currentCycleStreak + isNextDue) % 7);
    }

    // The records themselves, which learn of each claim.
    void noteEvents() {
        for (const auto& event : Player::Instance()->Data().singlePlayerEvents) events[event->eventId] = event;
    }

    const TestFolder folder;
    TestServer server{true};
    DailyGuest player{
        {.data = CareerSave::of(GetParam()).writeTo(folder.path(), server), .server = &server, .getsMail = true},
        unsigned(GetParam())};
    int purchases = 0;
    std::map<std::string, std::shared_ptr<Highfold::Events::SinglePlayerEvent>> events;
};

} // namespace

INSTANTIATE_TEST_SUITE_P(Seed, Month, testing::ValuesIn(allMonths()));

TEST_P(Month, EachDayHasWhatTheLastHasBrought) {
    for (int day = 0; day < (playsLong() ? 30 : 10) && !HasFailure(); ++day) {
        const std::string done = play();
        SCOPED_TRACE("Closed on day " + std::to_string(day) + ", having " + done);
        comeTomorrow();
    }
    EXPECT_LE(state().GameEventStates->Count(), 3); // the present event, and what has not been paid or ended yet
    for (const auto& event : Player::Instance()->Data().singlePlayerEvents) events.erase(event->eventId);
    for (const auto& [id, event] : events) EXPECT_FALSE(event->HasReward()) << id << " has gone and owes a tier";
}
