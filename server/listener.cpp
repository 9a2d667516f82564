#include "server/listener.h"

#include "server/responder.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cstring>
#include <httplib.h>
#include <limits>
#include <poll.h>
#include <sys/eventfd.h>

namespace Server {

constexpr const char* Loopback = "127.0.0.1";
constexpr std::size_t MostHeaders = 64u << 10, LongestBody = 16u << 20;
constexpr int MostConnections = 100; // at a time, each with a thread that mostly sleeps; as many more can wait

using namespace std::chrono_literals;

// One connection, with what the library has no limit for: how long a request takes in all, and how many headers it has.
class Connection : public httplib::Stream {
public:
    Connection(socket_t socket, int ending) : m_socket(socket), m_ending(ending) {}
    ~Connection() override {
        shutdown(m_socket, SHUT_RDWR);
        close(m_socket);
    }

    void EndHeaders() {
        m_headersLeft = std::numeric_limits<std::size_t>::max();
        m_deadline = Now() + 10s; // for the body, the work and the answer
    }

    bool is_readable() const override { return m_at < m_end || Wait(POLLIN); }
    bool is_writable() const override { return Wait(POLLOUT); }

    ssize_t read(char* to, std::size_t size) override {
        if (m_at == m_end) { // the library asks for headers byte by byte
            const ssize_t count = Wait(POLLIN) ? recv(m_socket, m_received.data(), m_received.size(), 0) : -1;
            if (count <= 0 || std::size_t(count) > m_headersLeft) return -1;
            m_headersLeft -= std::size_t(count);
            m_at = 0;
            m_end = std::size_t(count);
        }
        size = std::min(size, m_end - m_at);
        std::memcpy(to, &m_received[m_at], size);
        m_at += size;
        return ssize_t(size);
    }
    ssize_t write(const char* from, std::size_t size) override {
        return Wait(POLLOUT) ? send(m_socket, from, size, MSG_NOSIGNAL | MSG_DONTWAIT) : -1;
    }

    void get_remote_ip_and_port(std::string&, int&) const override {} // nobody asks who it is on this machine
    void get_local_ip_and_port(std::string&, int&) const override {}
    socket_t socket() const override { return m_socket; }

private:
    using Clock = std::chrono::steady_clock;
    static Clock::time_point Now() { return Clock::now(); }

    // False once the time is up, or the server ends.
    bool Wait(short events) const {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(m_deadline - Now());
        std::array<pollfd, 2> watched{{{m_socket, events, 0}, {m_ending, POLLIN, 0}}};
        return left > 0ms && poll(watched.data(), watched.size(), int(left.count())) > 0 && watched[1].revents == 0;
    }

    const socket_t m_socket;
    const int m_ending;
    Clock::time_point m_deadline = Now() + 5s; // a client may be busy between connecting and asking
    std::size_t m_headersLeft = MostHeaders;
    std::array<char, 16384> m_received;
    std::size_t m_at = 0, m_end = 0;
};

class Listener::Http : public httplib::Server {
public:
    Http() {
        new_task_queue = [] { return new httplib::ThreadPool(MostConnections); };
    }
    ~Http() override { close(m_ending); }

    // Once a port is bound. The library lets 5 wait, and whoever finds no place asks again after a second.
    void LetClientsWait() { ::listen(svr_sock_, MostConnections); }

    void End() {
        eventfd_write(m_ending, 1);
        stop();
    }

private:
    bool process_and_close_socket(socket_t socket) override {
        Connection connection(socket, m_ending);
        bool isClosed = false;
        return process_request(connection, true, isClosed, [&](httplib::Request& asked) {
            connection.EndHeaders();
            asked.ranges.clear(); // each would be answered with a copy
        });
    }

    const int m_ending = eventfd(0, EFD_CLOEXEC);
};

// Bodies that the library would read or unpack without a limit. The game announces the length of each.
static int Refusal(const httplib::Request& asked) {
    const bool hasBody = asked.method != "GET";
    if (asked.has_header("Transfer-Encoding") || (hasBody && !asked.has_header("Content-Length"))) return 411;
    return asked.has_header("Content-Encoding") ? 415 : 0;
}

Listener::Listener(Responder& responder, int port) : m_http(std::make_unique<Http>()) {
    // Left to itself, the library lets a second server share the port, holds small answers back for 40 ms, and takes
    // bodies of any size.
    m_http->set_socket_options([](socket_t socket) {
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    m_http->set_tcp_nodelay(true);
    m_http->set_payload_max_length(LongestBody);
    m_http->set_pre_routing_handler([](const httplib::Request& asked, httplib::Response& response) {
        const int refusal = Refusal(asked);
        if (refusal == 0) return httplib::Server::HandlerResponse::Unhandled;
        response.status = refusal;
        return httplib::Server::HandlerResponse::Handled;
    });

    const auto respond = [this, &responder](const httplib::Request& asked, httplib::Response& response) {
        const std::lock_guard turn(m_oneAtATime);
        Answer answer = responder.Respond({.method = asked.method,
                                           .origin = m_address,
                                           .target = asked.target,
                                           .accessToken = asked.get_header_value(Wire::AccessTokenHeader),
                                           .signature = asked.get_header_value(Wire::SignatureHeader),
                                           .body = asked.body});
        response.status = answer.status;
        response.body = std::move(answer.body);
        // The library would compress JSON, which takes longer than loopback needs to carry it, but knows only the bare
        // type.
        const bool isJson = answer.contentType == "application/json";
        response.set_header("Content-Type", isJson ? "application/json; charset=utf-8" : answer.contentType);
    };
    m_http->Get(".{0,1000}", respond).Post(".{0,1000}", respond); // matching a path takes stack by its length

    if (port == 0 || !m_http->bind_to_port(Loopback, port)) port = m_http->bind_to_any_port(Loopback);
    if (port <= 0) throw std::runtime_error("No port can be opened");
    m_http->LetClientsWait();
    m_address = std::string("http://") + Loopback + ":" + std::to_string(port);
    m_thread = std::thread([this] { m_http->listen_after_bind(); });
    while (!m_http->is_running()) std::this_thread::yield(); // until then it could not be stopped
}

Listener::~Listener() {
    m_http->End();
    m_thread.join();
}

} // namespace Server
