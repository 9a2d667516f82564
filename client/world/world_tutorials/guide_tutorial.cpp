/*
 * Runs the steps of one tutorial in their order and keeps a mark in the device's preferences once
 * they are through. The sequence sets that mark only after its last step has returned. A step that
 * throws ends it early, and then the overlay is cleared and the steps are aborted.
 */
#include "client/world/world_tutorials/guide_tutorial.h"

#include "client/world/world_tutorials/ghost_face_controller.h"
#include "engine/device/preferences.h"

#include <ranges>

namespace Highfold::FTUE {

using Engine::Preferences;

// The name is the identity: "Intro" is kept as "FTUEIntro", and a renamed object would be shown
// again.
static std::string DoneKey(const std::string& tutorialName) { return "FTUE" + tutorialName; }

// Saved at once: a program that is killed would show the tutorial again.
void FTUETutorial::MarkAsDone(const std::string& tutorialName) {
    Preferences::set(DoneKey(tutorialName), 1);
    Preferences::save();
}

bool FTUETutorial::IsDone() const { return Preferences::number(DoneKey(name())) > 0; }

void FTUETutorial::DeleteKey() { Preferences::remove(DoneKey(name())); }

bool FTUETutorial::IsLevelForTutorial(int level) const {
    // With a condition of 5, Equal takes level 5 alone and GreaterEqual takes 5, 6 and up.
    const bool holds = m_comparison == Comparison::Equal ? level == m_levelCondition : level >= m_levelCondition;
    return holds && !IsDone();
}

Engine::Routine FTUETutorial::RunTutorial(Ref<IFTUEManager> manager) {
    Engine::Log::info("Run tutorial " + name());
    try {
        co_yield TutorialSequence(manager);
        co_return;
    } catch (const TutorialLeft&) {
        Engine::Log::info("Left tutorial " + name());
    } catch (...) {
        Engine::Log::exception(this);
    }
    Abort(manager);
}

Engine::Routine FTUETutorial::TutorialSequence(Ref<IFTUEManager> manager) {
    for (const auto& step : m_steps) {
        if (step) co_yield step->InitStepSequence(manager);
    }
    SetTutorialKey();
}

void FTUETutorial::Abort(Ref<IFTUEManager> manager) {
    manager->SetOverlay(false, true);
    Engine::start(this, manager->GhostFace()->HideGhostSequence());
    // Steps that never began are aborted too, so an Abort must bear members that are still null.
    for (const auto& step : std::views::reverse(m_steps)) {
        if (step) Engine::guarded([&] { step->Abort(); });
    }
}

} // namespace Highfold::FTUE
