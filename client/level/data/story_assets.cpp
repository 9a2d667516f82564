/*
 * Builds the configuration of story assets from their text fields, and answers questions about
 * characters, with a field of mere white space counting as unfilled.
 */
#include "client/level/data/story_assets.h"

#include "client/data/content_database.h"

namespace Dunmere::Data {

static bool isBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n") == text.npos; }

Core::GameShared::Location LocationData::BuildConfig() const {
    Core::GameShared::Location location{.id = m_id};
    if (!isBlank(m_parentLocationId)) location.parent = m_parentLocationId;
    if (!isBlank(m_levelStartLocationOverride)) location.levelStartLocationOverride = m_levelStartLocationOverride;
    return location;
}

const std::string& CharacterData::BaseCharacterId() const {
    return isBlank(m_baseCharacterId) ? m_id : m_baseCharacterId;
}

bool CharacterData::IsPlayerCharacter(const std::string& characterId) {
    // An empty id skips the lookup and gives false, as a character that isn't found does.
    const auto character = characterId.empty() ? nullptr : ContentDatabase::FindCharacter(characterId);
    return character && character->IsPlayer();
}

} // namespace Dunmere::Data
