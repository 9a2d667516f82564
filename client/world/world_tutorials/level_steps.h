#pragma once

#include "client/services/analytics/analytics.h"
#include "client/world/world_tutorials/ftue_step.h"

namespace Dunmere {
class LevelCompletedPopup;
class LevelStartPopup;
} // namespace Dunmere

// The steps that show the ways into a level and out of it.
namespace Highfold::FTUE {

// Base of the steps that end on the start popup, where they leave a finger and no way but into the level.
class LevelStartStep : public FTUEStep {
protected:
    void InitLeveStartPopup(Ref<Dunmere::LevelStartPopup> popup, Ref<Engine::SceneObject> finger,
                            Dunmere::Analytics::EventFTUE reportOnClose);

private:
    static Engine::Routine PointAtPlay(Ref<Dunmere::LevelStartPopup> popup, Ref<Engine::SceneObject> finger);

    BOOST_DESCRIBE_CLASS(LevelStartStep, (FTUEStep), (), (), ())
};

// The guide has the play button of the world pressed.
class FTUE_StepExtension1_3 : public LevelStartStep {
public:
    Engine::Routine InitStepSequence(Ref<IFTUEManager> manager) override;

private:
    Ref<Engine::SceneObject> m_playFinger, m_startFinger;

    BOOST_DESCRIBE_CLASS(FTUE_StepExtension1_3, (LevelStartStep), (), (), (m_playFinger, m_startFinger))
};

// After a win she has the button for the next level pressed.
class FTUE_StepExtension4_1 : public LevelStartStep {
public:
    Engine::Routine InitStepSequence(Ref<IFTUEManager> manager) override;
    void Abort() override;

private:
    void InitLevelCompletePopup();

    Ref<Engine::SceneObject> m_finger;
    Ref<Dunmere::LevelCompletedPopup> m_popup;

    BOOST_DESCRIBE_CLASS(FTUE_StepExtension4_1, (LevelStartStep), (), (), (m_finger))
};

// After the next win that button is out of use, and a finger shows the way back to the world.
class FTUE_StepExtension5_1 : public FTUEStep {
public:
    Engine::Routine InitStepSequence(Ref<IFTUEManager> manager) override;

private:
    void InitLevelCompletePopup();

    LocalizationKey m_tipKey;
    Ref<Engine::SceneObject> m_finger;

    BOOST_DESCRIBE_CLASS(FTUE_StepExtension5_1, (FTUEStep), (), (), (m_tipKey, m_finger))
};

} // namespace Highfold::FTUE
