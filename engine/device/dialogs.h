#pragma once

#include "base/callback.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Engine {

// A question of the device, with one or two buttons. Its texts are shown as they stand, without tags.
struct Dialog {
    enum class Answer { Confirm, Other };

    std::string title, text;
    std::string confirm, other;      // the labels of the buttons; `other` may be empty
    std::optional<Answer> backKey{}; // none: it does nothing
};

// Dialogs lie over any scene, outlast scene changes, and take all touches and keys until a button is pressed.
//   Dialogs::show({"Terms", text, "Accept", "Read"}, [](Dialog::Answer answer) { ... });
class Dialogs {
public:
    using Answered = Base::Callback<void(Dialog::Answer)>;

    // The answer comes at the beginning of a later frame. Gives a number for `dismiss`; 0 when the dialog cannot be
    // opened, and then no answer comes.
    static int show(Dialog dialog, Answered answered);
    static void dismiss(int dialog); // without an answer

    static bool areSupported();
    static bool isOpen();

    // For tests. A dialog that the script does not answer is shown: its buttons are the objects
    // "Dialog/Panel/Buttons/Confirm" and "Dialog/Panel/Buttons/Other".
    using Script = std::function<std::optional<Dialog::Answer>(const Dialog&)>;
    static void setScript(Script script);
    static void setSupported(bool supported);
    static const std::vector<Dialog>& asked();
};

} // namespace Engine
