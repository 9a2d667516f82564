#pragma once

#include "client/common.h"
#include "core/meta/config/progression_configuration.h"
#include "engine/content/asset.h"
#include "engine/drawing/assets/material.h"
#include "engine/drawing/assets/sprite.h"
#include "engine/drawing/assets/texture.h"

#include <string>
#include <string_view>

// Where the story takes place and who is in it. Their texts are found by their ids.
namespace Dunmere {

class CharacterVisuals;
class LocationVisuals;

namespace Data {

// A place of the story: its pictures and materials, and the location that it lies in.
class LocationData : public Engine::DataAsset {
public:
    const std::string& Id() const { return m_id; }
    Ref<Engine::Texture> LevelBackground() const { return m_levelBackground; } // behind the board
    Ref<Engine::Material> LevelBackgroundMaterial() const { return m_levelBackgroundMaterial; }
    Ref<Engine::Material> LevelBackgroundFadeMaterial() const { return m_levelBackgroundFadeMaterial; }
    Ref<Engine::Material> LocationMaterial() const { return m_locationMaterial; }
    Ref<Engine::Material> LocationCharacterMaterial() const { return m_locationCharacterMaterial; }
    Ref<LocationVisuals> Visuals() const { return m_visuals; } // a template, or none
    void SetVisuals(Ref<LocationVisuals> visuals) { m_visuals = visuals; }
    const std::string& LevelStartLocationOverride() const { return m_levelStartLocationOverride; }
    float LevelStartLocationOverrideZoomMultiplier() const { return m_levelStartLocationOverrideZoomMultiplier; }

    static const std::string& GetLocalizationId(const LocationData& data) { return data.m_id; }
    static std::string GetLocalizationName(const std::string& id) { return "LOCATIONS/Locations/" + id + "/name"; }
    Location BuildConfig() const;

private:
    std::string m_id, m_name;
    Ref<Engine::Texture> m_levelBackground;
    Ref<Engine::Material> m_levelBackgroundMaterial, m_levelBackgroundFadeMaterial;
    Ref<Engine::Material> m_locationMaterial, m_locationCharacterMaterial;
    Ref<LocationVisuals> m_visuals;
    std::string m_parentLocationId;
    std::string m_levelStartLocationOverride; // shown instead when a level starts here
    float m_levelStartLocationOverrideZoomMultiplier = 1;

    BOOST_DESCRIBE_CLASS(LocationData, (Engine::DataAsset), (), (),
                         (m_id, m_name, m_levelBackground, m_levelBackgroundMaterial, m_levelBackgroundFadeMaterial,
                          m_locationMaterial, m_locationCharacterMaterial, m_visuals, m_parentLocationId,
                          m_levelStartLocationOverride, m_levelStartLocationOverrideZoomMultiplier))
};

// A person of the story: portrait, icon and the keys of the texts.
class CharacterData : public Engine::DataAsset {
public:
    const std::string& Id() const { return m_id; }
    Ref<CharacterVisuals> Visuals() const { return m_visuals; } // a template
    Ref<Engine::Sprite> Sprite() const { return m_sprite; }
    Ref<Engine::Sprite> Icon() const { return m_icon; }
    bool IsPlayer() const { return m_isPlayer; }
    const std::string& BaseCharacterId() const; // the character that this one is a variant of, or itself

    static const std::string& GetLocalizationId(const CharacterData& data) { return data.m_id; }
    static std::string GetLocalizationName(const std::string& id) { return LocalizationKey(id, "name"); }
    static std::string GetLocalizationAge(const std::string& id) { return LocalizationKey(id, "age"); }
    static std::string GetLocalizationWeight(const std::string& id) { return LocalizationKey(id, "weight"); }
    static std::string GetLocalizationEyeColor(const std::string& id) { return LocalizationKey(id, "eyeColor"); }
    static bool IsPlayerCharacter(const std::string& characterId);

private:
    static std::string LocalizationKey(const std::string& id, const char* text) {
        return "CHARACTERS/Characters/" + id + "/" + text;
    }

    std::string m_id, m_name;
    Ref<CharacterVisuals> m_visuals;
    Ref<Engine::Sprite> m_sprite, m_icon;
    bool m_isPlayer = false;
    std::string m_baseCharacterId;

    BOOST_DESCRIBE_CLASS(CharacterData, (Engine::DataAsset), (), (),
                         (m_id, m_name, m_visuals, m_sprite, m_icon, m_isPlayer, m_baseCharacterId))
};

} // namespace Data

// The key of the title of a chapter.
class ChapterData : public Engine::DataAsset {
public:
    static std::string GetLocalizationName(int id) { return "CHAPTERS/Chapters/" + std::to_string(id) + "/name"; }

private:
    BOOST_DESCRIBE_CLASS(ChapterData, (Engine::DataAsset), (), (), ())
};

} // namespace Dunmere
