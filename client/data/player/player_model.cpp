/*
 * Answers the inbox by passing its requests on to the player, the meta game, the HUD and the
 * popups. Init has to supply the player before a reward icon, a state update or a claim is asked
 * for. Claiming and animating are separate: ClaimReward takes the bundles from the meta game,
 * while AnimateReward hands the HUD whatever list the caller gives it.
 */
#include "client/data/player/player_model.h"

#include "base/fields.h"
#include "client/data/player.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/views/popup_host.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/online/session/session_manager.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/services/helpdesk/kesmar_help_desk.h"
#include "client/story/journal/chapter_completed_popup.h"
#include "client/world/hud/main_hud.h"
#include "client/world/world_scene.h"
#include "core/meta/operations/session_operations.h"

void PlayerModel::Init(Ref<Dunmere::Player> player) { m_player = player; }

void PlayerModel::start() {
    using Kesmar::MVCConcept::ModelCreated;
    Signals::Fire<ModelCreated<INimbusModel>>(Ref<PlayerModel>(this));
    Signals::Fire<ModelCreated<IPlayerCommModel>>(Ref<PlayerModel>(this));
}

std::shared_ptr<Velcor::Session> PlayerModel::Session() const { return Dunmere::SessionManager::Instance()->Session(); }

Ref<Engine::Sprite> PlayerModel::GetRewardIcon(const std::string& type) const { return m_player->GetRewardImage(type); }

void PlayerModel::UpdatePlayerState(std::function<void()> flushComplete) {
    // The request is applied before the flush, because the other order could leave it out of what
    // is flushed. The callback is left to the flush.
    m_player->GetMetaGame()->OperationManager().Apply<Core::GameShared::PlayerStateRequestOperation>();
    Dunmere::ClientOperationManager::Instance()->Flush(std::move(flushComplete));
}

// All of them: one whose refresh failed has arrived later, and nobody else would claim it.
void PlayerModel::ClaimReward() {
    using Dunmere::InventorySystem;
    // This copy of the pointer keeps the meta game alive through the loop, even if the player gets
    // another one meanwhile.
    const auto metaGame = m_player->GetMetaGame();
    for (const auto& bundle : metaGame->GetBundles(ItemBundle::SourceType::Donation)) {
        const auto claimed = metaGame->ClaimBundle(bundle->id);
        // A claim can fail, or yield a bundle without consumables. Neither has a gain to log, and
        // the loop goes on with the next bundle.
        if (!claimed || !claimed->consumables) continue;
        InventorySystem::Instance()->LogGained(*claimed->consumables, InventorySystem::GainType::Paid,
                                               InventorySystem::GainAction::IAP,
                                               InventorySystem::GainSource::PlayerCommReward, "");
    }
}

Ref<Puzzle::PlayerCommunication::IPlayerCommRewardPopup> PlayerModel::CreateRewardPopup() {
    return Kesmar::UI::PopupHost::Show<Highfold::ChapterCompletedPopup>();
}

void PlayerModel::AnimateReward(const PlayerCommRewards& rewards, std::function<void()> done) {
    const auto hud = Highfold::MainHud::Instance();
    if (!hud) { // the world was left meanwhile, and the rewards have nowhere to fly
        // The callback still runs, at once, so that a caller waiting for the animation can go on.
        if (done) done();
        return;
    }
    GenericList<ConsumableBalance> consumables;
    for (const auto& reward : rewards) consumables.Add({reward.type, reward.amount});
    hud->GiveRewardsSequence(consumables, std::move(done));
}

// The rewards are taken by value because a coroutine outlives the call that started it, and a
// reference could dangle after the first yield.
Engine::Routine PlayerModel::AnimateRewardSequence(PlayerCommRewards rewards) {
    const auto hud = Highfold::MainHud::Instance();
    const Kesmar::Awaited<> isDone;
    // The same object serves as the callback and as the flag that the loop polls. Without a HUD
    // the callback has already run here, and the loop ends before its first frame.
    AnimateReward(rewards, isDone);
    while (hud && !isDone) co_yield Engine::NextFrame(); // a HUD that goes with its scene never calls back
}

void PlayerModel::StartHelpDesk() {
    if (KesmarHelpDesk::IsHelpDeskAvailable()) return KesmarHelpDesk::Instance()->ShowHelpCenter(true);
    KesmarHelpDesk::LogContext();
}

bool PlayerModel::IsBusy() const { return Dunmere::WorldScene::IsPlayerBusy(); }

void PlayerModel::SetUI(bool visible) {
    if (const auto hud = Highfold::MainHud::Instance()) hud->SetHud(visible, false);
    // Hiding closes the popups as well, and showing the HUD again does not bring them back.
    if (!visible) Kesmar::UI::PopupHost::CloseAll();
}
