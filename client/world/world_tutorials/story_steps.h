#pragma once

#include "client/world/world_tutorials/ftue_step.h"

namespace Highfold {
class ActionHotspotHUD;
class ChapterProgressView;
class CutsceneActionHotspot;
class JournalButton;
} // namespace Highfold

// The steps that teach how stars buy the actions of the story.
namespace Highfold::FTUE {

// Base of the steps whose button stands in for the hotspot, which lies under the dimmer.
class HotspotPressStep : public FTUEStep {
public:
    void RegisterAction() override;
    void TapListener() override;

private:
    Ref<CutsceneActionHotspot> m_caf;

    BOOST_DESCRIBE_CLASS(HotspotPressStep, (FTUEStep), (), (), ())
};

// Base of the steps that keep the card of an action open until the player has bought it.
class StarPurchaseStep : public FTUEStep {
public:
    void RegisterAction() override;
    void TapListener() override;
    void Abort() override;

protected:
    Engine::Routine WaitForPurchase();

private:
    void ReleaseHud();

    Ref<ActionHotspotHUD> m_hud;

    BOOST_DESCRIBE_CLASS(StarPurchaseStep, (FTUEStep), (), (), ())
};

// The guide greets the player and has the first hotspot tapped.
class FTUE_StepExtension1_1 : public HotspotPressStep {
public:
    Engine::Routine InitStepSequence(Ref<IFTUEManager> manager) override;

private:
    bool m_showLady = true;

    BOOST_DESCRIBE_CLASS(FTUE_StepExtension1_1, (HotspotPressStep), (), (), (m_showLady))
};

// She has its action bought, and leaves.
class FTUE_StepExtension1_2 : public StarPurchaseStep {
public:
    Engine::Routine InitStepSequence(Ref<IFTUEManager> manager) override;

private:
    Ref<Engine::SceneObject> m_finger;
    bool m_showLady = true;

    BOOST_DESCRIBE_CLASS(FTUE_StepExtension1_2, (StarPurchaseStep), (), (), (m_finger, m_showLady))
};

// The second hotspot, with a finger alone.
class FTUE_StepExtension2_1 : public HotspotPressStep {
public:
    Engine::Routine InitStepSequence(Ref<IFTUEManager> manager) override;

private:
    Ref<Engine::SceneObject> m_hotspotFinger;

    BOOST_DESCRIBE_CLASS(FTUE_StepExtension2_1, (HotspotPressStep), (), (), (m_hotspotFinger))
};

// The second purchase. Once its action is watched the tutorial must not come again, whatever follows: so the step
// stands on the tutorial's own object, and sets the mark of that name.
class FTUE_StepExtension2_2 : public StarPurchaseStep {
public:
    Engine::Routine InitStepSequence(Ref<IFTUEManager> manager) override;

private:
    void EndOfProgress();

    Ref<Engine::SceneObject> m_hotspotFinger;
    bool m_isWatched = false;

    BOOST_DESCRIBE_CLASS(FTUE_StepExtension2_2, (StarPurchaseStep), (), (), (m_hotspotFinger))
};

// The guide explains the progress of the chapter.
class FTUE_StepExtension2_3 : public FTUEStep {
public:
    Engine::Routine InitStepSequence(Ref<IFTUEManager> manager) override;
    void Abort() override;

private:
    void ReleaseJournal();

    Ref<ChapterProgressView> m_chapterProgress; // a template
    Ref<JournalButton> m_journalButton;
    Ref<ChapterProgressView> m_progressView;

    BOOST_DESCRIBE_CLASS(FTUE_StepExtension2_3, (FTUEStep), (), (), (m_chapterProgress, m_journalButton))
};

} // namespace Highfold::FTUE
