#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "engine/interface/text_input.h"
#include "engine/interface/ui_rect.h"

namespace Dunmere {

// The network belongs to another game: the player chooses which of the two to go on with, and cannot go back. Its
// content holds "existingProgress" and "existingCoins" of the other, "OnKeepCurrentProgress" and "OnLoadGame".
class AccountConflictPopup : public Kesmar::UI::Popup {
public:
    void SetContent(std::optional<Kesmar::ContentTable> content) override;
    void OnDestroy() override;

    void KeepCurrentProgress();
    void LoadGame();

private:
    void Choose(const char* action);

    bool m_hasTakenBackKey = false;

    BOOST_DESCRIBE_CLASS(AccountConflictPopup, (Kesmar::UI::Popup), (KeepCurrentProgress, LoadGame), (), ())
};

// Has the player type "OK" before the present game is left. Its content holds the actions "OnConfirm" and "OnCancel".
class AccountConflictConfirmPopup : public Kesmar::UI::Popup {
public:
    void OnAwake() override;
    void SetContent(std::optional<Kesmar::ContentTable> content) override;
    void OnAppeared() override;

    void Confirm() { Answer("OnConfirm"); }
    void Cancel() { Answer("OnCancel"); }

private:
    void AllowConfirm(bool isAllowed);
    void OnTextChanged(std::string text);
    void OnSelected();
    void OnDeselected();
    void Answer(const char* action);

    Ref<Engine::TextInput> m_inputField;
    Ref<Engine::Button> m_confirmButton;
    Ref<Engine::UiRect> m_offsetRoot; // makes room for a keyboard; a button in it would move away under the finger
    float m_keyboardOffset = 0;
    Vector2 m_restingPosition;

    BOOST_DESCRIBE_CLASS(AccountConflictConfirmPopup, (Kesmar::UI::Popup), (Confirm, Cancel), (),
                         (m_inputField, m_confirmButton, m_offsetRoot, m_keyboardOffset))
};

} // namespace Dunmere
