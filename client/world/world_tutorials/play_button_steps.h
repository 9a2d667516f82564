#pragma once

#include "client/world/hud/play_button.h"
#include "client/world/world_tutorials/ftue_step.h"

// Steps that show the tooltip of a play button. They never end, so they come each time their level is next.
namespace Highfold::FTUE {

// Its tooltip stands at "Next level", on the popup that follows a won level.
class FTUE_NextButtonLevel : public FTUEStep {
public:
    Engine::Routine InitStepSequence(Ref<IFTUEManager> manager) override;

private:
    BOOST_DESCRIBE_CLASS(FTUE_NextButtonLevel, (FTUEStep), (), (), ())
};

// Its tooltip stands at the world's Play button, each time that button has come back.
class FTUE_PlayButtonTooltip : public FTUEStep {
public:
    Engine::Routine InitStepSequence(Ref<IFTUEManager> manager) override;

private:
    void ShowTooltip(UIBar::BarState state);

    Ref<PlayButton> m_playButton;

    BOOST_DESCRIBE_CLASS(FTUE_PlayButtonTooltip, (FTUEStep), (), (), (m_playButton))
};

} // namespace Highfold::FTUE
