#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"

#include <functional>
#include <string>

// A message for developers, with up to three buttons. Its texts are shown as they stand, in any language.
class DebugPopup : public Kesmar::UI::Popup {
public:
    using Action = std::function<void()>;

    // The first button only closes it. In a build without cheats these show nothing and give none.
    static Ref<DebugPopup> Show(const std::string& title, const std::string& message);
    static Ref<DebugPopup> Show(const std::string& title, const std::string& message, const std::string& action1,
                                const std::string& action2, Action actionCallback2);
    static Ref<DebugPopup> Show(const std::string& title, const std::string& message, const std::string& action2,
                                Action actionCallback2, const std::string& action3, Action actionCallback3);

    void Confirm2Clicked() { RunCallback("OnConfirm2"); }
    void Confirm3Clicked() { RunCallback("OnConfirm3"); }

private:
    BOOST_DESCRIBE_CLASS(DebugPopup, (Kesmar::UI::Popup), (Confirm2Clicked, Confirm3Clicked), (), ())
};
