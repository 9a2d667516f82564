/*
 * Fills the popup of a tiered event from the event's skin and the controller's progress info, then
 * keeps its timer going. Init must come first, as the other methods read the event and controller
 * that it stores. Sequence moves the bar tier by tier from the saved score to the present one, and
 * the play button hands over to the controller once the popup closes.
 */
#include "client/services/events/single_player_event_popup.h"

#include "client/services/events/event_texts.h"
#include "engine/device/preferences.h"

#include <algorithm>
#include <stdexcept>

namespace Highfold::Events {

void SinglePlayerEventPopup::Init(std::shared_ptr<IEvent> event, Ref<IEventController> controller) {
    // The base stores the event and the controller, which LastShownScore, Event and Skin need.
    // Event gives null for an event of another kind, and the popup then stays unfilled.
    EventPopup::Init(event, controller);
    m_lastShown = LastShownScore();
    if (!Event()) return;
    const auto skin = Skin();
    if (!skin) throw std::runtime_error("Could not find Sking for this event : " + event->EventType());

    const ProgressBarInfo progress = controller->GetProgressBarInfo(*Event());
    SetTitleBanner(*skin);
    m_background->setSprite(skin->Background());
    m_progressBar->InitProgressBar(progress);
    SetText(skin->InfoText());
    SetGuidance(skin->GuidanceText(), progress.tier);
    SetPlayButton();
    SetMascot(*skin);
    SetPrize(*skin);
    SetTimer();
    SetInfo();
    RegisterUpdate();
    SetPopupBackground(skin->PopupBackground());
}

void SinglePlayerEventPopup::SetTitleBanner(const IEventSkin& skin) {
    m_title->setText(skin.Title());
    if (skin.Banner()) m_banner->setSprite(skin.Banner());
}

// A delivered text is no format pattern.
void SinglePlayerEventPopup::SetGuidance(std::string text, int span) {
    const std::string_view mark = "{0}";
    // The search goes on where the number was put in. Digits hold no mark, so it comes to an end:
    // "{0} of {0}" with 20 becomes "20 of 20".
    for (auto at = text.find(mark); at != std::string::npos; at = text.find(mark, at)) {
        text.replace(at, mark.size(), std::to_string(span));
    }
    m_mainGuidanceTxt->setText(text);
}

void SinglePlayerEventPopup::SetMascot(const IEventSkin& skin) {
    if (!skin.MascotObject()) return m_mascot->setSprite(skin.Mascot());
    // The object takes its place beside the mascot's image, under the same parent, and the image
    // is switched off.
    Engine::instantiate(skin.MascotObject(), m_mascot->transform()->parent());
    m_mascot->object()->setActive(false);
}

void SinglePlayerEventPopup::SetPrize(const IEventSkin& skin) {
    m_grandPrizeBanner->setSprite(skin.GrandPrizeBanner());
    const auto& tiers = Event()->AllRewards();
    if (tiers.empty()) return;
    // The grand prize is the first item of the last tier, so that tier must have an item.
    m_prizeTxt->setText(R"(<sprite="tmp_ui" index=3> )" + std::to_string(tiers.back().items[0].amount));
}

void SinglePlayerEventPopup::SetTimer() { m_timer->setText(Texts::TimeLeft(EventEndTimestamp())); }

void SinglePlayerEventPopup::OnUpdate() {
    m_time += Engine::Time::delta();
    // Formatting the time once in about a second is enough; the part of a second that is left over
    // is dropped.
    if (m_time <= 1) return;
    m_time = 0;
    SetTimer();
}

// The buttons

void SinglePlayerEventPopup::SetPlayButton() {
    // Without this, a second Init would make one press act twice.
    m_playButton->click.removeAll();
    m_playButton->click.add(Base::Callback<void()>::of<&SinglePlayerEventPopup::PressPlay>(this));
}

// The world starts no level while a popup is on the stack.
void SinglePlayerEventPopup::PressPlay() {
    // It must be queued before Close. It holds the controller itself, so it needs nothing from the
    // popup when it runs.
    onClose.push_back([controller = m_eventCtrl] { controller->Model().PlayLevelMeta(); });
    Close();
}

void SinglePlayerEventPopup::SetInfo() {
    m_info->click.removeAll();
    m_info->click.add(Base::Callback<void()>::of<&SinglePlayerEventPopup::ShowInfo>(this));
    m_infoPanelBtn->click.removeAll();
    m_infoPanelBtn->click.add(Base::Callback<void()>::of<&SinglePlayerEventPopup::HideInfo>(this));
    for (const auto& token : m_tokens) token->setSprite(Skin()->Token());
}

void SinglePlayerEventPopup::ShowInfo() {
    m_tip->setText(Skin()->TextKey("tip"));
    m_guidanceText->setText(Skin()->TextKey("toastInfo"));
    m_newEventTooltip->setActive(false); // it has pointed at this button
    m_infoPanel->setActive(true);
}

// Catching up

int SinglePlayerEventPopup::LastShownScore() const { return Event() ? Engine::Preferences::number(m_progressKey) : 0; }

void SinglePlayerEventPopup::SetLastShownScore(int score) {
    m_lastShown = score;
    Engine::Preferences::set(m_progressKey, score);
}

Engine::Routine SinglePlayerEventPopup::Sequence() {
    const SinglePlayerEventPtr event = Event();
    if (!event) co_return;
    if (m_lastShown > event->Score()) m_lastShown = 0; // it is that of an earlier event
    // With prices 10 and 30, a shown score of 4 and a score of 25, the bar first goes from 4 to 10
    // of 10, then from 0 to 15 of 20.
    while (m_lastShown < event->Score()) {
        const TierRange range = event->TierProgressForScore(m_lastShown);
        // Above the last price there is no next tier and nothing left to animate.
        if (range.Span() == 0) break;
        const int target = std::min(event->Score(), range.next);
        const int from = m_lastShown - range.previous;
        co_yield m_progressBar->AnimateProgressBarSequence(from, target - range.previous, range.Span());
        // Saved after each tier, so a popup that is closed halfway goes on from the last finished
        // step next time.
        SetLastShownScore(target);
        if (event->HasReward()) Engine::Log::info("Rewarding process");
        m_progressBar->InitProgressBar(m_eventCtrl->GetProgressBarInfo(*event));
    }
}

} // namespace Highfold::Events
