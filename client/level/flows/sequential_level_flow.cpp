/*
 * Decides which level is next, offers it and records that it was won. The handler answers for the
 * level id, the fee and the completion, and it switches between saga and endless levels by the
 * game state at the time of the call. SequentialLevelFlow puts a flow around it, fixes the level
 * number and uses that number to tell flows apart.
 */
#include "client/level/flows/sequential_level_flow.h"

#include "client/data/cache/file_cache.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/end_of_content_level_handler.h"
#include "client/level/flows/game_flow.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "core/meta/config/level_packs.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/operations/level_complete_operations.h"
#include "core/rules/gamelogic.h"

namespace Highfold {

using namespace Core::GameShared;
using Dunmere::Player;

// Level 12 is stored as the id for index 11. LevelId is also a method of this class, but before
// `::` C++ looks only for types and namespaces, so Make is still found.
RadadedorMetaGameLevelFlowHandler::RadadedorMetaGameLevelFlowHandler()
    : m_levelId(LevelId::Make(LevelPackOrderId::Saga, Player::Instance()->CurrentLevelNumber() - 1)) {}

std::int32_t RadadedorMetaGameLevelFlowHandler::LevelId() const {
    if (Player::Instance()->GetMetaGame()->GameState() != GameState::EndGame) return m_levelId;
    EndOfContentLevelHandler& levels = Player::Instance()->EndOfContentLevelHandler();
    // The pool must exist before the next level is picked from it.
    levels.EnsureLevelPoolExists();
    return levels.GetNextLevelId(Dunmere::FileCache::GetSecretsLevelPool());
}

GenericList<ConsumableBalance> RadadedorMetaGameLevelFlowHandler::EntryFee() const {
    return Player::Instance()->MasterConfig()->economyConfig.levelEntryFee;
}

// Works without a Gamelogic too: the label is then None and the stats are null.
void RadadedorMetaGameLevelFlowHandler::OnLevelCompleted(const Gamelogic* gamelogic) {
    const auto label =
        gamelogic ? LevelDifficultyLabel(gamelogic->LevelConfiguration().difficultyLabel) : LevelDifficultyLabel::None;
    const GameStats* stats = gamelogic ? &gamelogic->GameStats() : nullptr;
    const auto metaGame = Player::Instance()->GetMetaGame(); // a login may have replaced it during the level
    if (metaGame->GameState() == GameState::EndGame) {
        ++Player::Instance()->LocalData().endOfLevelContentProgress;
        // Passes the progress to be reached, not the present one: at 41 the operation gets 42. The
        // saga branch counts in the same way with its own progress.
        metaGame->OperationManager().Apply<SeamLevelCompleteOperation>(metaGame->State().SeamProgress + 1, label,
                                                                       stats);
    } else {
        metaGame->OperationManager().Apply<EmberwickLevelCompleteOperation>(metaGame->State().SagaProgress + 1, label,
                                                                            stats);
    }
}

// The number is read once, when the base already has its handler, and does not follow later
// progress. FollowServer needs this to see that an older flow is out of date.
SequentialLevelFlow::SequentialLevelFlow(Ref<Player> player)
    : BaseLevelFlow(player, std::make_shared<RadadedorMetaGameLevelFlowHandler>(), nullptr),
      m_levelNumber(LevelId::GetLevelNumber(LevelId())) {}

// Only the number counts, so a RadadedorLevelFlow equals a plain SequentialLevelFlow for the same
// level. A flow of another kind is never equal.
bool SequentialLevelFlow::Equals(const ILevelFlow& other) const {
    const auto* sequential = dynamic_cast<const SequentialLevelFlow*>(&other);
    return sequential && sequential->m_levelNumber == m_levelNumber;
}

Ref<Kesmar::UI::Popup> SequentialLevelFlow::EntryPointClicked(Dunmere::IGameFlow& gameFlow) {
    if (!Dunmere::InventorySystem::Instance()->HasEnergy()) return Kesmar::UI::PopupHost::Show<OutOfEnergyPopup>();
    // shared_from_this needs a flow that a shared_ptr owns, as GetFlows makes it. The popup gets a
    // share, so the flow can outlast its place in the list.
    return gameFlow.ShowLevelStartPopup(shared_from_this(), Dunmere::LevelEndReason::None, false, true);
}

void RadadedorLevelFlow::GetFlows(std::vector<std::shared_ptr<ILevelFlow>>& list) {
    list.push_back(std::make_shared<RadadedorLevelFlow>(Player::Instance()));
}

} // namespace Highfold
