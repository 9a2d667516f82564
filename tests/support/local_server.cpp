/*
 * Serves connections on the loopback address from a thread of its own. The constructor asks for
 * the port before it starts the thread, so address() works at once. For each connection run()
 * reads one request, sends what m_answer returns and closes, until the destructor's shutdown makes
 * accept fail.
 */
#include "support/local_server.h"

#include <arpa/inet.h>
#include <cstdlib>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

LocalServer::LocalServer(Answer answer) : m_answer(std::move(answer)), m_socket(::socket(AF_INET, SOCK_STREAM, 0)) {
    // The port stays 0, so bind picks a free one and getsockname tells which.
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof place;
    ::bind(m_socket, reinterpret_cast<sockaddr*>(&place), size);
    ::getsockname(m_socket, reinterpret_cast<sockaddr*>(&place), &size);
    m_port = ntohs(place.sin_port);
    ::listen(m_socket, 8);
    m_thread = std::thread([this] { run(); });
}

LocalServer::~LocalServer() {
    ::shutdown(m_socket, SHUT_RDWR); // wakes the thread
    // Joined before the close, so that the thread cannot call accept on a number that already
    // belongs to another file.
    m_thread.join();
    ::close(m_socket);
}

std::string LocalServer::address(const std::string& scheme) const {
    return scheme + "://127.0.0.1:" + std::to_string(m_port);
}

void LocalServer::run() {
    for (int client; (client = ::accept(m_socket, nullptr, nullptr)) >= 0; ::close(client)) {
        std::string request;
        const auto isComplete = [&] {
            // A TLS handshake starts with byte 22, below 'A', which is 65. Waiting for a blank
            // line would then hang.
            if (!request.empty() && request[0] < 'A') return true; // no text: somebody expects TLS
            const std::size_t headers = request.find("\r\n\r\n");
            if (headers == request.npos) return false;
            // With the blank line at 100 and a length of 20, the request is complete at 100 + 4 +
            // 20 = 124 bytes. The 16 skips the name, colon and space.
            const std::size_t length = request.find("Content-Length: ");
            return length == request.npos ||
                   request.size() >= headers + 4 + std::strtoul(request.c_str() + length + 16, nullptr, 10);
        };
        char part[4096];
        for (ssize_t count; !isComplete() && (count = ::recv(client, part, sizeof part, 0)) > 0;) {
            request.append(part, std::size_t(count));
        }
        // Runs on the server's thread, so what the function shares with the test needs guarding.
        // It also gets a request that broke off.
        const std::string answer = m_answer(request);
        ::send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
    }
}
