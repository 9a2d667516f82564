/*
 * Keeps one badge for each live event that a scene is told of. Infos about the events come in
 * through ShowBadgeMeta, and the view makes the badges. Then the list is gone through at each
 * update: a badge whose event runs gets its time left, another is dropped and its event id goes
 * out through RaiseEventCleaning.
 */
#include "client/services/events/event_view.h"

#include "client/services/events/event_signals.h"
#include "client/services/events/event_texts.h"

#include <algorithm>
#include <stdexcept>

namespace Highfold::Events {

void EventViewLogic::ShowBadgeMeta(const std::vector<EventBadgeInfo>& infos) {
    for (const EventBadgeInfo& info : infos) {
        const auto showsIt = [&](const auto& badge) { return badge && badge->EventId() == info.ev->EventId(); };
        if (std::ranges::any_of(m_badges, showsIt)) continue;
        const auto badge = m_eventView.CreateBadge();
        badge->InitBadgeMeta(info);
        AddBadge(badge);
    }
}

void EventViewLogic::UpdateBadges(const OnCleaning& onCleaning) {
    std::erase_if(m_badges, [](const auto& badge) { return !badge; }); // gone with their popups
    // Going from the back, an erase moves only badges that have had their turn. The index is
    // signed, so an empty list starts at -1 and ends at once.
    for (auto i = std::ssize(m_badges) - 1; i >= 0; --i) {
        // A copy, since the badge is still needed after its place in the list is gone.
        const Ref<IEventBadge> badge = m_badges[std::size_t(i)];
        if (const auto event = badge->Event(); event && event->IsRunning()) {
            badge->UpdateTimer(Texts::TimeLeft(event->End()));
            continue;
        }
        m_badges.erase(m_badges.begin() + i);
        badge->RemoveBadge();
        onCleaning(badge->EventId());
    }
}

void EventView::wake() {
    Engine::Log::info("[EventController] Event view awake");
    Signals::Fire<EventViewCreated>(Ref<EventView>(this));
}

void EventView::update() {
    m_logic.UpdateBadges([this](const std::string& eventId) { OnRaiseEventCleaning(eventId); });
}

void EventView::OnRaiseEventCleaning(const std::string& eventId) {
    if (eventId.empty()) return Engine::Log::error("[EventView] No event id to call for event cleaning");
    RaiseEventCleaning.fire(eventId);
}

Ref<IEventBadge> MetaEventView::CreateBadge() {
    if (!m_badgeBlueprint) throw std::runtime_error("Missing Badge blueprint in MetaEventView");
    return Engine::instantiate(m_badgeBlueprint, m_badgeContainer);
}

} // namespace Highfold::Events
