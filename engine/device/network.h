#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

enum class Reachability { None, Carrier, LocalNetwork };

// Whether the device has a way out. That does not promise that anybody answers.
class Network {
public:
    // A run without a window is on a local network until a test says otherwise.
    static Reachability reachability();
    static bool isReachable() { return reachability() != Reachability::None; }

    // The address of the app's server. One on this device itself is reached without any network.
    static void setServerAddress(std::string_view address);

    static void setReachability(std::optional<Reachability> reachability); // for tests; none: as it is
};

// One echo to a host name or an IPv4 address. It is never done when nobody answers, when the address is empty or
// unknown, or where the system forbids echoes: the caller decides how long to wait.
class Ping {
public:
    explicit Ping(std::string address);
    ~Ping();
    Ping(const Ping&) = delete;

    bool isDone();
    int time() const { return m_time; } // there and back in milliseconds; -1 until it is done

    // For tests, in place of the network: the milliseconds of the answer, or none for silence.
    using Script = std::function<std::optional<int>(const std::string& address)>;
    static void setScript(Script script);

private:
    class Echo;
    std::unique_ptr<Echo> m_echo;
    std::optional<int> m_scripted;
    const double m_start;
    int m_time = -1;
};

} // namespace Engine
