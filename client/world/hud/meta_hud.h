#pragma once

#include "client/common.h"
#include "client/story/journal/journal_button.h"
#include "client/world/hud/main_hud.h"
#include "client/world/hud/play_button.h"
#include "engine/loop/time.h"

namespace Highfold {

// The interface of the world: the bars, the ways to the next level, the journal and the settings, and the back key that
// asks whether to quit. Nothing of it shows before the world is ready.
class MetaHUD : public MainHud {
public:
    static void SetBlockQuit(bool block) { BlockQuit = block; } // from the purchase of an action until it is paid
    static bool OnBackButtonPressed();                          // whether it has taken the key

    void OnAwake() override;
    void OnDestroy() override;
    void SetContent(std::optional<Kesmar::ContentTable> content) override; // reads "isEndOfContent"
    void SetStartHUD() override;
    void WorldSceneReady();

    Ref<Highfold::StarsBar> StarsBar() const { return Stars(); }
    Ref<Highfold::JournalButton> JournalButton() const { return m_journalButton; }

    void SetActiveElementsVisible(bool visible); // nothing uses it yet
    void SetPlayButtonVisible(bool visible);     // shown, it explains itself
    void SetShowOutOfStarsToolTip(bool show) { SetTagContent("outOfStarsToolTip", show); }

    // The end of the story, and that of the levels.
    void SetDefaultState() { SetEndOfContent(false); }
    void SetEndOfContent(bool value) { SetTagContent("endOfContentVisible", value); }
    void SetEndOfLevels(bool value);
    void SetShowPlayMoreEoC(bool show) { SetTagContent("playWhileMoreLevels", show); }
    void ShowDisabledInfo();

    void ReturnFromStory() { m_storyEnd = Engine::Time::now(); }
    void SettingPress();
    static void LifeRequest();
    void UpdateHelpDeskNotification();

private:
    Engine::Routine TellOfLostHeart();
    Ref<PlayButton> EndOfContentBar() const;
    bool HandleBackButton() { return OnBackButtonPressed(); }

    std::vector<Ref<Engine::SceneObject>> m_activeElements;
    Ref<PlayButton> m_playButton;
    Ref<Engine::SceneObject> m_playButtonEoc; // its parent is the bar
    Ref<Highfold::JournalButton> m_journalButton;
    Ref<Engine::Button> m_settingsBtn;
    Ref<Engine::SceneObject> m_settingsButtonBlip; // the help desk has answered
    double m_storyEnd = -1;

    static inline bool BlockQuit = false;

    BOOST_DESCRIBE_CLASS(MetaHUD, (MainHud), (), (),
                         (m_activeElements, m_playButton, m_playButtonEoc, m_journalButton, m_settingsBtn,
                          m_settingsButtonBlip))
};

} // namespace Highfold
