/*
 * Turns what the client tells the game server into JSON and checks what comes back. The synced
 * state goes through a custom field that borrows the description of IMetaGameSyncedSaveData in its
 * second spelling, for reading and writing alike. Requests are written by hand, key by key, while
 * the records of ClientGame and LoginResponse get a range check attached.
 */
#include "core/wire/game_server.h"

#include "base/fields.h"
#include "core/meta/operations/operation_json.h"

using Core::GameShared::IMetaGameSyncedSaveData;

// A list that is not there passes. The failure is raised at the null entry itself, not at the
// list.
static void RefuseNullEntries(Base::JsonView list) {
    if (!list) return;
    for (const Base::JsonView entry : list) {
        if (entry.isNull()) entry.fail("An entry is null");
    }
}

void Base::CustomField<Core::Wire::ServerState>::read(State& state, JsonView json) {
    Base::read<IMetaGameSyncedSaveData>(state, json, Spelling::Second);
    // By now the members have been read into the state, so a caller must not go on with it after a
    // failure.
    if (state.Version <= 0 || !state.Consumables) json.fail("The state is of no initialised player");
    for (const char* name : {"activeQuests", "consumables", "bundles", "gameEventStates"})
        RefuseNullEntries(json[name]);
    if (const JsonView secrets = json["secrets"]; secrets && secrets.isObject()) {
        RefuseNullEntries(secrets["activeQuests"]);
    }
}

void Base::CustomField<Core::Wire::ServerState>::write(const State& state, JsonWriter& json) {
    Base::write(typeOf<IMetaGameSyncedSaveData>, static_cast<const IMetaGameSyncedSaveData*>(&state), json,
                Spelling::Second);
}

bool Base::CustomField<Core::Wire::ServerState>::equal(const State& one, const State& other) {
    return !difference<IMetaGameSyncedSaveData>(one, other);
}

namespace Dunmere::Network::Data {

std::string ClientOperationRequest::ToJson() const {
    std::string text;
    Base::JsonWriter json(text);
    json.beginObject();
    json.key("configSignature");
    json.text(configSignature);
    json.key("nick");
    json.null();
    json.key("operations");
    json.beginList();
    for (const auto& operation : operations) Core::GameShared::WriteOperation(*operation, json);
    json.endList();
    // Without a game the object ends after three keys, with one it has six, all on the same level.
    if (game) {
        json.key("lastOperationId");
        json.integer(game->lastOperationId);
        json.key("state");
        Base::CustomField<Core::Wire::ServerState>::write(game->state, json);
        json.key("singlePlayerEvents");
        Base::write(Base::typeOf<decltype(game->singlePlayerEvents)>, &game->singlePlayerEvents, json);
    }
    json.endObject();
    return text;
}

// A number that is absent or null passes, so one check serves both records, though ClientGame has
// no serverTime.
static void CheckRanges(Base::JsonView json) {
    const auto check = [](Base::JsonView number, std::int64_t least, std::int64_t most) {
        if (number && !number.isNull() && (number.integer() < least || number.integer() > most)) {
            number.fail("Out of range");
        }
    };
    check(json["serverTime"], 0, (Base::Date::of(9999, 1, 1) - Base::Epoch).whole(Base::Millisecond));
    // Both ends count as in range: -1 and 1073741824 pass, 1073741825 fails. Above the highest id
    // an int32 still has room for 1073741823 more.
    check(json["lastOperationId"], -1, LoginResponse::HighestId);
}

void ClientGame::describe(Base::Record& record) { record.checkedBy(CheckRanges); }
void LoginResponse::describe(Base::Record& record) { record.checkedBy(CheckRanges); }

} // namespace Dunmere::Network::Data

// The header declares these two extern, so other files that use them link to the instances made
// here.
template const Base::Record& Base::recordOf<Dunmere::Network::Data::ClientGame>();
template const Base::Record& Base::recordOf<Dunmere::Network::Data::LoginResponse>();
