#pragma once

#include "client/framework/components/behaviour.h"
#include "engine/device/tracking.h"

namespace Dunmere {

// Has exceptions that nobody catches reported, without attachments.
class CrashReporting : public Kesmar::Behaviour {
public:
    void OnStart() override { Engine::CrashReports::reportUnhandledExceptions(false); }

private:
    BOOST_DESCRIBE_CLASS(CrashReporting, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
