#pragma once

#include "client/level/level_end_reason.h"
#include "client/level/scene_view.h"
#include "core/meta/meta_game_level_manager.h"

#include <memory>
#include <optional>

namespace Dunmere {

class ILevelFlow;

// What a level hands back.
struct WorldSceneData {
    Dunmere::LevelType levelType = LevelType::None;
    std::shared_ptr<ILevelFlow> levelFlow;
    Dunmere::LevelEndReason levelEndReason = LevelEndReason::None;
    int nextLevel = 1; // until the flows of levels decide it
    bool lostLife = false;
    std::optional<Core::GameShared::MetaGameLevelManager::Results> levelResults;
};

// The world with its places and people. It is empty yet and goes straight on to a level.
class WorldScene : public SceneView {
public:
    using Data = WorldSceneData;

    void OnStart() override;
    void SceneStart() override;

private:
    BOOST_DESCRIBE_CLASS(WorldScene, (SceneView), (), (), ())
};

} // namespace Dunmere
