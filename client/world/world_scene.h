#pragma once

#include "client/common.h"
#include "client/framework/tasks/coroutine.h"
#include "client/level/level_end_reason.h"
#include "client/level/scene_view.h"
#include "core/meta/managers/meta_game_level_manager.h"
#include "engine/loop/per_run.h"

#include <memory>
#include <optional>

class PlayButton;

namespace Highfold {
class MainHud;
class RadadedorGameFlow;
} // namespace Highfold
namespace Kesmar::UI {
class Popup;
}

namespace Dunmere {

class IGameFlow;
class ILevelFlow;

// What a level hands back.
struct WorldSceneData {
    Dunmere::LevelType levelType = LevelType::None;
    std::shared_ptr<ILevelFlow> levelFlow;
    Dunmere::LevelEndReason levelEndReason = LevelEndReason::None;
    bool lostLife = false;
    std::optional<MetaGameLevelManager::Results> levelResults;
};

// The world with its places and people.
// TODO(first version): only a desk, the bars and the play button. It lets the flows see what a level has changed.
class WorldScene : public SceneView {
public:
    using Data = WorldSceneData;

    static Ref<WorldScene> Instance() { return *s_instance; }
    static Ref<IGameFlow> GameFlow(); // none without a world

    void OnAwake() override;
    void OnStart() override;
    void OnDestroy() override;
    void SceneStart() override;
    void ShowCoinBar(bool show) override;

    bool IsEntryFlow() const { return m_isEntryFlow; } // the scene is still opening
    bool IsChapterCompleting() const { return false; }
    Ref<Kesmar::UI::Popup> PlayNextLevel(); // none while another popup is open

private:
    void InitBars();
    Task CoInit();
    Task CoEntryFlow();

    Ref<Highfold::RadadedorGameFlow> m_gameFlow;
    Ref<Highfold::MainHud> m_metaHud;
    Ref<PlayButton> m_playButton;
    std::shared_ptr<Data> m_data;
    bool m_isEntryFlow = true;

    static inline Engine::PerRun<Ref<WorldScene>> s_instance;

    BOOST_DESCRIBE_CLASS(WorldScene, (SceneView), (), (), (m_gameFlow, m_metaHud, m_playButton))
};

} // namespace Dunmere
