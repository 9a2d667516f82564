/*
 * Keeps the tables that find consumables, locations and characters by their ids. They are filled
 * from the game data when the instance awakes and can be extended afterwards; both ways use the
 * same insertion, which refuses a second record with a known id. The static methods reach the
 * tables through the instance: without one, adding does nothing and finding gives null.
 */
#include "client/data/content_database.h"

#include "client/data/configuration/game_data.h"
#include "client/data/configuration/story_assets.h"

#include <stdexcept>

namespace Dunmere {

template<class T> static void AddById(std::map<std::string, Ref<T>>& table, const std::vector<Ref<T>>& records) {
    for (const Ref<T>& record : records) {
        if (!record) continue; // its file is missing, and the log has said so
        // The record that came first keeps its place when an id is taken. The throw ends the loop,
        // so records before the clash stay in the table and those after it are not added.
        if (!table.emplace(record->Id(), record).second) {
            throw std::invalid_argument("The content has two records with the id " + record->Id());
        }
    }
}

template<class T> static Ref<T> FindById(const std::map<std::string, Ref<T>>& table, const std::string& id) {
    // Indexing the map would insert an empty entry for an unknown id, so it is searched instead.
    const auto found = table.find(id);
    return found != table.end() ? found->second : nullptr;
}

void ContentDatabase::OnAwake() {
    const auto gameData = Data::GameData::Get();
    AddById(m_consumables, gameData->economyConfig.consumables);
    AddById(m_locations, gameData->locations);
    AddById(m_characters, gameData->characters);
}

// While the app quits there is no instance.

void ContentDatabase::AddConsumables(const std::vector<Ref<ConsumableData>>& consumables) {
    if (const auto self = Instance()) AddById(self->m_consumables, consumables);
}
void ContentDatabase::AddCharacters(const std::vector<Ref<Data::CharacterData>>& characters) {
    if (const auto self = Instance()) AddById(self->m_characters, characters);
}
void ContentDatabase::AddLocations(const std::vector<Ref<Data::LocationData>>& locations) {
    if (const auto self = Instance()) AddById(self->m_locations, locations);
}

Ref<ConsumableData> ContentDatabase::FindConsumable(const std::string& type) {
    const auto self = Instance();
    return self ? FindById(self->m_consumables, type) : nullptr;
}
Ref<Data::CharacterData> ContentDatabase::FindCharacter(const std::string& id) {
    const auto self = Instance();
    return self ? FindById(self->m_characters, id) : nullptr;
}
Ref<Data::LocationData> ContentDatabase::FindLocation(const std::string& id) {
    const auto self = Instance();
    return self ? FindById(self->m_locations, id) : nullptr;
}

} // namespace Dunmere
