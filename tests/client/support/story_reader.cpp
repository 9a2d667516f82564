/*
 * Reads or skips the story through touches, looking at what is on the screen before each one.
 * standBefore sets the progress and opens the world, buy pays for an action on its card, and watch
 * repeats answer or skip until the world is ready or a level has begun. The state it goes by lives
 * in the game; the reader itself keeps only the lines it has read and a hook for each step.
 */
#include "client/support/story_reader.h"

#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/scenes/scene_manager.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/cutscene/cutscene_hud.h"
#include "client/story/cutscene/dialogue_view.h"
#include "client/story/journal/chapter_completed_popup.h"
#include "client/story/journal/journal_item_popup.h"
#include "client/support/world_app.h"
#include "client/world/action_hotspot_hud.h"
#include "client/world/world_scene.h"
#include "core/meta/meta_game_host.h"
#include "engine/device/screen.h"
#include "engine/interface/button.h"
#include "engine/loop/at_end.h"

#include <algorithm>
#include <stdexcept>

namespace Dunmere {

using Highfold::CutsceneController;

bool StoryReader::isPlaying() { return bool(Engine::find<Highfold::CutsceneHud>()); }

Ref<Highfold::DialogueView> StoryReader::dialogue() { return Engine::find<Highfold::DialogueView>(); }

std::string StoryReader::line() {
    const auto view = dialogue();
    return view ? view->DialogueName() + ":" + std::to_string(view->LineNumber()) : "";
}

std::vector<int> StoryReader::offeredActions() {
    std::vector<int> ids;
    for (const auto& hotspot : CutsceneController::Instance()->VisibleHotspots())
        ids.push_back(hotspot->NextActionId());
    return ids;
}

// Each round refreshes the completed actions, takes the first remaining one whose parents are
// completed, and marks it watched. The refresh in the loop's condition matters, since the check on
// parents depends on it.
void StoryReader::skipTo(int actionId) {
    auto& story = Player::Instance()->StoryManager();
    auto& state = Player::Instance()->GetMetaGame()->State();
    state.WatchedCutscenes.Clear();
    // A fork's later branches come last in a chapter's own order, so here each action waits for its parents.
    for (auto left = story.AllActions(); story.RefreshCompletedActions(state), !left.empty();) {
        const auto next =
            std::ranges::find_if(left, [&](const auto& one) { return story.ParentActionsCompleted(one); });
        // The target itself stays unwatched, so it is the one on offer next.
        if ((*next)->Id() == actionId) break;
        state.WatchedCutscenes.Add((*next)->Id());
        left.erase(next);
    }
}

// The progress and the stars must be set before the scene loads, because the world is built from
// them.
void StoryReader::standBefore(int actionId, int stars) {
    skipTo(actionId);
    WorldApp::hold(ConsumableType::Stars, stars);
    SceneManager::LoadScene<WorldScene>();
    untilSceneStands(m_app);
    m_app.run(0.6f);
}

void StoryReader::buy(int actionId) {
    const auto controller = CutsceneController::Instance();
    const auto hotspots = controller->VisibleHotspots();
    // Searches only the visible hotspots, so an action that is not on offer yet throws here
    // instead of being tapped blindly.
    const auto hotspot = std::ranges::find(hotspots, actionId, [](const auto& one) { return one->NextActionId(); });
    if (hotspot == hotspots.end()) throw std::runtime_error("No hotspot offers " + std::to_string(actionId));
    m_app.tap(Vector2(controller->CutsceneCamera()->worldToScreen((*hotspot)->transform()->position())));
    m_app.run(0.5f);
    const auto card = Engine::find<Highfold::ActionHotspotHUD>();
    if (!card) throw std::runtime_error("No card opens for " + std::to_string(actionId));
    tapAt(m_app, card, "ActionCard(Clone)/Card/Buy");
    if (!runUntil(m_app, isPlaying, 10)) throw std::runtime_error("It does not play: " + std::to_string(actionId));
}

// Popups come first, since they lie over the dialogue. One that is neither a lead nor a finished
// chapter is left alone and gives false, so the caller has to deal with it.
bool StoryReader::answer() {
    const Vector2 middle = Engine::Screen::size() * 0.5f;
    if (const auto popup = Kesmar::UI::PopupHost::TopmostPopup()) {
        if (!Engine::as<Highfold::JournalItemPopup>(popup) && !Engine::as<Highfold::ChapterCompletedPopup>(popup))
            return false;
        const auto buttons = popup->getAllInChildren<Engine::Button>();
        // Takes the last button found in the popup, or the middle of the screen if it has none.
        m_app.tap(buttons.empty() ? middle : onScreen(buttons.back()->object()));
        return true;
    }
    // Noted on every call with a dialogue open, before the touch, so a line that needs two touches
    // is listed twice.
    if (dialogue()) linesRead.push_back(line());
    if (!dialogue() && !(isPlaying() && m_app.find("CutsceneHud/TapToContinue")->isActive())) return false;
    m_app.step(); // it takes touches once it has been laid out
    m_app.tap(middle);
    return true;
}

void StoryReader::skip() { m_app.tap(onScreen(m_app.find("CutsceneHud/Skip/Button"))); }

void StoryReader::watch(Pace pace) {
    bool isReady = false;
    // The listener writes to a local variable, so it must be unregistered however this function
    // ends, by the exception below too.
    const GameEvents::WorldSceneReady::Listener listener = [&isReady] { isReady = true; };
    Signals::Register<GameEvents::WorldSceneReady>(listener);
    const Engine::AtEnd forget = [&] { Signals::Unregister<GameEvents::WorldSceneReady>(listener); };

    for (int tenth = 0; !isReady && !SceneManager::IsIn<GameScene>(); ++tenth) {
        // At 0.1 seconds a step, this gives up after about 300 seconds of game time; the message
        // names the line that was open, if any.
        if (tenth > 3000) throw std::runtime_error("The story does not go on " + line());
        if (beforeStep) beforeStep();
        // Skipping needs a playing cutscene and no popup in the way. In all other cases even the
        // skipping pace answers, which clears leads and rewards.
        if (pace == Pace::Skips && isPlaying() && Kesmar::UI::PopupHost::Empty()) {
            skip();
        } else {
            answer();
        }
        m_app.step(0.1f);
    }
    m_app.run(0.6f);
}

} // namespace Dunmere
