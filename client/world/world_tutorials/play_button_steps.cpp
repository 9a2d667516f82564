/*
 * Puts a tooltip on a play button as soon as that button stands on the screen, on the popup after
 * a win or in the world. Neither step ever returns, so a step listed after one of them would not
 * begin.
 */
#include "client/world/world_tutorials/play_button_steps.h"

#include "client/framework/views/popup_host.h"
#include "client/level_ui/popups/level_completed_popup.h"
#include "client/services/analytics/analytics.h"

namespace Highfold::FTUE {

static Engine::Routine TooltipSequence(Ref<PlayButton> button) {
    while (button && !button->IsOnScreen()) co_yield Engine::NextFrame();
    if (button) button->ShowTooltip(true); // else its popup has closed before it stood still
}

Engine::Routine FTUE_NextButtonLevel::InitStepSequence(Ref<IFTUEManager>) {
    Dunmere::Analytics::FTUE(Dunmere::Analytics::EventFTUE::tap_play_next);
    if (const auto popup = Kesmar::UI::PopupHost::Get<Dunmere::LevelCompletedPopup>()) {
        co_yield TooltipSequence(popup->NextButton());
    }
    while (true) co_yield Engine::NextFrame();
}

Engine::Routine FTUE_PlayButtonTooltip::InitStepSequence(Ref<IFTUEManager>) {
    // Added before the first wait, so that a state raised meanwhile is not missed.
    m_playButton->RaiseBarState.add(
        Base::Callback<void(UIBar::BarState)>::of<&FTUE_PlayButtonTooltip::ShowTooltip>(this));
    co_yield TooltipSequence(m_playButton);
    while (true) co_yield Engine::NextFrame();
}

void FTUE_PlayButtonTooltip::ShowTooltip(UIBar::BarState state) {
    // A callback cannot wait, so the sequence is started on its own; states other than IdleShow
    // are passed over.
    if (state == UIBar::BarState::IdleShow) Engine::start(this, TooltipSequence(m_playButton));
}

} // namespace Highfold::FTUE
