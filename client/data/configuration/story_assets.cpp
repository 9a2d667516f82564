/*
 * Turns optional story fields that may be blank into plain answers: a blank location id leaves its
 * field of the configuration unset, and a blank base id makes a character its own base.
 */
#include "client/data/configuration/story_assets.h"

#include "client/data/content_database.h"
#include "client/framework/localization/localization.h"

namespace Dunmere::Data {

using Kesmar::UI::IsBlank;

Location LocationData::BuildConfig() const {
    Location location{.id = m_id};
    if (!IsBlank(m_parentLocationId)) location.parent = m_parentLocationId;
    if (!IsBlank(m_levelStartLocationOverride)) location.levelStartLocationOverride = m_levelStartLocationOverride;
    return location;
}

const std::string& CharacterData::BaseCharacterId() const {
    return IsBlank(m_baseCharacterId) ? m_id : m_baseCharacterId;
}

bool CharacterData::IsPlayerCharacter(const std::string& characterId) {
    // An empty id skips the lookup and an unknown one finds no record, so both answer false.
    const auto character = characterId.empty() ? nullptr : ContentDatabase::FindCharacter(characterId);
    return character && character->IsPlayer();
}

} // namespace Dunmere::Data
