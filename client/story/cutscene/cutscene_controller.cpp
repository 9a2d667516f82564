/*
 * Runs one action of a cutscene from its start to its end. PrepareDialogues fills a queue for the
 * place where the director stands, BeginPlay starts the director and the updates, and the
 * timeline's signals then pause it for a dialogue, a journal item or a tap. The end of a dialogue
 * or item leads back to Resume. Two flags steer this: m_isPlaying says that the director should
 * run, m_isEndOfAction that only leftover dialogues may follow. OnUpdate reads both and calls Stop
 * once no dialogue is open or queued.
 */
#include "client/story/cutscene/cutscene_controller.h"

#include "base/text.h"
#include "client/data/player.h"
#include "client/framework/audio/music_handler.h"
#include "client/framework/signals/cutscene_events.h"
#include "client/framework/views/popup_host.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_hud.h"
#include "client/story/cutscene/cutscene_player.h"
#include "client/story/journal/level_background_creator.h"
#include "client/world/world_scene.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/objects/scenes.h"

#include <utility>

namespace Highfold {

namespace Cutscene = Dunmere::GameEvents::Cutscene;
using Dunmere::Player;
namespace Log = Engine::Log;

static std::string FlagText(bool flag) { return Kesmar::Value(flag).ToText(); }

// CoLoadCutscene finds the controller through the instance set here. The hotspots must be
// collected before HideAllHotspots, which walks their list.
void CutsceneController::OnAwake() {
    *s_instance = this;
    m_backgroundCreator = get<::LevelBackgroundCreator>();
    Player::Instance()->StoryManager().ClearBackgrounds();
    m_rootTimeline = m_director->timeline;
    m_director->played.add(Engine::Event<>::Listener::of<&CutsceneController::HandleDirectorStartPlaying>(this));
    if (m_hotspotsRoot) m_actionHotspots = m_hotspotsRoot->getAllInChildren<CutsceneActionHotspot>();
    HideAllHotspots();
    if (const auto world = Dunmere::WorldScene::Instance()) m_cutscenePlayer = world->CutscenePlayer();
    if (m_cutscenePlayer) m_cutscenePlayer->Hud()->Init(this, m_cutscenePlayer);
    Signals::Register<Cutscene::EndDialogue, &CutsceneController::HandleDialogueEnded>(this);
    Signals::Register<Cutscene::JournalItemShown, &CutsceneController::HandleJournalItemShown>(this);
    Signals::Register<Cutscene::TutorialTriggered, &CutsceneController::HandleTutorialTriggered>(this);
    if (m_rootTimeline) MapNestedTimelines();
}

// Playing

void CutsceneController::BeginPlay() {
    Play();
    RegisterUpdate();
    Log::info("BeginPlay: dialogues=" + std::to_string(m_dialogues.size()));
}

void CutsceneController::Play() {
    Log::info("Play: state=" + FlagText(m_isPlaying));
    m_director->play();
    m_isPlaying = true;
    const auto action = m_activeFlow ? m_activeFlow->ActionData() : nullptr;
    if (action && action->Chapter) MusicHandler::CutSceneAction(action->ActionType(), action->Chapter->ChapterNumber());
}

// The flag has to be cleared too: while it is set, OnUpdate starts the director again.
void CutsceneController::Pause() {
    Log::info("Pause: state=" + FlagText(m_isPlaying));
    m_isPlaying = false;
    m_director->pause();
}

void CutsceneController::Resume() {
    if (!m_isEndOfAction) return Play();
    if (!m_activeDialouge) OpenNextDialogue();
}

void CutsceneController::HandleDirectorStartPlaying() {
    HideAllHotspots();
    Signals::Fire<Cutscene::StartPlaying>();
}

void CutsceneController::OnUpdate() {
    // Nobody misses a line for a question, such as that of the back key, or that of the device for the terms.
    if (Kesmar::UI::PopupHost::Blocking() || Engine::Input::isTakenBySystem()) {
        // Pauses the director alone and leaves m_isPlaying as it is, so the first update after the
        // interruption starts it again if it was running.
        m_director->pause();
        return MusicHandler::DelayVoiceOvers(Engine::Time::delta());
    }
    if (m_isPlaying) m_director->play();

    if (m_activeFlow && m_isPlaying) {
        // Only an action with a nested timeline has a clip here, and the clip's end ends it
        // without a signal: for a clip from 10 to 15 seconds, in the first update at 15 or later.
        // HandleEndOfAction clears m_isPlaying, so the next update does not repeat it.
        const auto clip = FindTimelineClip(ActiveActionId());
        if (clip && m_director->time() >= clip->end()) HandleEndOfAction();
    }
    if (m_isEndOfAction && !m_activeDialouge) {
        if (m_dialogues.empty()) return Stop();
        if (m_activeTrigger) HandleShowDialogue();
    }
    if (Engine::device().isDevelopment) LogState();
}

void CutsceneController::LogState() {
    m_stateLogTimer += Engine::Time::delta();
    if (m_stateLogTimer <= 5) return;
    m_stateLogTimer = 0;
    Log::info("State: playing=" + FlagText(m_isPlaying) + " time=" + Base::toText(m_director->time()) +
              " end=" + FlagText(m_isEndOfAction) + " dialogues=" + std::to_string(m_dialogues.size()) + "+" +
              FlagText(bool(m_activeDialouge)));
}

// Dialogues

void CutsceneController::PrepareDialogues() {
    // The director must already stand at the action and a flow must be active. If an end signal
    // lies at or after this time, the root's dialogues up to it are taken; otherwise those of the
    // action's nested timeline.
    const double time = m_director->time();
    const auto end = FindNextEndOfActionSignal(time);
    const Dialogues dialogues =
        ExtractDialogues(end ? FindDialogues(time, end->time) : FindDialogues(ActiveActionId()));
    Player::Instance()->StoryManager().UpdateDialogues(dialogues);
    m_dialogues.assign(dialogues.begin(), dialogues.end());
    Signals::Fire<Cutscene::CutsceneReady>(ActiveActionId(), dialogues);
}

CutsceneController::Dialogues CutsceneController::RemainingDialogues() const {
    Dialogues remaining(m_dialogues.begin(), m_dialogues.end());
    // OpenNextDialogue has taken the open dialogue off the queue, so it is put back in front: with
    // A open and B and C queued, the result is A, B, C.
    if (m_activeDialouge) remaining.insert(remaining.begin(), m_activeDialouge);
    return remaining;
}

void CutsceneController::HandleShowDialogue() {
    HideCharacters();
    Pause();
    if (!m_dialogues.empty()) return OpenNextDialogue();
    Log::warning("Faulty dialogue signal emitter was triggered");
    ShowHiddenCharacters();
    Resume();
}

void CutsceneController::OpenNextDialogue() {
    if (m_dialogues.empty()) return;
    const Ref<DialogueData> dialogue = m_activeDialouge = m_dialogues.front();
    m_dialogues.pop_front();
    if (!dialogue) return Log::error("Active dialogue is null");
    const bool goesOn = m_activeTrigger && m_activeTrigger->dialogueName == dialogue->name();
    const int line = goesOn ? std::exchange(m_activeTrigger, std::nullopt)->lineNumber + 1 : 0;
    Signals::Fire<Cutscene::ShowDialogue>(dialogue, line);
}

void CutsceneController::HandleDialogueEnded() {
    m_activeDialouge = nullptr;
    ShowHiddenCharacters();
    Resume();
}

void CutsceneController::HideCharacters() {
    // Whoever is still hidden is shown first, because the list is replaced next and a character
    // not found again would stay hidden.
    ShowHiddenCharacters();
    m_hiddenCharacters = Engine::findAllTagged(CHARACTER_TAG);
    for (const auto& character : m_hiddenCharacters) character->setActive(false);
}

void CutsceneController::ShowHiddenCharacters() {
    for (const auto& character : std::exchange(m_hiddenCharacters, {})) {
        if (character) character->setActive(true);
    }
}

// Journal items and taps

void CutsceneController::HandleShowJournalItem() {
    const auto emitter = FindEmitterByTime(m_director->time());
    // Leaves before the pause, so a signal without an item does not hold up the cutscene.
    if (!emitter || !emitter->Data()) return;
    Pause();
    m_activeItem = emitter->Data();
    Signals::Fire<Cutscene::ShowJournalItem>(emitter->Data());
}

void CutsceneController::HandleJournalItemShown() {
    // Resumes only if an item was pending, so a second signal, or one for an item shown elsewhere,
    // has no effect.
    if (std::exchange(m_activeItem, nullptr)) Resume();
}

void CutsceneController::HandleWaitForInput() {
    Pause();
    Signals::Fire<Cutscene::WaitForInput>();
}

// The end of an action

void CutsceneController::HandleEndOfAction() {
    Log::info("EndOfAction emitted (state=" + FlagText(m_isEndOfAction) + ")");
    m_isEndOfAction = true;
    Pause();
}

void CutsceneController::Skip() {
    MusicHandler::StopVoiceOvers();
    // The flag and the empty queue must come before HandleDialogueEnded, whose Resume would
    // otherwise play on or open the next dialogue. The next update that is not blocked then calls
    // Stop.
    m_isEndOfAction = true;
    m_dialogues.clear();
    if (m_activeDialouge) HandleDialogueEnded();
}

void CutsceneController::HandleTutorialTriggered(const FTUE::CutsceneTutorialTrigger& trigger) {
    Log::info("Tutorial triggered: " + trigger.id);
    Player::Instance()->StoryManager().ActiveTutorialTrigger = trigger;
    // The director and an open dialogue are left alone; OnUpdate stops the cutscene when no
    // dialogue is open or queued.
    m_isEndOfAction = true;
}

void CutsceneController::Stop() {
    Log::info("Stop cutscene");
    m_isPlaying = false;
    UnregisterUpdate();
    // The state is cleared before the signal, so that a listener which prepares the next action at
    // once does not lose its dialogues.
    Reset();
    Signals::Fire<Cutscene::EndOfAction>();
}

// The active flow stays, since the hotspots of the next actions are looked up through it.
void CutsceneController::Reset() {
    m_isEndOfAction = false;
    m_activeDialouge = nullptr;
    m_activeItem = nullptr;
    m_dialogues.clear();
    m_activeTrigger.reset();
}

} // namespace Highfold
