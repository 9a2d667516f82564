/*
 * Sets up two flows on the same kind of cheat handler, both without an event flow, so no event
 * adds boosters or steps in.
 */
#include "client/level/flows/developer_level_flows.h"

#include "client/level_ui/hud/level_number_badge.h"
#include "client/scenes/scene_manager.h"
#include "core/meta/flows/level_flow_handlers.h"

namespace Dunmere {

using Core::GameShared::CheatMetaGameLevelFlowHandler;

CheatLevelFlow::CheatLevelFlow(int levelId, std::optional<::Location> location)
    : BaseLevelFlow(Player::Instance(), std::make_shared<CheatMetaGameLevelFlowHandler>(levelId, std::move(location)),
                    nullptr) {}

void CheatLevelFlow::StartNextLevel(Boosters, Analytics::LevelEntryScreen, Ref<Engine::Texture>, Ref<Engine::Texture>,
                                    Ref<Engine::Material>, bool) {
    // Asks the meta game directly instead of going through the flow's own EnterLevel, so neither
    // the last visited location nor the kept booster list is touched, and PayPreGameBoosters has
    // nothing to charge.
    SceneManager::LoadScene<GameScene>(MakeSceneData(m_player->GetMetaGame()->EnterLevel(*this, {}), Location()));
}

void CheatLevelFlow::InitIngameLevelNumberBadge(Ref<LevelNumberBadge> badge) { badge->SetText(IngameUILevelNumber()); }

LevelEditorLevelFlow::LevelEditorLevelFlow()
    : BaseLevelFlow(Player::Instance(), std::make_shared<CheatMetaGameLevelFlowHandler>(0, std::nullopt), nullptr) {}

void LevelEditorLevelFlow::InitIngameLevelNumberBadge(Ref<LevelNumberBadge> badge) {
    badge->SetText(IngameUILevelNumber());
}

} // namespace Dunmere
