#pragma once

#include "client/common.h"
#include "client/data/bundles/velcor_wrapper_interface.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/framework/platform/json_processor.h"
#include "client/online/sync/server_request.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Kesmar::Networking {

// The one way to the game server. It adds the headers and the access token, sends again where a fresh token or the
// player's patience may help, and decodes the answer off the main thread. Its policy and the backend's wrapper are
// components of its own object.
class ServerRequestManager : public SingletonBehaviour<ServerRequestManager, SingletonScopeGame> {
public:
    template<class T> using Callback = std::function<void(ServerRequestStatus, std::shared_ptr<const T> answer)>;

    void OnAwake() override;

    // Calls back once, in a later frame, and with an answer only on success. It does not call back when the host has
    // gone, after an abort, or when the session restarts for a better token. An answer that is not sound counts as
    // one that cannot be decoded.
    template<class T>
    Running Send(ServerRequest request, Callback<T> callback, std::function<bool(const T&)> isSound = {});

    void AbortAllRequests();
    void PrintRequests() const;

    const std::vector<std::shared_ptr<ServerRequest>>& RequestsInProgress() const { return m_requestsInProgress; }
    ServerRequestStatus LastRequestStatus() const { return m_lastRequestStatus; }
    std::int64_t LastResponseCode() const { return m_lastResponseCode; }

private:
    using Answer = std::shared_ptr<const void>;
    using Token = IVelcorWrapper::Token;

    // The caller's side of a send, without the type of its answer.
    struct Receiver {
        std::function<void(std::string text, std::function<void(Answer)> decoded)> decode;
        std::function<void(ServerRequestStatus, Answer)> callback;
    };
    class InProgress;
    enum class Verdict { Deliver, Repeat, Unauthorized, NoConnection, WrongDeviceTime }; // on an answer

    void appPaused(bool paused) override;

    Running Start(ServerRequest request, Receiver receiver);
    Task CoSend(std::shared_ptr<ServerRequest> request, Receiver receiver);
    Task CoGetAccessToken(std::function<void(Token)> callback, bool force);
    Task CoProcessResult(std::shared_ptr<ServerRequest> request, Receiver receiver);

    void SendAttempt(ServerRequest& request, const std::string& token);
    bool IsUnauthorized(const Engine::WebRequest& webRequest) const;
    bool ShouldRetry(int attemptsLeft, const Engine::WebRequest& webRequest) const;
    Verdict Judge(const ServerRequest& request, int attemptsLeft) const;
    void GiveUpUnauthorized(const ServerRequest& request, const Receiver& receiver, InProgress& inProgress);
    Running TellPlayer(const ServerRequest& request, Verdict verdict); // none when there is nothing to tell
    std::string ErrorMessage(const Engine::WebRequest& webRequest) const;
    void Report(const Receiver& receiver, ServerRequestStatus status, Answer answer = {});

    Ref<IServerRequestPolicy> m_policy;
    Ref<IVelcorWrapper> m_velcor;
    std::vector<std::shared_ptr<ServerRequest>> m_requestsInProgress; // in the order of their start
    ServerRequestStatus m_lastRequestStatus = ServerRequestStatus::Success;
    std::int64_t m_lastResponseCode = 0;
    bool m_failAllRequestResponses = false; // for developers

    BOOST_DESCRIBE_CLASS(ServerRequestManager, (Behaviour), (), (), (m_failAllRequestResponses))
};

template<class T>
Running ServerRequestManager::Send(ServerRequest request, Callback<T> callback, std::function<bool(const T&)> isSound) {
    const auto decode = [isSound](std::string text, std::function<void(Answer)> decoded) {
        JsonProcessor::Instance()->Deserialize<T>(std::move(text), [=](std::unique_ptr<T> answer) {
            if (answer && isSound && !isSound(*answer)) answer = nullptr;
            decoded(std::move(answer));
        });
    };
    const auto report = [callback](ServerRequestStatus status, Answer answer) {
        if (callback) callback(status, std::static_pointer_cast<const T>(std::move(answer)));
    };
    return Start(std::move(request), {decode, report});
}

} // namespace Kesmar::Networking

namespace Dunmere {
using Kesmar::Networking::ServerRequestManager;
}
