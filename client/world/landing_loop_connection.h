/*
 * Ties the callback of the landing loop to the signal of a ready world, and keeps that callback
 * for the time when the tie is undone.
 */
#pragma once

#include "client/common.h"
#include "client/framework/components/landing_loop.h"
#include "client/framework/signals/game_events.h"

#include <utility>

// Runs the landing loop each time the world is ready.
class LandingLoopConnection : public LandingLoopConnectionBase {
public:
    void Register(Callback callback) override {
        m_delegate = std::move(callback);
        Signals::Register<Dunmere::GameEvents::WorldSceneReady>(m_delegate);
    }
    // The argument is ignored: the stored callback is the one that was registered.
    void Unregister(Callback) override { Signals::Unregister<Dunmere::GameEvents::WorldSceneReady>(m_delegate); }

private:
    Callback m_delegate;

    BOOST_DESCRIBE_CLASS(LandingLoopConnection, (LandingLoopConnectionBase), (), (), ())
};
