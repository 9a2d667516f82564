#pragma once

#include "client/common.h"
#include "client/framework/widgets/ui_bar.h"
#include "client/level/data/difficulty_content.h"
#include "engine/interface/image.h"
#include "engine/text/text.h"

// The button that leads to the next level. It has the level's number and the colour of its difficulty.
//
// TODO(first version): no disabled form, no tooltip, and no template has the tutorial's finger.
class PlayButton : public UIBar {
public:
    void start() override;

    Ref<Engine::Button> Button() const { return m_button; }
    void UpdateValue();
    void SetPlayButtonForNextLevel(); // shows it with "Next" in the place of the number; a press hides it
    void ShowTutorial(bool show);

private:
    void SetDifficultyBanner();
    void SetLevelNumber();
    void Hide() { ShowBar(false); }

    bool m_isOfContentButton = false; // it counts the levels after the end of the content
    Ref<Engine::SdfText> m_levelNumber;
    Ref<Engine::Image> m_playImage;
    Ref<DifficultyContent> m_diffContent;
    Ref<Engine::SceneObject> m_nextText, m_numberLvl, m_tutorialFinger;

    BOOST_DESCRIBE_CLASS(PlayButton, (UIBar), (), (),
                         (m_isOfContentButton, m_levelNumber, m_playImage, m_diffContent, m_nextText, m_numberLvl,
                          m_tutorialFinger))
};
