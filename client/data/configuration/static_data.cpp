/*
 * Joins the rule records of a configuration with the assets that hold their looks, and can put the
 * rules together again. Load comes first: it finds the asset for each tile, layer, booster and
 * power-up, hands it the record, and keeps the remaining rules in m_rules. The lookups search
 * those assets, and GetConfiguration collects their records back into one configuration. Validate
 * walks the lists and reports tiles, layers and boosters whose asset was not found.
 */
#include "client/data/configuration/static_data.h"

#include "base/fields.h"
#include "base/text.h"
#include "client/data/configuration/game_data.h"
#include "client/data/configuration/validation_report.h"
#include "client/framework/localization/localization.h"
#include "core/board/config/level_configuration.h"
#include "engine/content/assets.h"
#include "engine/log/log.h"

#include <algorithm>
#include <stdexcept>

namespace Dunmere {

using namespace Core::GameShared;

Ref<Engine::Sprite> FixerData::GetIcon(const std::string& id) {
    for (const auto& fixer : Data::GameData::Get()->staticConfig->fixerData) {
        if (fixer->m_id == id) return fixer->m_icon;
    }
    return nullptr;
}

// The configuration knows an icon only by its name, which is empty when there is no icon.
FixerConfig FixerData::GetConfig() const { return {m_id, m_icon ? m_icon->name() : ""}; }

namespace Data {

// Logs a missing asset and still returns null, so that the caller can keep the empty slot.
template<class T> static Ref<T> Find(const char* folder, std::string_view name) {
    const Ref<T> asset = Engine::Assets::get<T>(folder + std::string(name));
    if (!asset) Engine::Log::error("No data for " + std::string(name));
    return asset;
}

// Appends to the piece lists without emptying them, so it is to be called once for each object.
void StaticData::Load(StaticConfiguration rules) {
    for (TileObjectConfig& tile : rules.tiles) {
        // A null stays in the list, which lets Validate report it later. The record itself is then
        // dropped from the rules.
        const auto& asset = tileData.emplace_back(Find<TileData>("/pieces/tiles/", Base::enumName(tile.type)));
        if (asset) asset->data = std::move(tile);
    }
    for (LayerObjectConfig& layer : rules.layers) {
        const auto& asset = layerData.emplace_back(Find<LayerData>("/pieces/layers/", Base::enumName(layer.type)));
        if (asset) asset->data = std::move(layer);
    }
    for (const PreGameBoosterConfig& booster : rules.preGameBoosters) {
        const auto& asset = preGameBoosterData.emplace_back(Find<PreGameBoosterData>("/pieces/boosters/", booster.id));
        if (asset) asset->SetConfig(booster);
    }
    for (const PowerUpConfig& powerUp : rules.powerUps) {
        const auto& asset =
            powerUpData.emplace_back(Find<PowerUpData>("/pieces/powerups/", Base::enumName(powerUp.type)));
        if (asset) asset->SetConfig(powerUp);
    }
    m_rules = std::move(rules);
    // These records now live in the assets. If they stayed here too, GetConfiguration would add
    // each of them a second time.
    m_rules.tiles.Clear();
    m_rules.layers.Clear();
    m_rules.preGameBoosters.Clear();
    m_rules.powerUps.Clear();

    // Designed configurations are added last, so on a shared id the one from the configuration
    // wins: A and B, then designed B and C, end as A, B, C with the first B.
    for (const auto& designed : luckConfigs) m_rules.luckConfigs.Add(designed->CreateConfiguration());
    GenericList<LuckConfiguration> luck;
    for (LuckConfiguration& config : m_rules.luckConfigs) {
        if (std::any_of(luck.begin(), luck.end(), [&](const auto& other) { return other.id == config.id; })) {
            Engine::Log::error("Duplicate luck id: " + config.id);
        } else {
            luck.Add(std::move(config));
        }
    }
    m_rules.luckConfigs = std::move(luck);
}

// Fills a copy, so m_rules stays without the piece records and repeated calls do not pile up
// duplicates. Records whose asset was missing do not come back.
StaticConfiguration StaticData::GetConfiguration() const {
    StaticConfiguration rules = m_rules;
    for (const auto& tile : tileData) {
        if (tile) rules.tiles.Add(tile->data);
    }
    for (const auto& layer : layerData) {
        if (layer) rules.layers.Add(layer->data);
    }
    for (const auto& booster : preGameBoosterData) {
        if (booster) rules.preGameBoosters.Add(booster->GetConfig());
    }
    for (const auto& powerUp : powerUpData) {
        if (powerUp) rules.powerUps.Add(powerUp->GetConfig());
    }
    for (const auto& fixer : fixerData) rules.fixers.Add(fixer->GetConfig());
    return rules;
}

template<class T, class Type> static Ref<T> FindType(const std::vector<Ref<T>>& all, Type type) {
    const auto found =
        std::find_if(all.begin(), all.end(), [type](const auto& one) { return one && one->data.type == type; });
    return found != all.end() ? *found : nullptr;
}

Ref<TileData> StaticData::GetTileData(TileType type) const { return FindType(tileData, type); }
Ref<LayerData> StaticData::GetLayerData(LayerType type) const { return FindType(layerData, type); }

// The pointers lead into the tile assets, so the map must not outlive them. If two tiles share a
// type, the first is kept.
std::map<TileType, const TileObjectConfig*> StaticData::GetTileConfigs() const {
    std::map<TileType, const TileObjectConfig*> configs;
    for (const auto& tile : tileData) {
        if (tile) configs.emplace(tile->data.type, &tile->data);
    }
    return configs;
}

// Starts at 0.13.0 and lets each tile raise it: tiles marked 0.12.0 and 0.15.0 give 0.15.0, and a
// tile with a blank version changes nothing.
GameVersion StaticData::GetRequiredVersionForLevel(const LevelConfiguration& level) const {
    GameVersion required(0, 13, 0);
    for (const auto& composite : level.tileTypes) {
        for (const auto& tile : composite.tiles) {
            if (tile.type == TileType::None) continue;
            const Ref<TileData> data = GetTileData(tile.type);
            // An unknown tile has no version to compare, so leaving it out could make the answer
            // too low.
            if (!data) throw std::runtime_error("Tile type does not exist: " + std::string(Base::enumName(tile.type)));
            if (!Kesmar::UI::IsBlank(data->Version())) required = std::max(required, GameVersion(data->Version()));
        }
    }
    return required;
}

// The result points into m_rules, so it does not survive another Load or the end of this object.
const LuckConfiguration* StaticData::GetLuckConfiguration(std::string_view id) const {
    const auto found = std::find_if(m_rules.luckConfigs.begin(), m_rules.luckConfigs.end(),
                                    [id](const auto& luck) { return Base::equalIgnoringCase(luck.id, id); });
    return found != m_rules.luckConfigs.end() ? &*found : nullptr;
}

// Has to equal the number of steps that Validate takes: 3 tiles, 2 layers, 1 booster and 1 fixer
// make 7. Power-ups are in neither.
int StaticData::ValidationStepCount() const {
    return int(tileData.size() + layerData.size() + preGameBoosterData.size() + fixerData.size());
}

template<class T> static void ValidateAll(const std::vector<Ref<T>>& all, const char* whenMissing,
                                          ValidationReport& report, Ref<StaticData> owner) {
    for (const auto& one : all) {
        // The step comes before the null check, so empty slots are counted as well and the total
        // still agrees with ValidationStepCount.
        report.Step(one ? one->name() : "");
        if (one) {
            one->Validate(report);
        } else {
            report.LogError(whenMissing, owner);
        }
    }
}

void StaticData::Validate(ValidationReport& report) {
    ValidateAll(tileData, "Null tile data", report, this);
    ValidateAll(layerData, "Null layer data", report, this);
    ValidateAll(preGameBoosterData, "Null pre-game booster data", report, this);
    // Fixers are not checked; they only take the steps that were counted for them.
    for (const auto& fixer : fixerData) report.Step(fixer->name());
}

} // namespace Data
} // namespace Dunmere
