/*
 * Tells the player at a first attempt what bonus an event gives for it. When a level is ready it
 * picks the event and starts to listen; the toast then appears once the objectives banner is gone
 * or, in a level with a tutorial, when the tutorial ends. It hides after five seconds.
 */
#include "client/services/events/event_toast.h"

#include "client/services/events/event_signals.h"
#include "engine/motion/clip_player.h"

#include <algorithm>

namespace Highfold::Events {

void EventToast::wake() {
    m_eventController->RegisterEventLevelReady(Base::Callback<void()>::of<&EventToast::RaiseEventLevelReady>(this));
}

void EventToast::destroyed() {
    StopListening();
    m_spe = nullptr;
    if (!m_eventController) return;
    m_eventController->UnregisterEventLevelReady(Base::Callback<void()>::of<&EventToast::RaiseEventLevelReady>(this));
}

void EventToast::StopListening() {
    // Qualified because the method of the same name hides the signal inside this class.
    Signals::Unregister<Events::BannerRemoved, &EventToast::BannerRemoved>(this);
    Signals::Unregister<EndTutorial, &EventToast::ShowToast>(this);
}

void EventToast::RaiseEventLevelReady() {
    // Drops what an earlier level may have left registered, so that no handler is registered
    // twice.
    StopListening();
    if (!CheckForEvents() || m_eventController->Model().LevelAttempts() > 1) return object()->setActive(false);
    Signals::Register<Events::BannerRemoved, &EventToast::BannerRemoved>(this);
    Signals::Register<EndTutorial, &EventToast::ShowToast>(this);
}

bool EventToast::CheckForEvents() {
    const EventList events = m_eventController->ActiveEventsLevelStart();
    // The first event with a bonus is taken; the others get no toast.
    const auto found = std::ranges::find_if(events, [](const auto& event) { return event->FirstAttemptBonus() > 0; });
    m_spe = found != events.end() ? *found : nullptr;
    return m_spe != nullptr;
}

void EventToast::BannerRemoved() {
    // With a tutorial the toast waits for `EndTutorial`, which is still registered.
    if (!m_eventController->Model().CurrentLevelHasTutorial()) ShowToast();
}

void EventToast::ShowToast() {
    // Whichever signal comes first ends the listening, so the toast shows once for a level.
    StopListening();
    const auto skin = m_spe ? m_eventController->GetSkinForEvent(*m_spe) : nullptr;
    if (!object()->isActive() || !skin) return;
    m_token->setSprite(skin->Token());
    // The tag is the index, so `m_tags` needs a sprite for 0, 1 and 2; `at` throws if one is
    // lacking.
    m_tag->setSprite(m_tags.at(std::size_t(m_eventController->Model().LevelTag())));
    m_tagValue->setText("+" + std::to_string(m_spe->FirstAttemptBonus()));
    m_toast->setText(skin->TextKey("tip"));
    get<Engine::ClipPlayer>()->play("ShowToast");
    Engine::start(this, HideToast());
}

Engine::Routine EventToast::HideToast() {
    co_yield Engine::Seconds(5);
    get<Engine::ClipPlayer>()->play("HideToast");
}

} // namespace Highfold::Events
