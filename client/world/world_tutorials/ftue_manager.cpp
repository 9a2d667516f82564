/*
 * Chooses the tutorials of the player's configured group, starts the one that fits the level, and
 * runs the dimmer beneath them. `wake` fills the two lists that all later lookups read. In the
 * world a landing starts the tutorial and waits for it; in a level the popup of the win starts it,
 * and nobody waits. The triggers found here tell at which line of a dialogue a cutscene stops.
 */
#include "client/world/world_tutorials/ftue_manager.h"

#include "client/data/player.h"
#include "client/framework/signals/kesmar_events.h"
#include "client/framework/tasks/wait_until_time.h"
#include "client/level_ui/popups/level_completed_popup.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace Highfold::FTUE {

using Dunmere::Player;

static std::string ConfiguredGroup() {
    const auto& config = Player::Instance()->MasterConfig()->clientConfig.ftueConfig;
    // Empty both when there is no configuration and when it names no group.
    return config ? config->ftueGroup : "";
}

void FTUEManager::wake() {
    const std::string name = ConfiguredGroup();
    if (name.empty()) throw std::runtime_error("Missing ab test group");
    // A name that matches no group is no error: both lists stay empty and no tutorial runs. Only
    // an empty name throws.
    if (const AbTestTutorial* group = m_abTutorials.Find(name)) {
        m_tutorials = group->m_tutorials;
        m_cutsceneTutorialTriggers = group->m_cutsceneTutorialTriggers;
    }
}

// Starting a tutorial

Ref<FTUETutorial> FTUEManager::FindTutorial(int level) const {
    // The first match wins, so the order within the group decides between tutorials for the same
    // level.
    for (const auto& tutorial : m_tutorials) {
        if (tutorial->IsLevelForTutorial(level)) return tutorial;
    }
    return nullptr;
}

// True even if no tutorial fits the current level. `LandingSequence` finds that out and ends at
// once.
bool FTUEManager::RequireSequence() const { return !m_tutorials.empty() && !ConfiguredGroup().empty(); }

Engine::Routine FTUEManager::LandingSequence() {
    // A landing during a running tutorial starts no second one and leaves `m_blocking` alone.
    if (m_sequence.isRunning()) co_return;
    const auto tutorial = FindTutorial(Player::Instance()->CurrentLevelNumber());
    // Set before the wait, so that it holds while the tutorial runs. It stays set afterwards,
    // until a landing finds no tutorial.
    m_blocking = bool(tutorial);
    if (!tutorial) co_return;
    m_sequence = Engine::start(this, tutorial->RunTutorial(this));
    co_yield m_sequence;
}

void FTUEManager::InitFTUEManager(int currentLevel) {
    // Touches neither `m_sequence` nor `m_blocking`, which belong to landings.
    if (const auto tutorial = FindTutorial(currentLevel)) Engine::start(this, tutorial->RunTutorial(this));
}

void FTUE_LevelManager::start() {
    Signals::Register<Kesmar::KesmarEvents::PopupOpened, &FTUE_LevelManager::PopupOpened>(this);
}

void FTUE_LevelManager::PopupOpened(Ref<Kesmar::UI::Popup> popup) {
    if (Engine::as<Dunmere::LevelCompletedPopup>(popup)) InitFTUEManager(Player::Instance()->CurrentLevelNumber());
}

// The dimmer

void FTUEManager::SetOverlay(bool active, bool transparent) {
    m_overlayFade.stop(); // one that fades out would switch off what is switched on now
    // Takes effect at once and without a fade. The object is active but has alpha 0.
    if (transparent) {
        m_overlay->setActive(active);
        SetOverlayAlpha(0);
    } else {
        m_overlayFade = Engine::start(this, FadeOverlay(active));
    }
}

// From what shows now: a transparent dimmer would else flash as it goes.
Engine::Routine FTUEManager::FadeOverlay(bool active) {
    // An inactive dimmer fades in from 0 to 0.5 and stands at 0.25 halfway. A transparent one that
    // goes stays at 0 throughout.
    const float from = m_overlay->isActiveSelf() ? m_overlay->get<Engine::Image>()->colour().a : 0;
    if (active) m_overlay->setActive(true);
    WaitUntilTime0_1 fade(0.2f, [this, from, to = active ? 0.5f : 0.f](float progress) {
        // `std::lerp` goes on past its end for a progress above 1, hence the cap.
        SetOverlayAlpha(std::lerp(from, to, std::min(progress, 1.f)));
    });
    co_yield fade;
    // Switched off only after the fade, or it would vanish at the first frame.
    m_overlay->setActive(active);
}

void FTUEManager::SetOverlayAlpha(float alpha) {
    const auto image = m_overlay->get<Engine::Image>();
    Engine::Colour colour = image->colour();
    colour.a = alpha;
    image->setColour(colour);
}

// Triggers in cutscenes

// They lead into the first level. To a player who has won it and then closed the game, the scene is told to its end.
const CutsceneTutorialTrigger* FTUEManager::FindCutsceneTutorialTrigger(const std::string& dialogueName,
                                                                        int lineNumber) const {
    if (Player::Instance()->SagaProgress() > 0) return nullptr;
    for (const auto& trigger : m_cutsceneTutorialTriggers) {
        if (trigger.dialogueName == dialogueName && trigger.lineNumber == lineNumber) return &trigger;
    }
    return nullptr;
}

const CutsceneTutorialTrigger* FTUEManager::FindCutsceneTutorialTriggerById(const std::string& triggerId) const {
    // Unlike the search by line, this one does not ask for the player's progress. The pointer
    // leads into the list and holds only as long as the list is unchanged.
    const auto found = std::ranges::find(m_cutsceneTutorialTriggers, triggerId, &CutsceneTutorialTrigger::id);
    return found == m_cutsceneTutorialTriggers.end() ? nullptr : &*found;
}

} // namespace Highfold::FTUE
