/*
 * Offers moves for coins at the end of a level and, to a player who declines, shows what else
 * would be lost before the level is given up. The popups follow one another, each handing on the
 * same content through Offer, until the player buys or GiveUpSession ends it. A purchase goes out
 * through m_onPurchase and its result comes back to OnPurchased. TakesPresses guards each press on
 * the way.
 */
#include "client/level_ui/popups/out_of_moves_popup.h"

#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/level_flow.h"
#include "client/level_ui/popups/level_stakes.h"
#include "client/world/level_tutorials/ftue.h"

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;
using Kesmar::UI::PopupHost;

void OutOfMovesPopup::OnAwake() {
    Popup::OnAwake();
    m_actionButtons = getInChildren<Highfold::LevelEnd::IOutOfMovesButtons>(Engine::See::All);
}

void OutOfMovesPopup::OnStart() {
    Popup::OnStart();
    // Tutorials stay hidden while the popup is open; Close restores them under the same lock.
    FTUE::Hide(TUTORIAL_LOCK);
}

void OutOfMovesPopup::Close() {
    FTUE::Restore(TUTORIAL_LOCK);
    Popup::Close();
}

void OutOfMovesPopup::SetContent(std::optional<Kesmar::ContentTable> content) {
    Popup::SetContent(std::move(content));
    m_onGiveup = GetContent<Kesmar::Value>("OnGiveUp");
    m_onPurchase = GetContent<Kesmar::Value>("OnPurchase");
    m_levelFlow = GetContent<std::shared_ptr<ILevelFlow>>("levelFlow");
    m_product = GetContent<std::shared_ptr<SoftIAP>>("product");

    // Adverts are not offered here, so their button is hidden. The action ignores the offer it is
    // given, since that is this popup.
    m_actionButtons->InitButtons(m_logic.GetButtonsInfo(false, [this](IOutOfMove&) { RequestPurchase(); }));
    SetTagContent("moves", m_logic.GetMoveCount());
    if (const auto objectives = GetContent<std::shared_ptr<Objectives>>("objectives")) InitItems(*objectives);
    ShowDifficulty();
    m_expression->SetCharacterExpression(WAITING_ANIMATION, false, false);
}

void OutOfMovesPopup::InitItems(const Objectives& status) {
    // A layout without a place for the items shows none and leaves the box as it is.
    if (!m_itemsParent) return;
    m_box->object()->setActive(true);
    LevelStakes::ShowObjectives(status, *m_objectiveBlueprints, m_itemsParent);
}

void OutOfMovesPopup::ShowDifficulty() {
    const auto look = m_difficultyContent->GetContentOutOfMoves();
    m_background->setSprite(look.frameBox);
    m_box->setSprite(look.frameContent);
    m_header->setSprite(m_difficultyContent->GetContentLevelStart().header);
    m_title->setColour(look.textColor);
    m_border->setColour(look.arrowColor);
}

// GiveUp calls this on the popup that follows, so that the character goes on waiting from the same
// point instead of starting over.
void OutOfMovesPopup::SetupAnimation(float elapsedTime) {
    m_expression->SetAnimationAtTime(WAITING_ANIMATION, elapsedTime);
}

// Not once the moves are bought, and not under the shop.
bool OutOfMovesPopup::TakesPresses() const { return !m_hasPurchased && !IsDisappearing() && !IsCovered(); }

// Buying

bool OutOfMovesPopup::RequestPurchase() {
    if (!TakesPresses()) return false;
    m_onPurchase.Run(Ref<OutOfMovesPopup>(this));
    return true;
}

void OutOfMovesPopup::Purchase() {
    // The sound is only for a request that went out, not for a press that was ignored.
    if (RequestPurchase()) AudioWrapper::Post("SFX/UI/Purchase");
}

void OutOfMovesPopup::OnPurchased(bool success, const std::function<void()>& onComplete) {
    if (success) {
        // Set before the cheer, which leaves the popup open for another second: a second purchase
        // or giving up must not get through meanwhile.
        m_hasPurchased = true;
        GameScene::Instance()->ShowCoinBar(false);
        AudioWrapper::Post("SFX/UI/Purchase");
        if (CharacterExpression::ShowExpression()) {
            Engine::start(this, CheerAndGoOn(onComplete));
            // CheerAndGoOn runs onComplete itself; falling through would run it twice.
            return;
        }
        GoOn();
    }
    if (onComplete) onComplete();
}

// Takes the callback by value, because the routine goes on after OnPurchased has returned and a
// reference could be dead by then. The moves come after one second, once the popup is closing.
Engine::Routine OutOfMovesPopup::CheerAndGoOn(std::function<void()> onComplete) {
    m_expression->SetCharacterHappySequence(true, false);
    co_yield Engine::Seconds(0.5f);
    m_expression->HideCharacter();
    co_yield Engine::Seconds(0.5f);
    GoOn();
    if (onComplete) onComplete();
}

void OutOfMovesPopup::GoOn() {
    if (m_levelFlow) m_levelFlow->LeaveLevelCanceled();
    Close();
}

// Giving up

Kesmar::ContentTable OutOfMovesPopup::Offer() const {
    // The keys must match those that SetContent reads. The objectives are not passed on, so the
    // next popup does not list them.
    return {{"levelFlow", m_levelFlow}, {"product", m_product}, {"OnPurchase", m_onPurchase}, {"OnGiveUp", m_onGiveup}};
}

void OutOfMovesPopup::GiveUp() {
    if (!TakesPresses()) return;
    // Without tokens to lose there is nothing more to warn of, and the level is given up directly.
    if (!LevelStakes::AreTokensAtStake(*m_eventController)) return GiveUpSession();
    PopupHost::Show<LossAversionPopup>(Offer())->SetupAnimation(m_expression->CurrentAnimationLength());
    Close();
}

void OutOfMovesPopup::GiveUpSession() {
    // The flow may step in and keep the player from leaving; the popup then stays open and
    // "OnGiveUp" does not run.
    if (!TakesPresses() || (m_levelFlow && m_levelFlow->InterruptLeavingLevel(this))) return;
    GameScene::Instance()->ShowCoinBar(false);
    Close();
    m_onGiveup.Run();
    AudioWrapper::Post("SFX/UI/Back");
}

void LossAversionPopup::Init(Ref<PopupHost> host, Kesmar::ContentTable content) {
    OutOfMovesPopup::Init(host, std::move(content));
    InitEventLoss();
}

void LossAversionPopup::InitEventLoss() {
    // Kept for GiveUp, which asks the controller whether this event calls for the popup about the
    // reward too.
    m_currentEvent = LevelStakes::ShowTokens(*m_eventController, *m_token, *m_tokenCount, *m_goalsLeftText);
}

void LossAversionPopup::GiveUp() {
    if (!TakesPresses()) return;
    if (!m_eventController->ShowLossRewardAversion(m_currentEvent)) return GiveUpSession();
    Close();
    // Offer reads the fields after Close, so closing must not clear them.
    PopupHost::Show<LossAversionRewardPopup>(Offer());
}

void LossAversionRewardPopup::Init(Ref<PopupHost> host, Kesmar::ContentTable content) {
    OutOfMovesPopup::Init(host, std::move(content));
    InitEventLoss();
}

void LossAversionRewardPopup::InitEventLoss() {
    LevelStakes::ShowReward(*m_eventController, m_progressBar, *m_goalsLeftText);
}

} // namespace Dunmere
