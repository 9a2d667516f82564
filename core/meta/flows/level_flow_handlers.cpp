/*
 * Ties a level flow to the player's place in the saga: the level id is fixed on construction, and
 * a win is applied as an operation that carries the next progress value.
 */
#include "core/meta/flows/level_flow_handlers.h"

#include "core/board/config/level_configuration.h"
#include "core/board/runtime/bounded_math.h"
#include "core/meta/config/story_content.h"
#include "core/meta/meta_game.h"
#include "core/meta/operations/level_complete_operations.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

SagaMetaGameLevelFlowHandler::SagaMetaGameLevelFlowHandler(std::shared_ptr<MetaGame> metaGame, const Quest* quest)
    : QuestMetaGameLevelFlowHandler(std::move(metaGame), quest) {
    // Level numbers count from 1 and ids from 0, so current level 1 becomes index 0.
    m_levelId = GameShared::LevelId::Make(LevelPackOrderId::Saga, m_metaGame->CurrentLevelNumber() - 1);
}

void SagaMetaGameLevelFlowHandler::OnLevelCompleted(const Gamelogic* gamelogic) {
    // A win without an engine has no configuration to read, so the label falls back to None.
    const auto label =
        gamelogic ? LevelDifficultyLabel(gamelogic->LevelConfiguration().difficultyLabel) : LevelDifficultyLabel::None;
    m_metaGame->OperationManager().Apply<SagaLevelCompleteOperation>(BoundedSum(m_metaGame->SagaProgress(), 1),
                                                                     m_quest ? m_quest->id : 0, label,
                                                                     gamelogic ? &gamelogic->GameStats() : nullptr);
}

} // namespace Core::GameShared
