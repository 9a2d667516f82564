/*
 * Sets the present progress beside that of the network's other game and carries out the player's
 * choice. Both choices end in Choose, which runs the content's action and closes, but loading the
 * other game first passes through AccountConflictConfirmPopup, whose button works only while its
 * field reads "OK". The first popup is hidden meanwhile, not closed, so that a cancel can bring it
 * back.
 */
#include "client/online/accounts/account_conflict_popup.h"

#include "base/text.h"
#include "client/data/player.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/localization/formatting.h"
#include "client/framework/views/popup_host.h"
#include "core/board/config/consumable_type.h"

#include <utility>

namespace Dunmere {

// Progress counts from zero: 41 is shown as 42. Widening to 64 bits before the addition keeps the
// largest 32-bit value from overflowing.
static std::string ProgressText(std::int32_t sagaProgress, std::int64_t coins) {
    return R"(<nobr><sprite="tmp_ui" name="level"> )" +
           Kesmar::Formatting::FormatNumber(std::int64_t(sagaProgress) + 1) + R"( <sprite="tmp_ui" name="coin"> )" +
           Kesmar::Formatting::FormatNumber(coins) + "</nobr>";
}

void AccountConflictPopup::SetContent(std::optional<Kesmar::ContentTable> content) {
    Popup::SetContent(std::move(content));
    const auto player = Player::Instance();
    SetTagContent("currentProgress",
                  ProgressText(player->SagaProgress(), player->GetMetaGame()->GetConsumables(ConsumableType::Coins)));
    SetTagContent("existingProgress", ProgressText(GetContent<std::int32_t>("existingProgress"),
                                                   GetContent<std::int64_t>("existingCoins")));
    // The exchange switches the back key off and tells whether it was off already. If it was, the
    // flag stays false and OnDestroy leaves the key alone. A second SetContent does not lose the
    // claim, as the flag is only ever raised here.
    if (!std::exchange(Kesmar::Managers::InputManager::Instance()->DisableBackButton, true)) m_hasTakenBackKey = true;
}

// A connect that has taken the back key itself needs it off until its end: on the title screen the key would quit the
// game while the network belongs to neither account.
void AccountConflictPopup::OnDestroy() {
    const auto input = Kesmar::Managers::InputManager::Instance();
    if (input && m_hasTakenBackKey) input->DisableBackButton = false;
    Popup::OnDestroy();
}

void AccountConflictPopup::KeepCurrentProgress() { Choose("OnKeepCurrentProgress"); }

void AccountConflictPopup::LoadGame() {
    const auto confirmed = [popup = Ref(this)] { popup->Choose("OnLoadGame"); };
    const auto cancelled = [popup = Ref(this)] { popup->object()->setActive(true); };
    object()->setActive(false);
    Kesmar::UI::PopupHost::Show<AccountConflictConfirmPopup>({{"OnConfirm", confirmed}, {"OnCancel", cancelled}});
}

void AccountConflictPopup::Choose(const char* action) {
    const Engine::KeepAlive kept(this); // the restart into the other game destroys all popups
    RunCallback(action);
    Close();
}

// The confirmation

void AccountConflictConfirmPopup::OnAwake() {
    using Self = AccountConflictConfirmPopup;
    Popup::OnAwake();
    // Taken before the handlers are added, since both of them place the root relative to this
    // spot.
    m_restingPosition = m_offsetRoot->anchoredPosition();
    m_inputField->textChanged.add(Base::Callback<void(std::string)>::of<&Self::OnTextChanged>(this));
    m_inputField->selected.add(Base::Callback<void()>::of<&Self::OnSelected>(this));
    m_inputField->deselected.add(Base::Callback<void()>::of<&Self::OnDeselected>(this));
}

void AccountConflictConfirmPopup::SetContent(std::optional<Kesmar::ContentTable> content) {
    Popup::SetContent(std::move(content));
    // No text has been checked yet, so the button stays off until OnTextChanged finds the right
    // word.
    AllowConfirm(false);
}

void AccountConflictConfirmPopup::OnAppeared() {
    Popup::OnAppeared();
    m_inputField->beginEditing();
}

void AccountConflictConfirmPopup::AllowConfirm(bool isAllowed) {
    m_confirmButton->setInteractable(isAllowed);
    SetTagContent("canConfirm", isAllowed);
}

void AccountConflictConfirmPopup::OnTextChanged(std::string text) {
    // Lets "ok" count as "OK". A setter that raised textChanged would lead straight back into this
    // handler.
    m_inputField->setTextQuietly(Base::upper(text));
    // Judged anew at each change: "ok" switches the button on, and going on to "okay" switches it
    // off again.
    AllowConfirm(m_inputField->text() == "OK");
}

void AccountConflictConfirmPopup::OnSelected() {
    // Measured from the resting position and not the present one, so that repeated selections do
    // not add up.
    m_offsetRoot->setAnchoredPosition(m_restingPosition + Vector2{0, m_keyboardOffset});
}

void AccountConflictConfirmPopup::OnDeselected() { m_offsetRoot->setAnchoredPosition(m_restingPosition); }

void AccountConflictConfirmPopup::Answer(const char* action) {
    // "OnConfirm" leads to the first popup's Choose and may destroy this popup as well, before
    // Close is reached.
    const Engine::KeepAlive kept(this);
    RunCallback(action);
    Close();
}

} // namespace Dunmere
