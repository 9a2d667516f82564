/*
 * Builds the content for a developers' message and shows it only in a build with cheats. The three
 * Show forms differ just in the buttons they switch on, and all end in ShowToDevelopers.
 */
#include "client/devtools/cheats/debug_popup.h"

#include "client/framework/platform/build_info.h"
#include "client/framework/views/popup_host.h"

// Gives null both without build information and without cheats, so callers must test the result
// before using it.
static Ref<DebugPopup> ShowToDevelopers(Kesmar::ContentTable content) {
    const BuildInfo* build = BuildInfo::Get();
    return build && build->cheats ? Kesmar::UI::PopupHost::Show<DebugPopup>(std::move(content)) : nullptr;
}

Ref<DebugPopup> DebugPopup::Show(const std::string& title, const std::string& message) {
    return ShowToDevelopers({{"title", title}, {"message", message}, {"showButton2", false}, {"showButton3", false}});
}

Ref<DebugPopup> DebugPopup::Show(const std::string& title, const std::string& message, const std::string& action1,
                                 const std::string& action2, Action actionCallback2) {
    // The callback's key must match the one that Confirm2Clicked runs. Hidden buttons are switched
    // off explicitly.
    return ShowToDevelopers({{"title", title},
                             {"message", message},
                             {"confirm", action1},
                             {"showButton2", true},
                             {"confirm2", action2},
                             {"OnConfirm2", std::move(actionCallback2)},
                             {"showButton3", false}});
}

// The fourth argument tells this from the form above: a callback here, a label there. The first
// button gets no label of its own.
Ref<DebugPopup> DebugPopup::Show(const std::string& title, const std::string& message, const std::string& action2,
                                 Action actionCallback2, const std::string& action3, Action actionCallback3) {
    return ShowToDevelopers({{"title", title},
                             {"message", message},
                             {"showButton2", true},
                             {"confirm2", action2},
                             {"OnConfirm2", std::move(actionCallback2)},
                             {"showButton3", true},
                             {"confirm3", action3},
                             {"OnConfirm3", std::move(actionCallback3)}});
}
