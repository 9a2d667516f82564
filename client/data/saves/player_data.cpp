/*
 * Supplies the parts of saving a PlayerData that its described members do not cover. The pending
 * operations are held by pointer to a common type, so they are read and written one by one through
 * the operation functions, and comparing or copying them goes through that same JSON text.
 */
#include "client/data/saves/player_data.h"

#include "base/fields.h"
#include "client/data/offline_meta_game_state.h"
#include "client/services/events/single_player_event.h"
#include "core/meta/operations/meta_game_operation.h"
#include "core/meta/operations/operation_json.h"
#include "engine/log/log.h"

template<> struct Base::CustomField<Dunmere::Network::ClientOperations::ClientOperationSaveData::Operations> {
    using Operations = Dunmere::Network::ClientOperations::ClientOperationSaveData::Operations;

    static void read(Operations& operations, JsonView json) {
        operations.clear();
        if (json.isNull()) return;
        if (!json.isList()) json.fail("expected a list");
        operations.reserve(json.size());
        int place = 0;
        for (const JsonView entry : json) {
            // The try encloses a single entry, so a bad one does not cost the rest: of entries 0,
            // 1, 2 with 1 unreadable, 0 and 2 are kept in order. The place counts dropped entries
            // too, so the log names the position in the save.
            try {
                operations.push_back(Core::GameShared::ReadOperation(entry));
            } catch (const std::exception&) { // its text would quote the save
                Engine::Log::error("Saved operation " + std::to_string(place) + " cannot be read and is dropped");
            }
            ++place;
        }
    }

    static void write(const Operations& operations, JsonWriter& json) {
        json.beginList();
        for (const auto& operation : operations) Core::GameShared::WriteOperation(*operation, json);
        json.endList();
    }

    // Compares what would be saved, not the pointers, so separate objects with the same text are
    // equal.
    static bool equal(const Operations& one, const Operations& other) { return text(one) == text(other); }
    // Copying the vector itself would share the operations between two records. The text is
    // finished before read clears the target.
    static void copy(Operations& to, const Operations& from) { read(to, JsonDocument(text(from)).root()); }

    static std::string text(const Operations& operations) {
        std::string text;
        JsonWriter json(text);
        write(operations, json);
        return text;
    }
};

void Dunmere::Network::Data::SaveData::describe(Base::Record& record) {
    record.leftOutAtDefault({"config", "configHash", "sessionToken"});
}

// The header declares this instantiation extern, so the other sources that use the record link to
// this one.
template const Base::Record& Base::recordOf<Dunmere::PlayerData>();
