#include "server/games.h"

#include "base/fields.h"
#include "core/board/config/consumable_type.h"
#include "core/meta/game_server_logic.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/inventory_operations.h"
#include "core/meta/operations/operation_json.h"
#include "core/meta/operations/session_operations.h"
#include "core/meta/operations/single_player_operations.h"
#include "core/meta/operations/story_operations.h"
#include "server/accounts.h"
#include "server/delivery.h"
#include "server/live_events.h"
#include "server/shop.h"

#include <algorithm>

namespace Server {

using namespace Core::GameShared;

static void CompleteState(IMetaGameSyncedSaveData& state) {
    IMetaGameSaveData onTheDevice;
    InitSaveData(state, onTheDevice);
}

// Applies the operations of one request to the state of its player, and hears what they report.
class Games::Applier : private IMetaGameOperationCallbacks, private MetaGameLogger {
public:
    Applier(const Games& games, const std::string& player, IMetaGameSyncedSaveData& state)
        : m_games(games), m_events(games.m_parts.events),
          m_player(player), m_context{games.m_parts.delivery.Configuration(), state, this, *this} {}

    void InitPlayer() {
        CompleteState(m_context.saveData);
        GameInitOperation("").Apply(m_context);
    }

    void BeforeOperations() {
        GameServerLogic::OnBeforeOperationsApplied(m_context.masterConfig, m_context.saveData, *this,
                                                   m_context.saveData.ClientVersion, NowInMilliseconds());
    }

    // A state that the client has brought holds what its operations have done. They only must not count later.
    // `next` is the operation behind this one, or empty.
    void Apply(std::int32_t id, Base::JsonView json, Base::JsonView next, bool isInState) {
        const auto leaveOut = [&](const std::string& why) { LogError("Operation " + std::to_string(id) + " " + why); };
        try {
            const auto operation = ReadOperation(json);
            if (!IsNew(*operation) || isInState || IsPaidAlready(*operation, next)) return;
            if (operation->type.starts_with("Cheat") && !m_games.m_allowsCheats) return leaveOut("is a cheat");
            if (IsRepeatedClaim(*operation)) return leaveOut("claims a tier again");
            JoinAgainFor(*operation);
            if (operation->Apply(m_context) != OperationResult::Success) leaveOut("has failed: " + operation->type);
            KeepScore(*operation);
            JoinAgainIfDue(*operation);
        } catch (const DatabaseError&) {
            throw; // no fault of the operation, which must come again
        } catch (const std::exception& error) {
            leaveOut(std::string("has failed: ") + error.what());
        }
    }

    // The schedule may have changed since the player joined, and a claim needs the tiers that the client is told.
    void RenewTiers() {
        for (const auto& joined : *m_context.saveData.GameEventStates) {
            if (const auto event = m_events.FindJoined(m_player, joined->id)) joined->rewards = TiersOf(*event);
        }
    }

private:
    // The id alone does not tell: a new save counts from 0 again.
    bool IsNew(const MetaGameOperation& operation) {
        return m_games.m_parts.database.Run(
                   "INSERT OR IGNORE INTO operations VALUES (?, ?, ?, ?)",
                   {m_player, std::int64_t(operation.id), operation.timestamp, operation.type}) > 0;
    }

    // An action of the story is paid for by the operation before it. Who has watched it on another device has paid
    // there, with the star of a level that is won only once.
    bool IsPaidAlready(const MetaGameOperation& operation, Base::JsonView next) const {
        const auto* payment = dynamic_cast<const InventoryWithdrawOperation*>(&operation);
        if (!payment || payment->consumable != ConsumableType::Stars || !next) return false;
        const auto action = std::dynamic_pointer_cast<const CutsceneWatchedOperation>(ReadOperation(next));
        return action && m_context.saveData.WatchedCutscenes.Contains(action->actionId);
    }

    bool IsRepeatedClaim(const MetaGameOperation& operation) {
        const auto* claim = dynamic_cast<const SinglePlayerClaimOperation*>(&operation);
        return claim && m_events.ClaimTime(m_player, claim->eventId, claim->index) != 0;
    }

    // Another device may have found nothing due and ended the event before the last points and claims of this one came.
    // The next landing pays what they bring, and ends it again.
    void JoinAgainFor(const MetaGameOperation& operation) {
        const auto* late = dynamic_cast<const GameEventOperation*>(&operation);
        const bool isEnd = dynamic_cast<const SinglePlayerEndOperation*>(late);
        if (!late || isEnd || late->GetGameEventState(m_context.saveData)) return;
        if (const auto event = m_events.FindJoined(m_player, late->eventId)) JoinAgain(*event);
    }

    // The device that ends an event may know neither all points nor all tiers. The next landing pays what is due.
    void JoinAgainIfDue(const MetaGameOperation& operation) {
        const auto* end = dynamic_cast<const SinglePlayerEndOperation*>(&operation);
        const auto event = end ? m_events.FindJoined(m_player, end->eventId) : std::nullopt;
        const auto isDue = [&](const Wire::LiveEvent::Tier& tier) {
            return tier.price <= event->score && tier.claimTime == 0;
        };
        if (event && std::ranges::any_of(event->rewards, isDue)) JoinAgain(*event);
    }

