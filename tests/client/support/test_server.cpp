/*
 * Answers the game's web requests inside the test process: a real server responder stands in for
 * the network, and faults are laid over what it says. connect() starts the responder and installs
 * the handler through which each request reaches poll(). The first poll of a request works out its
 * whole answer in take() and stamps it with a due time, and later polls wait for that time. Rules,
 * recorded requests and the log outlast a new connect(), while pending answers do not.
 */
#include "client/support/test_server.h"

#include "client/online/backend/server_settings.h"
#include "core/wire/inbox.h"
#include "damage.h"
#include "engine/content/files.h"
#include "engine/device/network.h"
#include "engine/loop/time.h"
#include "server/inbox.h"

#include <algorithm>
#include <filesystem>

using Engine::WebAnswer;
using Engine::WebRequest;

static WebAnswer noAnswer() { return {.error = "Couldn't connect to server"}; }

static WebAnswer answerWith(int status, std::string body) {
    return {
        .status = status, .error = status < 400 ? "" : "HTTP/1.1 " + std::to_string(status), .body = std::move(body)};
}

TestServer::Fault TestServer::gone() { return {.arrives = false}; }
// The due time becomes infinite, so poll() never hands out an answer. Giving up is left to the
// side that asks.
TestServer::Fault TestServer::silent() { return {.arrives = false, .delay = std::numeric_limits<double>::infinity()}; }

// The request does not reach the responder, so the server's state stays as it was. The change then
// overwrites the failed connection that take() starts from.
TestServer::Fault TestServer::answer(int status, std::string body) {
    return {.arrives = false, .change = [=](WebAnswer& answer) { answer = answerWith(status, body); }};
}

// The request still arrives, so the responder does its work before the answer is replaced. The
// client sees the same as with gone(), but the server's state may have moved on.
TestServer::Fault TestServer::lostAnswer() {
    return changed([](WebAnswer& answer) { answer = noAnswer(); });
}

TestServer::Fault TestServer::lying(unsigned seed) {
    // take() copies the fault for each request. The generator is shared by those copies, as one
    // held by value would restart from the same state and repeat its draws.
    return changed([random = std::make_shared<std::mt19937>(seed)](WebAnswer& answer) {
        constexpr int Statuses[] = {204, 400, 401, 403, 404, 409, 410, 500, 503};
        // Of 15 outcomes, 0 drops the answer, 1 changes its status and 2 to 4 damage its body.
        // That makes 5 in 15, and the other ten leave the answer alone.
        const auto choice = (*random)() % 15;
        if (choice == 0) answer = noAnswer();
        if (choice == 1) answer = answerWith(Statuses[(*random)() % std::size(Statuses)], answer.body);
        if (choice >= 2 && choice <= 4) answer.body = DamagedJson(answer.body, *random);
    });
}

TestServer::TestServer(bool allowsCheats, const std::vector<std::string>& letters) : m_allowsCheats(allowsCheats) {
    std::filesystem::create_directories(m_delivered);
    // Each file gets its own link in a folder of the test, so deliver() can replace a single name
    // without touching the build.
    for (const auto& file : std::filesystem::directory_iterator(InBuild("delivered"))) {
        std::filesystem::create_symlink(file.path(), m_delivered + "/" + file.path().filename().string());
    }
    if (!letters.empty()) keepLetters(letters);
}

void TestServer::keepLetters(const std::vector<std::string>& names) {
    // From here on m_data names a copy, because the inbox file is rewritten below and the build's
    // content must stay whole.
    m_data = m_folder.path() + "/data";
    std::filesystem::copy(InBuild("content/server"), m_data, std::filesystem::copy_options::recursive);
    const std::string file = m_data + "/inbox.json";
    auto mail = Base::fromJson<Server::Inbox::Content>(Engine::Files::read(file).value());
    // Only letters whose name is in the list stay. A feed that loses all its messages remains as
    // an empty feed, and a name that matches no letter is ignored.
    const auto isOther = [&](const auto& letter) { return std::ranges::find(names, letter.name) == names.end(); };
    std::erase_if(mail.direct, isOther);
    for (auto& feed : mail.feeds) std::erase_if(feed.messages, isOther);
    Engine::Files::write(file, Base::toJson(mail));
}

