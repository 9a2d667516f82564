/*
 * Tells how the device is connected and times echoes to a host. `Network` goes through the
 * interfaces of the system and keeps the finding for a second, unless a script or a local server
 * decides first. `Ping` moves only when `isDone` is called: that call picks up the finished name
 * lookup, sends the echo and later reads the reply, without waiting at any step.
 */
#include "engine/device/network.h"

#include "engine/device/outside.h"
#include "engine/loop/background.h"
#include "engine/loop/per_run.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <ifaddrs.h>
#include <net/if.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/ip_icmp.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Engine {

namespace {
struct NetworkState {
    std::optional<Reachability> scripted;
    bool hasLocalServer = false;
    Reachability found = Reachability::None;
    double foundUntil = -1; // it is asked in every frame, and looked up once a second
    Ping::Script pings;
};
PerRun<NetworkState> networkState;
} // namespace

static Reachability findReachability() {
    ifaddrs* first = nullptr;
    if (::getifaddrs(&first) != 0) return Reachability::None;
    Reachability best = Reachability::None;
    for (const ifaddrs* one = first; one; one = one->ifa_next) {
        const int family = one->ifa_addr ? one->ifa_addr->sa_family : AF_UNSPEC;
        // An interface may have no address at all, so the pointer is checked before the family is
        // read.
        if (family != AF_INET && family != AF_INET6) continue;
        if (!(one->ifa_flags & IFF_RUNNING) || (one->ifa_flags & IFF_LOOPBACK)) continue;
        const std::string_view name = one->ifa_name;
        const bool isModem = name.starts_with("rmnet") || name.starts_with("ww");
        // Relies on the order of the enum, None before Carrier before LocalNetwork: with "wlan0"
        // and "rmnet0" both running, the result is LocalNetwork.
        best = std::max(best, isModem ? Reachability::Carrier : Reachability::LocalNetwork);
    }
    ::freeifaddrs(first);
    return best;
}

Reachability Network::reachability() {
    NetworkState& network = *networkState;
    // The script comes first, so a test can take the network away even from a local server.
    if (network.scripted) return *network.scripted;
    if (network.hasLocalServer || !Outside::isReal()) return Reachability::LocalNetwork;
    if (Time::real() > network.foundUntil) {
        network.found = findReachability();
        network.foundUntil = Time::real() + 1;
    }
    return network.found;
}

void Network::setServerAddress(std::string_view address) {
    // The scheme has to go first, or its colon would end the host at "http".
    if (const std::size_t scheme = address.find("://"); scheme != address.npos) address.remove_prefix(scheme + 3);
    const std::string_view host = address.substr(0, address.find_first_of(":/"));
    // The IPv6 form is looked for in `address`, because `host` is cut at the first colon and holds
    // only "[".
    networkState->hasLocalServer = host == "127.0.0.1" || host == "localhost" || address.starts_with("[::1]");
}

void Network::setReachability(std::optional<Reachability> reachability) { networkState->scripted = reachability; }

// Looks the name up on another thread, sends the echo, and is asked for the answer without waiting.
class Ping::Echo {
public:
    // The work has its own copy of the address and calls a static function, so it does not touch
    // this object, which may be gone before the lookup ends.
    explicit Echo(std::string address) : m_lookUp(Background::run([address] { return lookUp(address); })) {}
    ~Echo() {
        if (m_socket >= 0) ::close(m_socket);
    }

    // The milliseconds that it took, as exact as the frames are.
    std::optional<int> answer() {
        if (m_lookUp && m_lookUp->isDone()) {
            if (const auto& host = m_lookUp->result()) send(*host);
            // Dropped after its one use, so the echo is sent once. After a failed lookup the
            // socket stays -1, and no answer ever comes.
            m_lookUp = nullptr;
        }
        icmphdr reply{};
        // The socket does not block: `recv` gives -1 while nothing has arrived, and the next call
        // tries again.
        if (m_socket < 0 || ::recv(m_socket, &reply, sizeof reply, 0) <= 0 || reply.type != ICMP_ECHOREPLY) return {};
        return int((Time::real() - m_sent) * 1000);
    }

private:
    static std::optional<sockaddr> lookUp(const std::string& address) {
        const addrinfo wanted{.ai_family = AF_INET};
        addrinfo* found = nullptr;
        if (::getaddrinfo(address.c_str(), nullptr, &wanted, &found) != 0) return std::nullopt;
        // Copied before the list is freed. An IPv4 address fits into a plain `sockaddr`, which is
        // why the lookup asks for that family alone.
        const sockaddr host = *found->ai_addr;
        ::freeaddrinfo(found);
        return host;
    }

    // This kind of socket needs no privileges, and the system fills in the id and the checksum.
    void send(const sockaddr& host) {
        m_socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, IPPROTO_ICMP);
        const icmphdr request{.type = ICMP_ECHO};
        if (m_socket >= 0) ::sendto(m_socket, &request, sizeof request, 0, &host, sizeof host);
        // Taken after the lookup, so the time for finding the name is not counted.
        m_sent = Time::real();
    }

    std::shared_ptr<Background::Work<std::optional<sockaddr>>> m_lookUp;
    int m_socket = -1;
    double m_sent = 0;
};

Ping::Ping(std::string address) : m_start(Time::real()) {
    if (networkState->pings) {
        m_scripted = networkState->pings(address);
    } else if (!address.empty()) {
        m_echo = std::make_unique<Echo>(std::move(address));
    }
}

// Stands here because `unique_ptr` needs the whole of `Echo` to delete it, and the header only
// declares that class.
Ping::~Ping() = default;

bool Ping::isDone() {
    // While there is no answer, -1 keeps `m_time` negative and the echo is asked again; once there
    // is a time, it stays.
    if (m_time < 0 && m_echo) m_time = m_echo->answer().value_or(-1);
    // A scripted 50 is done at the first call at least 0.05 seconds after the start, and the time
    // told is then exactly 50.
    if (m_scripted && (Time::real() - m_start) * 1000 >= *m_scripted) m_time = *m_scripted;
    return m_time >= 0;
}

void Ping::setScript(Script script) { networkState->pings = std::move(script); }

} // namespace Engine
