#pragma once

#include "client/world/world_tutorials/guide_tutorial.h"

namespace Highfold {
class JournalButton;
}
namespace Kesmar::UI {
class Popup;
}

// The last steps of each group, which end with a gift.
namespace Highfold::FTUE {

// Gives the gift that ends the tutorials of its group, and explains nothing.
class FTUE_StepExtension5_2 : public FTUEStep {
public:
    Engine::Routine InitStepSequence(Ref<IFTUEManager> manager) override;

private:
    BOOST_DESCRIBE_CLASS(FTUE_StepExtension5_2, (FTUEStep), (), (), ())
};

// A tooltip stands at the hotspot until the player does something. After the next action the progress of the chapter
// is explained, and then the gift is owed.
class FTUE_HotspotTooltip : public FTUEStep {
public:
    Engine::Routine InitStepSequence(Ref<IFTUEManager> manager) override;
    void Abort() override;
    void destroyed() override;

private:
    Engine::Routine WaitForAction();
    Engine::Routine ExplainProgress();
    void ShowTooltip();

    void Init();
    void RemoveListeners(); // those for the tooltip
    void OpenHud();
    void PopupOpened(Ref<Kesmar::UI::Popup> popup);
    void PopupClosed(Ref<Kesmar::UI::Popup> popup);
    void EndOfProgress();

    Ref<Engine::SceneObject> m_tooltip;
    Ref<JournalButton> m_journalButton;
    Ref<FTUETutorial> m_tutorial; // counts as done when the scene is left; may be missing
    bool m_actionDone = false;
    bool m_endOfProgress = false;

    BOOST_DESCRIBE_CLASS(FTUE_HotspotTooltip, (FTUEStep), (), (), (m_tooltip, m_journalButton, m_tutorial))
};

} // namespace Highfold::FTUE
