#pragma once

#include "client/framework/components/singleton_behaviour.h"

namespace Dunmere {

// Sets the device up as the game wants it, at the start and after each pause, and answers its warning of low memory.
class OSManager : public Kesmar::SingletonBehaviour<OSManager, Kesmar::SingletonScopeGame> {
public:
    static void LogMemoryUsage();

    void OnAwake() override;
    void OnShutdown() override;
    void appPaused(bool paused) override;

private:
    void SetUpDevice();
    void OnLowMemory();

    bool m_wasMultiTouchEnabled = true;
    bool m_hasQuit = false;

    BOOST_DESCRIBE_CLASS(OSManager, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
