/*
 * Collects events in memory, posts them in batches and stores them so that they outlast the app.
 * `OnUpdate` flushes by a timer while the app is active, a player is there and no post is under
 * way. `OnSuspend` stores the events with the time of last activity, from which the constructor
 * and `OnActivate` decide whether the old session goes on or a new one starts. Sent events stay in
 * the list until the outcome of their post is known.
 */
#include "client/online/backend/backend_analytics.h"

#include "base/clock.h"
#include "base/pack/crypto.h"
#include "base/text.h"
#include "client/online/backend/storage.h"
#include "engine/device/tracking.h"
#include "engine/loop/time.h"

#include <set>

namespace Velcor {

constexpr const char* AnalyticsSessionKey = "Analytics::Impl.session_id";
constexpr const char* UnpostedKey = "Analytics::Impl.events";

namespace {
struct UnpostedEvents {
    Base::Date lastActive;
    std::vector<Core::Wire::AnalyticsEvent> events;
};
BOOST_DESCRIBE_STRUCT(UnpostedEvents, (), (lastActive, events))
} // namespace

static std::shared_ptr<Analytics> LiveAnalytics() {
    for (const auto& service : Application::Services()) {
        if (auto analytics = std::dynamic_pointer_cast<Analytics>(service)) return analytics;
    }
    return nullptr;
}

Analytics::Analytics(const std::shared_ptr<Session>& session)
    : SessionService("Velcor.Analytics", session), m_nextFlush(Engine::Time::real() + FirstFlushSeconds) {
    // Two instances would overwrite each other's records under the same storage keys.
    if (LiveAnalytics()) {
        throw std::logic_error(
            "Running multiple Velcor.Analytics instances is not allowed. Dispose() the previous one first!");
    }
    // A missing or unreadable number counts as 0, which means no session yet, so the first one
    // gets 1.
    m_sessionId = Base::toNumber<std::uint64_t>(Storage::Read(AnalyticsSessionKey)).value_or(0);
    auto stored = Storage::ReadRecord<UnpostedEvents>(UnpostedKey);
    m_events = std::move(stored.events);
    m_lastActive = stored.lastActive;
    // Has to come last: it needs the restored number and time, and the event it may log belongs
    // behind the restored ones.
    ContinueOrStartSession();
}

void Analytics::ContinueOrStartSession() {
    if (m_sessionId != 0 && Base::now() - m_lastActive <= SessionExpiry) return;
    // Counted up before `Log`, which stamps the number on the event: after session 7,
    // "session_started" already belongs to 8.
    Storage::Write(AnalyticsSessionKey, std::to_string(++m_sessionId));
    Log("session_started");
}

void Analytics::Store() {
    // Time in the background must not count as activity, or the session would not expire.
    // `OnSuspend` therefore stores before it clears `m_isActive`.
    if (m_isActive) m_lastActive = Base::now();
    Storage::Write(UnpostedKey, Base::toJson(UnpostedEvents{m_lastActive, m_events}));
}

void Analytics::Log(const std::string& eventName, Core::Wire::Texts parameters) {
    Require();
    // A full list loses its oldest event, even one that is being posted.
    if (m_events.size() >= MostEvents) m_events.erase(m_events.begin());
    m_events.push_back({.id = Base::Pack::hex(Base::Pack::randomBytes(8)),
                        .name = eventName,
                        .time = (Base::now() - Base::Epoch).whole(Base::Millisecond),
                        .session = m_sessionId,
                        .parameters = std::move(parameters)});
    Engine::Attribution::logEvent(eventName);
}

void Analytics::LogPostInstallEvent(const std::string& eventName) {
    Log("attribution_info", {{"event", eventName}});
    Engine::Attribution::logPostInstallEvent(eventName);
}

// Lets other services log without holding an `Analytics`; without a live one the event is dropped.
void Analytics::LogOwn(const std::string& eventName, Core::Wire::Texts parameters) {
    if (const auto analytics = LiveAnalytics()) analytics->Log(eventName, std::move(parameters));
}

void Analytics::OnSuspend() {
    if (!m_isActive) return;
    Log("App Goes Background");
    Store(); // the app may never come back
    m_isActive = false;
}

void Analytics::OnActivate() {
    if (m_isActive) return;
    m_isActive = true;
    // Comes before the event below, so that the return counts towards a newly started session.
    ContinueOrStartSession();
    Log("App Comes Foreground");
}

void Analytics::OnUpdate() {
    if (m_isActive && !m_isPosting && Engine::Time::real() >= m_nextFlush && HasPlayer()) Flush();
}

void Analytics::Flush() {
    // Set before the outcome is known, so a failed post is tried again only after this interval.
    m_nextFlush = Engine::Time::real() + FlushSeconds;
    if (m_events.empty()) return;
    const Core::Wire::PostEvents batch{{m_events.begin(), m_events.begin() + std::min(m_events.size(), BatchSize)}};
    // Events are forgotten by id, not by position: `Log` may drop some from the front meanwhile,
    // and erasing the first ones would then hit events that were never sent.
    std::set<std::string> ids;
    for (const auto& event : batch.events) ids.insert(event.id);
    const auto forget = [this, ids] {
        std::erase_if(m_events, [&](const auto& event) { return ids.contains(event.id); });
    };

    // Keeps `OnUpdate` from posting the same events twice. Both callbacks clear it.
    m_isPosting = true;
    Call(
        batch,
        [this, forget](const Core::Wire::Done&) {
            m_isPosting = false;
            forget();
            // A time of 0 has long passed, so the next update posts the following batch without
            // waiting.
            if (m_events.size() >= BatchSize) m_nextFlush = 0;
        },
        [this, forget](const RequestFailure& why) {
            m_isPosting = false;
            // A 400 without a readable refusal may come from somebody on the way, so the events
            // stay, as they do after every other failure.
            if (why.refusal && why.status == 400) forget(); // it would hold up all behind it for ever
        });
}

} // namespace Velcor
