#pragma once

#include "base/function_ref.h"
#include "engine/drawing/assets/texture.h"
#include "engine/loop/async_op.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Engine {

struct WebAnswer {
    int status = 0;
    std::string error, body;
    std::vector<std::pair<std::string, std::string>> headers;
};

// A request over HTTP and its answer.
//
//   const auto request = std::make_shared<WebRequest>("POST", address, body);
//   request->setHeader("Content-Type", "application/json");
//   request->send();
//   co_yield request;
//   if (request->status() == 200) use(request->answer());
//
// It runs while frames go on and is done at the beginning of one. Certificates are always checked, and without TLS it
// reaches only this device itself.
class WebRequest final : public AsyncOp, public std::enable_shared_from_this<WebRequest> {
public:
    WebRequest(std::string method, std::string address, std::string body = {});
    ~WebRequest() override;

    const std::string method, address, body;
    float timeout = 0;         // seconds until it is aborted; 0: never
    std::size_t maxAnswer = 0; // in bytes, a longer answer is an error; 0: 64 MiB, and 512 MiB into a file
    std::string file;          // takes the answer, when it is complete, in place of the memory

    // One of the same name is replaced. Throws std::invalid_argument, with the name, for one that cannot be sent.
    void setHeader(std::string_view name, std::string_view value);
    const std::vector<std::pair<std::string, std::string>>& headers() const { return m_headers; } // as they were set

    void send();
    void sendAndWait(Base::FunctionRef<void()> meanwhile); // for tools: comes back when it is done
    void abort();                                          // it is done with the next frame

    float downloadProgress() const { return m_downloaded; }
    float progress() const override { return (m_uploaded + m_downloaded) / 2; }

    // 0 when there was no answer; NotSecure when TLS failed, as it does while the device has a wrong date.
    static constexpr int NotSecure = -1;
    int status() const { return m_answer.status; }
    const std::string& error() const { return m_answer.error; } // none for an answer with a status below 400
    const std::string& answer() const { return m_answer.body; }
    std::string_view answerHeader(std::string_view name) const; // none when there is no such header
    Ref<Texture> texture() const;                               // of an answer that is a picture

    // Answers all requests in place of the network. One without an answer goes on and is asked about in each frame.
    using Server = std::function<std::optional<WebAnswer>(const WebRequest& request)>;
    static void setServer(Server server);

    static void step(); // the frame does it

private:
    class Transfer;
    class Transfers;
    static Transfers& all(); // those that run with the frames
    void finish(WebAnswer answer);

    std::vector<std::pair<std::string, std::string>> m_headers;
    float m_uploaded = 0, m_downloaded = 0;
    double m_end = 0; // on the real clock: when it is aborted
    bool m_isAborted = false;
    std::unique_ptr<Transfer> m_transfer; // while it runs
    WebAnswer m_answer;
};

} // namespace Engine
