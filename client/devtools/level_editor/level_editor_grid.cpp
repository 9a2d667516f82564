/*
 * Starts a test play of the edited level and draws the lines between the cells of its board. In
 * play mode, start takes the level that the level data read from its temporary file, or cuts it
 * down to one board, pairs it with a session and hands both to GameScene. The session gets its
 * seed from the level, and its boosters and collectibles from flags in the level data. That data
 * sits on a child object named Grid, which is shared by the test play and the drawing.
 */
#include "client/devtools/level_editor/level_editor_grid.h"

#include "client/board_view/grid_view.h"
#include "client/data/configuration/game_data.h"
#include "client/devtools/level_editor/play_mode.h"
#include "client/framework/platform/build_info.h"
#include "client/level/flows/developer_level_flows.h"
#include "client/level/level_state_manager.h"
#include "client/scenes/scene_manager.h"
#include "core/board/config/session_configuration.h"
#include "engine/math/random.h"

#include <limits>

namespace Dunmere::LevelEditor {

Ref<LevelEditorLevelData> LevelEditorGrid::GetLevelData() const {
    if (const auto child = transform()->child("Grid")) return child->get<LevelEditorLevelData>();
    return Engine::make("Grid", transform())->add<LevelEditorLevelData>();
}

void LevelEditorGrid::start() {
    const PlayMode& mode = PlayMode::Get();
    if (!mode.isOn || !BuildInfo::HasCheats("The level editor")) return;
    const Ref<LevelEditorLevelData> levelData = GetLevelData();
    std::shared_ptr<const LevelConfiguration> level = LevelEditorLevelData::ConfigurationToTest();
    // CreateSpinLevel reads levelConfig and counts boards from 1, so the tested level is copied
    // there first; mode.board 0 is passed as 1 and picks subGrids[0].
    if (mode.playsOnlyBoard) {
        levelData->levelConfig = *level;
        level = std::make_shared<const LevelConfiguration>(levelData->CreateSpinLevel(mode.board + 1));
    }

    const auto data = std::make_shared<GameScene::Data>();
    data->levelType = LevelType::Normal;
    data->levelData = std::make_shared<LevelEntryData>();
    data->levelData->levelFlow = std::make_shared<LevelEditorLevelFlow>();
    data->levelData->entryResponse = {level, CreateSession(*level)};
    SceneManager::LoadScene<GameScene>(data);
}

SessionConfiguration LevelEditorGrid::CreateSession(const LevelConfiguration& level) const {
    // A list of flags may be shorter than the configuration it belongs to; a position past its end
    // counts as not set.
    const auto isSet = [](const GenericList<bool>& flags, int index) { return index < flags.Count() && flags[index]; };
    const Ref<LevelEditorLevelData> levelData = GetLevelData();

    SessionConfiguration session;
    session.randomSeed = level.HasFixedSeed() ? level.fixedSeeds[Engine::Random::range(0, level.fixedSeeds.Count())]
                                              : Engine::Random::range(1, std::numeric_limits<int>::max());
    const auto rules = Data::GameData::Get()->GetStaticConfiguration();
    for (int i = 0; i < rules->preGameBoosters.Count(); ++i) {
        if (isSet(levelData->preGameBoosters, i)) session.preGameBoosters.Add({rules->preGameBoosters[i].id});
    }
    const auto economy = Data::GameData::Get()->GetEconomyConfiguration();
    for (int i = 0; i < economy->metaCollectibleSpawnConfigs.Count(); ++i) {
        if (!isSet(levelData->metaCollectibles, i)) continue;
        session.validMetaCollectibles.Add(economy->metaCollectibleSpawnConfigs[i].type);
    }
    return session;
}

void LevelEditorGrid::drawGuides(std::vector<Engine::GuideLine>& lines) const {
    const float cell = editorData.gridView->CellSize();
    // Corners are moved back by half a cell, so that cell 0 spans -0.5 to 0.5. With 5 columns x
    // runs from 0 to 5, which gives six lines at -0.5 to 4.5 cells.
    const auto corner = [&](int x, int y) {
        return transform()->toWorld().point({(float(x) - 0.5f) * cell, (float(y) - 0.5f) * cell, 0});
    };
    const Engine::Colour colour{1, 1, 1, 0.5f};
    const LevelEditorLevelData::Grid& grid = GetGrid();
    for (int x = 0; x <= grid.width; ++x) lines.push_back({corner(x, 0), corner(x, grid.height), colour});
    for (int y = 0; y <= grid.height; ++y) lines.push_back({corner(0, y), corner(grid.width, y), colour});
}

} // namespace Dunmere::LevelEditor
