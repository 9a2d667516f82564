#pragma once

#include "base/date.h"
#include "client/online/backend/async_service.h"
#include "core/wire/reports.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Velcor {

// Collects events and posts them in batches. What has not been posted waits on the disk for the next one of its kind.
class Analytics : public SessionService {
public:
    static constexpr double FirstFlushSeconds = 10, FlushSeconds = 60;
    static constexpr Base::TimeSpan SessionExpiry = 10 * Base::Minute; // in the background
    static constexpr std::size_t BatchSize = 500, MostEvents = 2000;   // beyond that the oldest go

    explicit Analytics(const std::shared_ptr<Session>& session); // throws while another one is alive

    void Log(const std::string& eventName, Core::Wire::Texts parameters = {});
    void LogPostInstallEvent(const std::string& eventName);
    std::uint64_t SessionId() const { return m_sessionId; }

    // For the other services; dropped when none is alive.
    static void LogOwn(const std::string& eventName, Core::Wire::Texts parameters);

    void OnUpdate() override;
    void OnSuspend() override;
    void OnActivate() override;

private:
    void OnDispose() override { Store(); }
    void ContinueOrStartSession();
    void Flush();
    void Store();

    std::vector<Core::Wire::AnalyticsEvent> m_events; // oldest first
    std::uint64_t m_sessionId = 0;
    Base::Date m_lastActive;
    double m_nextFlush; // on the real clock
    bool m_isActive = true, m_isPosting = false;
};

} // namespace Velcor
