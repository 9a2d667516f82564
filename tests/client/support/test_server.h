#pragma once

#include "build_folder.h"
#include "engine/web/web_request.h"
#include "server/responder.h"
#include "support/test_folder.h"

#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The real server in place of the network, on the time of the test. It outlives runs of the engine, so the game can be
// started again, or on another device, against the same state.
//
//   TestServer server;
//   TestApp app({.types = clientTypes});
//   server.connect(); // before the first scene
//   server.fail("operation/apply", TestServer::lostAnswer(), 1);
class TestServer {
public:
    static constexpr const char* Address = "http://127.0.0.1:9000";
    static constexpr int Always = std::numeric_limits<int>::max();

    // What goes wrong with a request on its way there or back.
    struct Fault {
        bool arrives = true;
        double delay = 0; // of the answer, in real seconds
        std::function<void(Engine::WebAnswer&)> change;
    };
    static Fault gone();                                    // nobody listens
    static Fault silent();                                  // until the time-out
    static Fault answer(int status, std::string body = {}); // by somebody else
    static Fault lostAnswer();                              // the server has done its work
    static Fault late(double seconds) { return {.delay = seconds}; }
    static Fault changed(std::function<void(Engine::WebAnswer&)> change) { return {.change = std::move(change)}; }
    static Fault lying(unsigned seed); // one answer in three is dropped, has another status, or is damaged

    struct Seen {
        std::string method, address, body;
    };

    // Of the build's letters it has the named ones, or all.
    explicit TestServer(bool allowsCheats = false, const std::vector<std::string>& letters = {});

    // Makes the present run one of the environment Local, with this server, which is started anew. Without mail every
    // inbox is empty, so that no letter gets in the way of a test about something else.
    void connect(bool deliversMail = true);

    // For the next requests whose address contains the text. Of several faults the newest counts.
    void fail(std::string text, Fault fault, int times = Always);
    void heal() { m_rules.clear(); }

    // Makes the line bad in one of the first ways: two are slow, the next ones lose or refuse. From the seventh on it
    // is good.
    void spoilLine(int ways, const std::function<int(int)>& below);

    void deliver(const std::string& name,
                 const std::optional<std::string>& bytes); // in place of the build's; none: no more
    std::string delivered(const std::string& name) const;

    Server::Responder& responder() { return *m_responder; }
    const std::vector<Seen>& requests() const { return m_requests; } // also those that did not arrive
    int count(std::string_view text = {}) const;                     // of those whose address contains it
    void forgetRequests() { m_requests.clear(); }
    const std::vector<std::string>& log() const { return m_log; } // the server's own: operations that failed

private:
    void keepLetters(const std::vector<std::string>& names);

    struct Rule {
        std::string text;
        Fault fault;
        int times;
    };
    struct Pending {
        Engine::WebAnswer answer;
        double due; // on the real clock
    };

    std::optional<Engine::WebAnswer> poll(const Engine::WebRequest& request);
    Pending take(const Engine::WebRequest& request);
    Engine::WebAnswer forward(const Engine::WebRequest& request);

    const TestFolder m_folder;
    const std::string m_delivered = m_folder.path() + "/delivered";
    std::string m_data = InBuild("content/server");
    const bool m_allowsCheats;
    bool m_deliversMail = true;
    std::optional<Server::Responder> m_responder;
    std::vector<Rule> m_rules;
    std::map<std::weak_ptr<const Engine::WebRequest>, Pending, std::owner_less<>> m_pending;
    std::vector<Seen> m_requests;
    std::vector<std::string> m_log;
    const std::shared_ptr<TestServer*> m_self = std::make_shared<TestServer*>(this); // the run may outlive it too
};
