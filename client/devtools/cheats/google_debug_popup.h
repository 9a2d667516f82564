#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "engine/text/text.h"

#include <string>

namespace Highfold {

// Tries the device's sign-in with the games service, apart from the game's own accounts.
class GoogleDebugPopup : public Kesmar::UI::Popup {
public:
    void UpdateInfo();
    void InitPlayGamesPlatform();
    void TestSignIn();

    void OnStart() override { UpdateInfo(); }

private:
    Task CoTestSignIn();

    Ref<Engine::SdfText> m_info;
    Ref<Engine::Button> m_initButton;
    Engine::Colour m_initDoneColor{0, 0, 1};
    std::string m_status;
    bool m_initialized = false;

    BOOST_DESCRIBE_CLASS(GoogleDebugPopup, (Kesmar::UI::Popup), (UpdateInfo, InitPlayGamesPlatform, TestSignIn), (),
                         (m_info, m_initButton, m_initDoneColor))
};

} // namespace Highfold
