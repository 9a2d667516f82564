#pragma once

#include "client/common.h"
#include "client/data/account_type.h"
#include "client/devtools/automation/tessik_automation_hud.h"
#include "client/framework/components/mvc_concept.h"
#include "client/scenes/scene_view.h"
#include "client/services/events/event_controller.h"
#include "engine/text/text.h"

#include <string>
#include <vector>

struct BuildInfo;

namespace Dunmere {

// The title screen: the first scene, and the one through which a session restarts. It shows how the logins get on, and
// offers Play when they have finished.
class SplashScene : public SceneView {
public:
    struct Data {
        bool restartSession = false;
        AccountAction accountAction = AccountAction::None; // is finished here, in place of the buttons
        bool cheatReset = false;                           // forgets all accounts and saves, and quits
    };
    enum ButtonState { Hidden = 0, PlayVisible = 1, SignInVisible = 2 };

    void OnAwake() override;
    void OnStart() override;
    void OnDestroy() override;

    bool OffersPlay() const { return m_playBtn->isActive(); }
    void PlayButtonClicked();
    void SignIn();
    void OpenCheats();
    void LogInitialBalance();

private:
    void BeginLogin();
    void LoginProgress(const std::string& message, float progress);
    void PlayerLoggedIn();
    void FinishAccountAction();
    void ShowButtons();
    void SetButtonState(int state, bool spinnerVisible);
    void LoadWorldMap();
    void StartAutomation(const BuildInfo& build);
    void CheatReset();
    bool OnBackButtonPressed();

    Ref<Engine::SdfText> m_version, m_statusMessage;
    Ref<Engine::SceneObject> m_spinner, m_playBtn, m_signInBtn;
    Ref<TessikAutomationHUD> m_automationHudBlueprint;
    Ref<Highfold::Events::EventController> m_eventController;
    std::vector<Ref<Kesmar::MVCConcept::Controller<>>> m_controllers;
    Data m_data;
    bool m_isWaiting = false; // Play was pressed before the login had finished
    bool m_isPlayerLoggedIn = false;

    BOOST_DESCRIBE_CLASS(SplashScene, (SceneView), (PlayButtonClicked, SignIn, OpenCheats, LogInitialBalance), (),
                         (m_version, m_statusMessage, m_spinner, m_playBtn, m_signInBtn, m_automationHudBlueprint,
                          m_eventController, m_controllers))
};

} // namespace Dunmere
