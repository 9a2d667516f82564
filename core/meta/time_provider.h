#pragma once

#include "base/clock.h"

namespace Core::GameShared {

// The game server's clock, as the device's clock tells it.
class TimeProvider {
public:
    explicit TimeProvider(Base::Date serverTime) : m_offset(serverTime - Base::now()), m_refreshTime(serverTime) {}

    Base::Date Now() const { return Base::now() + m_offset; }
    Base::Date LastRefreshTime() const { return m_refreshTime; }

private:
    Base::TimeSpan m_offset;
    Base::Date m_refreshTime;
};

} // namespace Core::GameShared
