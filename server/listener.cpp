#include "server/listener.h"

#include "server/responder.h"

#include <httplib.h>

namespace Server {

constexpr const char* Loopback = "127.0.0.1";

Listener::Listener(Responder& responder, int port) : m_http(std::make_unique<httplib::Server>()) {
    // Left to itself, the library lets a second server share the port, holds small answers back for 40 ms, takes bodies
    // of any size, and waits for idle connections when it is to stop.
    m_http->set_socket_options([](socket_t socket) {
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    m_http->set_tcp_nodelay(true);
    m_http->set_payload_max_length(16u << 20);
    m_http->set_keep_alive_max_count(1);
    m_http->set_keep_alive_timeout(1);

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
    m_address = std::string("http://") + Loopback + ":" + std::to_string(port);
    m_thread = std::thread([this] { m_http->listen_after_bind(); });
    while (!m_http->is_running()) std::this_thread::yield(); // until then it could not be stopped
}

Listener::~Listener() {
    m_http->stop();
    m_thread.join();
}

} // namespace Server
