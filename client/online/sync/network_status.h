#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"

#include <functional>
#include <string>

namespace Dunmere {

// Probes the game server and the network, and puts the state of all that is online into a short code, which a player
// can read out to the support. There is one, on the object of the request transport.
class NetworkStatus : public Kesmar::Behaviour {
public:
    enum class PingStates : int { Init = 0, Running = 1, NoNetwork = 2, HttpError = 3, ResponseNotOk = 4, Ok = 5 };

    bool RunPingAutomatically = false; // the server, every few seconds
    bool RunDiagnosticPings = false;   // after the server also three addresses outside

    PingStates PingState = PingStates::Init; // of the game server
    PingStates VelcorPingState = PingStates::Init;
    PingStates GooglePingState = PingStates::Init;
    PingStates GoogleDNSPingState = PingStates::Init;

    void OnEnable() override;

    Task CoPingServer();
    static Task CoCheckPing(std::string address, std::function<void(PingStates)> updateState);
    std::string GetEncodedState() const;

private:
    Task CoPingAutomatically();

    std::string m_lastPingState; // the code that was logged last
    Running m_automaticPings;

    BOOST_DESCRIBE_CLASS(NetworkStatus, (Kesmar::Behaviour), (RunPingAutomatically, RunDiagnosticPings), (), ())
};

} // namespace Dunmere