void TestServer::connect(bool deliversMail) {
    m_deliversMail = deliversMail;
    Dunmere::ServerSettings::UseLocalServer(Address);
    const auto client = Dunmere::ServerSettings::Of(BuildInfo::Environment::Local);
    m_pending.clear();
    // emplace() destroys an earlier responder before it builds the next, so two never share the
    // state folder. References taken from responder() before this are no longer valid.
    m_responder.emplace(Server::Options{.stateFolder = m_folder.path(),
                                        .deliveredFolder = m_delivered,
                                        .dataFolder = m_data,
                                        .clientId = client.clientId,
                                        .clientSecret = client.clientSecret,
                                        .allowsCheats = m_allowsCheats,
                                        .log = [this](const std::string& line) { m_log.push_back(line); }});
    WebRequest::setServer([self = std::weak_ptr(m_self)](const WebRequest& request) {
        const auto server = self.lock();
        return server ? (*server)->poll(request) : noAnswer();
    });
}

void TestServer::spoilLine(int ways, const std::function<int(int)>& below) {
    // A draw from 0 up to ways - 1 picks the case. With ways = 3 only the first three can happen;
    // with ways = 10 the draws 6 to 9 match no case and leave the line good.
    switch (below(ways)) {
    case 0:
        return fail("", late(0.5));
    case 1:
        // The order matters, since the newer rule is found first: mail takes 15 seconds and the
        // rest 3.
        fail("", late(3));
        return fail("inbox/messages", late(15));
    case 2:
        return fail("", gone());
    case 3:
        return fail("", lostAnswer(), 1 + below(3));
    case 4:
        return fail("", answer(500), 1 + below(3));
    // This changes the device's reachability and adds no rule, so heal() does not undo it.
    case 5:
        return Engine::Network::setReachability(Engine::Reachability::None);
    }
}

void TestServer::fail(std::string text, Fault fault, int times) {
    // take() uses the first rule that matches, hence the insertion at the front. A used-up rule
    // stays with times at 0 and is skipped, which lets an older one through: after late(3) for
    // everything and then gone() once, the first request is lost and the second takes 3 seconds.
    m_rules.insert(m_rules.begin(), {std::move(text), std::move(fault), times});
}

void TestServer::deliver(const std::string& name, const std::optional<std::string>& bytes) {
    // The name may be a link into the build folder, and writing through it would change the
    // build's own file.
    std::filesystem::remove(m_delivered + "/" + name);
    if (bytes) Engine::Files::write(m_delivered + "/" + name, *bytes);
}

std::string TestServer::delivered(const std::string& name) const {
    return Engine::Files::read(m_delivered + "/" + name).value();
}

int TestServer::count(std::string_view text) const {
    return int(
        std::ranges::count_if(m_requests, [&](const Seen& seen) { return seen.address.find(text) != text.npos; }));
}

std::optional<WebAnswer> TestServer::poll(const WebRequest& request) {
    // The key compares ownership instead of addresses, so it stays valid after the request has
    // died, and a new request in the same memory is not taken for the old one.
    auto pending = m_pending.find(request.weak_from_this());
    // take() must run once per request. Otherwise each poll would record it again, use up the rule
    // and repeat the server's work.
    if (pending == m_pending.end()) pending = m_pending.emplace(request.weak_from_this(), take(request)).first;
    if (Engine::Time::real() < pending->second.due) return std::nullopt;
    return m_pending.extract(pending).mapped().answer;
}

TestServer::Pending TestServer::take(const WebRequest& request) {
    m_requests.push_back({request.method, request.address, request.body});
    const auto rule = std::ranges::find_if(
        m_rules, [&](const Rule& one) { return one.times > 0 && request.address.find(one.text) != std::string::npos; });
    Fault fault;
    if (rule != m_rules.end()) {
        --rule->times;
        fault = rule->fault;
    }
    // The server works at once even when the answer is late. A delay only holds back what the
    // client learns, not the change of state.
    WebAnswer answer = fault.arrives ? forward(request) : noAnswer();
    if (fault.change) fault.change(answer);
    return {std::move(answer), Engine::Time::real() + fault.delay};
}

WebAnswer TestServer::forward(const WebRequest& request) {
    const std::string_view origin = Address;
    // Requests to other hosts fail like a dead connection, so nothing leaves the test.
    if (!request.address.starts_with(origin)) return noAnswer();
    if (!m_deliversMail && request.address.ends_with(Core::Wire::GetMail::Path)) return answerWith(200, "{}");
    const auto header = [&](const char* name) {
        const auto found = std::ranges::find(request.headers(), name, &std::pair<std::string, std::string>::first);
        return found != request.headers().end() ? found->second : "";
    };
    Server::Answer answer = m_responder->Respond({.method = request.method,
                                                  .origin = Address,
                                                  .target = request.address.substr(origin.size()),
                                                  .accessToken = header(Core::Wire::AccessTokenHeader),
                                                  .signature = header(Core::Wire::SignatureHeader),
                                                  .body = request.body});
    return answerWith(answer.status, std::move(answer.body));
}