    static GenericList<GameEventState::EventReward> TiersOf(const Wire::LiveEvent& event) {
        GenericList<GameEventState::EventReward> tiers;
        for (const Wire::LiveEvent::Tier& tier : event.rewards) tiers.Add({.price = tier.price, .items = tier.items});
        return tiers;
    }

    void JoinAgain(const Wire::LiveEvent& event) {
        SinglePlayerJoinEventOperation join(event.eventId, event.type, TiersOf(event), event.lastUpdated);
        join.Apply(m_context);
        KeepScore(join);
    }

    // Who joins an event again goes on with the points from before.
    void KeepScore(const MetaGameOperation& operation) {
        const auto* join = dynamic_cast<const SinglePlayerJoinEventOperation*>(&operation);
        const auto state = join ? GameEventOperation::GetGameEventState(m_context.saveData, join->eventId) : nullptr;
        if (state) state->progress = m_events.Score(m_player, join->eventId);
    }

    void ReportEventProgress(const std::string& event, std::int32_t score, std::int64_t) override {
        m_events.NoteScore(m_player, event, score);
    }
    void ReportEventRewarding(const std::string& event, std::int64_t, std::int32_t tier, std::int64_t time) override {
        m_events.NoteClaim(m_player, event, tier, time);
    }
    void ReportEventEnd(const std::string&, std::int64_t) override {}
    void ReportBundleClaimed(const std::string&, std::int64_t) override {}

    void LogWarning(const std::string& text) override { LogError(text); }
    void LogError(const std::string& text) override { m_games.m_log("Player " + m_player + ": " + text); }

    const Games& m_games;
    LiveEvents& m_events;
    const std::string& m_player;
    const MetaGameOperation::Context m_context;
};

std::optional<Games::Game> Games::Find(const std::string& player) {
    const auto text = m_parts.database.Text("SELECT game FROM games WHERE player = ?", {player});
    if (!text) return std::nullopt;
    try {
        return Base::fromJson<Game>(*text);
    } catch (const Base::JsonError& error) {
        throw DatabaseError("The game of player " + player + " is damaged: " + error.what());
    }
}

void Games::Store(const std::string& player, const Game& game) {
    m_parts.database.Run("INSERT OR REPLACE INTO games VALUES (?, ?)", {player, Base::toJson(game)});
}

static std::int32_t IdOf(Base::JsonView operation) {
    const Base::JsonView member = operation.isObject() ? operation["id"] : Base::JsonView();
    const std::int64_t id = member ? member.integer() : -1;
    if (id < 0 || id > Dunmere::Network::Data::LoginResponse::HighestId) throw Refused(400, "An operation has no id");
    return std::int32_t(id);
}

Dunmere::Network::Data::LoginResponse Games::Synchronize(const std::string& player, Base::JsonView request) {
    const std::optional<Game> known = Find(player);
    Game game = known.value_or(Game());
    const Base::JsonView broughtState = request["state"];
    const bool isBrought = !known && broughtState && !broughtState.isNull();
    if (isBrought) {
        Dunmere::Network::Data::ClientGame brought;
        Base::read(brought, request);
        game.state = brought.state;
        game.lastOperationId = brought.lastOperationId;
        m_parts.events.TakeOver(player, brought.singlePlayerEvents);
    }
    Applier applier(*this, player, game.state);
    if (!known && !isBrought) applier.InitPlayer();
    applier.BeforeOperations();
    const Base::JsonView operations = request["operations"];
    for (auto place = operations.begin(); place != operations.end();) {
        const Base::JsonView operation = *place;
        const Base::JsonView next = ++place != operations.end() ? *place : Base::JsonView();
        game.lastOperationId = IdOf(operation);
        applier.Apply(game.lastOperationId, operation, next, isBrought);
    }
    CompleteState(game.state); // a cheat may have brought nulls
    applier.RenewTiers();
    m_parts.shop.HandOver(player, game.state);
    Store(player, game);
    return {.serverTime = NowInMilliseconds(),
            .lastOperationId = game.lastOperationId,
            .playerProfile = ProfileOf(player, game),
            .state = Wire::ServerState{game.state},
            .singlePlayerEvents = m_parts.events.Of(player, game.state)};
}

// Profiles

Games::Game Games::Existing(const std::string& player) {
    const auto game = Find(player);
    // Not "Player not found", which would make the client doubt its session.
    if (!game) throw Refused(404, "The player has no profile yet");
    return *game;
}

PlayerProfile Games::ProfileOf(const std::string& player, const Game& game) {
    const auto coins = game.state.Consumables->Find([](const auto& one) { return one->type == ConsumableType::Coins; });
    return {.tag = m_parts.accounts.CustomerOf(player),
            .nick = game.nick,
            .avatar = game.avatar,
            .coins = coins ? coins->Amount() : 0,
            .sagaProgress = game.state.SagaProgress};
}

PlayerProfile Games::Profile(const std::string& player) { return ProfileOf(player, Existing(player)); }

PlayerProfile Games::ChangeProfile(const std::string& player, Base::JsonView changes) {
    Game game = Existing(player);
    PlayerProfile wanted = ProfileOf(player, game);
    Base::read(wanted, changes);
    game.nick = wanted.nick;
    game.avatar = wanted.avatar;
    Store(player, game);
    return ProfileOf(player, game);
}

} // namespace Server
