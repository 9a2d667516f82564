#include "client/level_ui/popups/level_start_popup.h"

#include "client/framework/localization/localizer.h"
#include "client/level/flows/sequential_level_flow.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/hud/level_number_badge.h"
#include "client/level_ui/inventory/inventory_system.h"

namespace Dunmere {

void LevelStartPopup::SetupLevelStart(Ref<SceneView>, LevelFlow levelFlow) {
    m_levelFlow = std::move(levelFlow);
    Init();
    PlayLevel();
}

void LevelStartPopup::SetupRetry(Ref<SceneView>, LevelFlow levelFlow, LevelEndReason reason,
                                 std::function<void()> onQuit) {
    m_levelFlow = std::move(levelFlow);
    m_reason = reason;
    m_onQuit = std::move(onQuit);
    Init();
}

void LevelStartPopup::SetupNext(Ref<SceneView>, const ILevelFlow& wonFlow, LevelEndReason reason,
                                std::function<void()> onQuit) {
    const bool isEndGame = Player::Instance()->GetMetaGame()->GameState() == GameState::EndGame;
    m_levelFlow = Highfold::RadadedorLevelFlow::GetLevelFlow(wonFlow.LevelId() + (isEndGame ? 0 : 1));
    m_reason = reason;
    m_onQuit = std::move(onQuit);
    Init();
}

void LevelStartPopup::Init() {
    const auto look = m_difficultyContent->GetContentLevelStart();
    SetTagContent("frame", look.frameBox);
    SetTagContent("titleColor", look.arrowColor);
    const bool isRetry = m_reason == LevelEndReason::Failed || m_reason == LevelEndReason::Exited;
    SetTagContent("message", isRetry ? "LEVEL/retry" : "LEVEL/next");
    SetTagContent("number", LevelNumberBadge::CurrentNumber());
}

void LevelStartPopup::PlayButtonPressed() {
    if (!IsAppearing()) PlayLevel();
}

void LevelStartPopup::PlayLevel() {
    if (!m_levelFlow || IsDisappearing()) return;
    const auto play = [self = Ref<LevelStartPopup>(this)](const InventorySystem::LogDelegate&) {
        if (!self || self->PlayPress) return;
        self->PlayPress = true;
        if (self->m_reason == LevelEndReason::Failed || self->m_reason == LevelEndReason::Exited) {
            const auto data = std::make_shared<GameScene::Data>(GameScene::Instance()->SceneData());
            data->levelData->entryScreen = self->m_reason == LevelEndReason::Exited
                                               ? Analytics::LevelEntryScreen::LevelExitRetry
                                               : Analytics::LevelEntryScreen::LevelFailedRetry;
            self->m_levelFlow->ReloadCurrentLevel({}, data);
        } else {
            self->m_levelFlow->StartNextLevel({}, Analytics::LevelEntryScreen::MapLocation, nullptr, nullptr, nullptr,
                                              false);
        }
        self->Close();
    };
    InventorySystem::Instance()->TryPurchase(m_levelFlow->EntryFee(), Analytics::CurrencyUseTarget::Level, 1,
                                             Analytics::ShopOpenSource::Location, m_levelFlow->LocationId(), play);
}

void LevelStartPopup::Quit() {
    if (PlayPress || IsDisappearing()) return;
    const auto onQuit = std::exchange(m_onQuit, {});
    Close();
    if (onQuit) onQuit();
}

} // namespace Dunmere
