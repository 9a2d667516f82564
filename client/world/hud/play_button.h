#pragma once

#include "client/common.h"
#include "client/data/configuration/difficulty_content.h"
#include "client/framework/localization/localized_text.h"
#include "client/framework/widgets/ui_bar.h"
#include "engine/interface/image.h"

namespace Kesmar::UI {
class Popup;
}

// The button that leads to the next level. It has the level's number and the colour of its difficulty. Where there is
// no way on, a disabled form covers it, and its tooltip says why.
class PlayButton : public UIBar {
public:
    void start() override;

    Ref<Engine::Button> Button() const { return m_playButton; }
    Ref<Engine::Button> DisabledButton() const { return m_disabledObject->get<Engine::Button>(); }

    void UpdateValue();
    void SetDifficultyBanner();
    void SetLevelNumber();
    void SetPlayButtonForNextLevel(); // shows it with "Next" in the place of the number; a press hides it
    void ShowBar(bool show, Action onComplete = nullptr, bool force = false, bool ignoreReset = false) override;

    // With the key of a text, a press on the disabled form shows that text in the tooltip.
    void ShowDisabled(bool value, const std::string& localisationText = {}, bool showNext = false);
    void ShowDisabledTooltip(bool show);
    void ShowTooltip(bool show); // only while it stands on the screen

    void ShowTutorial(bool show); // the finger
    void SetTutorialCanvasOnPopup(Ref<Kesmar::UI::Popup> popup, bool active);

private:
    void Hide() { ShowBar(false); }
    void ExplainDisabled() { ShowDisabledTooltip(true); }
    void PopupOpened(Ref<Kesmar::UI::Popup> popup) { SetTutorialCanvasOnPopup(popup, false); }
    void PopupClosed(Ref<Kesmar::UI::Popup> popup) { SetTutorialCanvasOnPopup(popup, true); }

    bool m_isOfContentButton = false; // it counts the levels after the end of the content
    Ref<Engine::SdfText> m_levelNumber;
    Ref<Engine::Image> m_playImage;
    Ref<DifficultyContent> m_diffContent;
    Ref<Engine::Button> m_playButton;
    Ref<Engine::SceneObject> m_nextText, m_numberLvl, m_tutorialFinger, m_activeEffect, m_disabledObject;
    Ref<Engine::SceneObject> m_tooltip, m_imagesContainer;
    Ref<Kesmar::UI::LocalizedSdfText> m_tipText;

    BOOST_DESCRIBE_CLASS(PlayButton, (UIBar), (), (),
                         (m_isOfContentButton, m_levelNumber, m_playImage, m_diffContent, m_playButton, m_nextText,
                          m_numberLvl, m_tutorialFinger, m_activeEffect, m_disabledObject, m_tooltip, m_imagesContainer,
                          m_tipText))
};
