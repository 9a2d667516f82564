#pragma once

#include <atomic>
#include <functional>
#include <string>
#include <thread>

// Answers requests on a port of this device, one connection after the other.
class LocalServer {
public:
    using Answer = std::function<std::string(const std::string& request)>; // both with all headers
    explicit LocalServer(Answer answer);
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;

    std::string address(const std::string& scheme = "http") const;

private:
    void run();

    const Answer m_answer;
    int m_socket, m_port = 0;
    std::thread m_thread;
};
