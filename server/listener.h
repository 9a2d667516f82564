#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <thread>

namespace Server {

class Responder;

// Puts a responder on a port of 127.0.0.1, for as long as it lives.
class Listener {
public:
    Listener(Responder& responder, int port); // takes a free port when that one is taken, or 0
    ~Listener();

    const std::string& Address() const { return m_address; }

private:
    class Http;

    const std::unique_ptr<Http> m_http;
    std::string m_address;
    std::mutex m_oneAtATime;
    std::thread m_thread;
};

} // namespace Server
