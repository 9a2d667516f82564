#include "client/framework/input_manager.h"
#include "client/framework/localizer.h"
#include "client/framework/message_popup.h"
#include "client/framework/popup_host.h"
#include "client/types.h"
#include "engine/device/device.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/text/text.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;

// With the content of the game: what lives as long as the game works on in every scene, and only once.
TEST(Screens, ShowPopupsInEveryScene) {
    Engine::TestApp app({.types = clientTypes});
    Engine::device().language = "de";
    for (int round = 0; round < 2; ++round) {
        app.load("Tour");
        UI::PopupHost::Instance()->ResetCamera();
        const auto popup = MessagePopup::Show(MessagePopup::MessageType::CannotEnableLocalNotification);
        app.step();
        const auto title = popup->getInChildren<Engine::SdfText>();
        EXPECT_EQ(title->text(), "Mitteilungen sind aus");
        UI::Localizer::Instance()->SetLocale("en-EN");
        EXPECT_EQ(title->text(), "Notifications are off");
        UI::Localizer::Instance()->SetLocale("de-DE");

        const auto close = popup->getInChildren<Engine::Button>();
        app.tap(popup->canvas->touchCamera()->worldToScreen(close->transform()->position()));
        EXPECT_FALSE(popup);
        EXPECT_EQ(Engine::findAll<UI::PopupHost>().size(), 1);
        EXPECT_EQ(Engine::findAll<UI::Localizer>().size(), 1);
        EXPECT_EQ(Engine::findAll<Managers::InputManager>().size(), 1);
        app.load("Empty");
    }
}
