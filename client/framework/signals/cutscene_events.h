/*
 * Declares the signals with which a cutscene and its listeners keep in step, from loading through
 * dialogue lines and journal items to the end. Each struct is only a tag whose base fixes the
 * listener's arguments; firing and registering go through Signals.
 */
#pragma once

#include "client/framework/signals/signals.h"
#include "engine/objects/ref.h"

#include <string>
#include <vector>

namespace Highfold {
class DialogueData;
class ICutsceneFlow;
class JournalItemData;
namespace FTUE {
struct CutsceneTutorialTrigger; // of a group of tutorials
}
} // namespace Highfold

namespace Dunmere::GameEvents::Cutscene {

using Kesmar::Signal;

struct SceneLoaded : Signal<void()> {};
struct StartPlaying : Signal<void()> {};
// The list is passed by reference, so a listener that needs it after the call should copy it.
struct CutsceneReady : Signal<void(int id, const std::vector<Engine::Ref<Highfold::DialogueData>>& dialogues)> {};
struct WaitForInput : Signal<void()> {};
struct ShowDialogue : Signal<void(Engine::Ref<Highfold::DialogueData> dialogueData, int line)> {};
struct NextDialogue : Signal<void()> {};
struct DialogueLineShown : Signal<void(const std::string& dialogueName, int lineNumber)> {};
struct EndDialogue : Signal<void()> {};
struct ShowJournalItem : Signal<void(Engine::Ref<Highfold::JournalItemData> itemData)> {};
struct JournalItemShown : Signal<void()> {};
struct EndOfAction : Signal<void()> {};
struct CutsceneWatched : Signal<void(Highfold::ICutsceneFlow& cutsceneFlow)> {}; // nothing in the game fires it yet
// The trigger too is lent for the call.
struct TutorialTriggered : Signal<void(const Highfold::FTUE::CutsceneTutorialTrigger& trigger)> {};

} // namespace Dunmere::GameEvents::Cutscene
