/*
 * Joins a career game to a test server and lets tests push the client's queued operations there
 * and compare both sides. Tests change the player's state, call flush to send the queue, and then
 * expectInSyncWith.
 */
#include "client/support/synced_app.h"

#include "client/data/player.h"
#include "client/data/saves/meta_game_synced_save_data.h"
#include "client/online/sync/game_server.h"
#include "core/meta/flows/level_flow_handlers.h"

#include <gtest/gtest.h>

namespace Dunmere {

// The base class is constructed first and needs the server by then, so it is put into the options
// on their way there.
static GameOptions withServer(GameOptions options, TestServer& server) {
    options.server = &server;
    return options;
}

SyncedApp::SyncedApp(TestServer& server, GameOptions options)
    : CareerApp(withServer(std::move(options), server)), m_server(server) {
    if (GameServer::IsLoggedIn()) flush();
}

// A task that does not finish in time is recorded as a test failure, but the test goes on.
void SyncedApp::until(const Running& task) {
    EXPECT_TRUE(runUntil(*this, [&] { return task->IsFinished(); }));
}

std::optional<ServerRequestStatus> SyncedApp::flush(RequestType type) {
    // Shared with the callback, so that a report arriving after this function has returned still
    // has a place to go. The result is empty if nothing was reported.
    const auto reported = std::make_shared<std::optional<ServerRequestStatus>>();
    const auto report = [reported](ServerRequestStatus status) {
        EXPECT_FALSE(reported->has_value()) << "A flush has reported twice";
        *reported = status;
    };
    until(ClientOperationManager::Instance()->Flush(report, type));
    return *reported;
}

void SyncedApp::winAtOnce() {
    Core::GameShared::SagaMetaGameLevelFlowHandler(Player::Instance()->GetMetaGame(), nullptr)
        .OnLevelCompleted(nullptr);
}

void SyncedApp::expectInSyncWith(TestServer& server) {
    EXPECT_EQ(ClientOperationManager::Instance()->QueueSize(), 0);
    EXPECT_EQ(server.log(), std::vector<std::string>());
    const auto state = server.responder().StateOf(Player::Instance()->SaveFileUserId());
    // Ends the check here when there is no state, since the next line reads it.
    ASSERT_TRUE(state) << "The server does not know the player";
    EXPECT_NO_THROW(MetaGameSyncedSaveData(*state).Validate());
}

} // namespace Dunmere
