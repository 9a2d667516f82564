/*
 * Opens dialogs on system sheets, or lets a script answer them, and brings each answer back in a
 * later frame. The map of unanswered dialogs ties the steps together: `show` enters a number, and
 * the answer or `dismiss` takes it out, whichever comes first. An answer whose number is gone is
 * dropped.
 */
#include "engine/device/dialogs.h"

#include "engine/device/outside.h"
#include "engine/device/system_sheet.h"
#include "engine/loop/per_run.h"

#include <map>

namespace Engine {

namespace {
struct DialogsState {
    bool areSupported = true;
    Dialogs::Script script;
    std::vector<Dialog> asked;
    // Raised before use, so the first dialog gets 1 and 0 stays free to mean that none was opened.
    int lastNumber = 0;
    std::map<int, Ref<SystemSheet>> unanswered; // a scripted one has no sheet
};
PerRun<DialogsState> dialogs;
} // namespace

int Dialogs::show(Dialog dialog, Answered answered) {
    if (!areSupported()) return 0;
    Outside::record(dialogs->asked, dialog);
    const int number = ++dialogs->lastNumber;
    const auto answer = [number, answered](Dialog::Answer given) {
        Outside::answerLater([=] {
            // `erase` gives 1 for the first answer and 0 afterwards, so a second press or an
            // answer after `dismiss` does nothing. The entry goes before the callback runs, so
            // `isOpen` no longer counts this dialog there.
            if (dialogs->unanswered.erase(number)) answered(given);
        });
    };

    Ref<SystemSheet> sheet;
    if (const auto scripted = dialogs->script ? dialogs->script(dialog) : std::nullopt) {
        answer(*scripted);
    } else {
        sheet = SystemSheet::open("Dialog");
        if (!sheet) return 0;
        if (dialog.backKey) {
            sheet->setBackButton(*dialog.backKey == Dialog::Answer::Confirm ? "Panel/Buttons/Confirm"
                                                                            : "Panel/Buttons/Other");
        }
        sheet->setText("Panel/Title", dialog.title);
        sheet->setText("Panel/Text", dialog.text);
        sheet->setButton("Panel/Buttons/Confirm", dialog.confirm, [answer] { answer(Dialog::Answer::Confirm); });
        sheet->setButton("Panel/Buttons/Other", dialog.other, [answer] { answer(Dialog::Answer::Other); });
    }
    // A scripted answer is already waiting here, but finds this entry because it runs later. Its
    // sheet is null, and `dismiss` checks for that.
    dialogs->unanswered[number] = sheet;
    return number;
}

void Dialogs::dismiss(int dialog) {
    // Taking the entry out also cancels an answer that is still waiting. An unknown number gives
    // an empty handle.
    const auto entry = dialogs->unanswered.extract(dialog);
    if (entry && entry.mapped()) entry.mapped()->close();
}

bool Dialogs::areSupported() { return dialogs->areSupported; }
bool Dialogs::isOpen() { return !dialogs->unanswered.empty(); }

void Dialogs::setScript(Script script) { dialogs->script = std::move(script); }
void Dialogs::setSupported(bool supported) { dialogs->areSupported = supported; }
const std::vector<Dialog>& Dialogs::asked() { return dialogs->asked; }

} // namespace Engine
