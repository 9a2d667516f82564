/*
 * Sends WebRequests to a server in the same process and checks what arrives there and what comes
 * back. answer() notes the whole request in asked and looks its path up in answers, giving 404 for
 * an unknown one; a test fills answers, sends through finish() and then reads the request and
 * asked. The last part of TellsFailuresApart puts a function in the place of the network to
 * control when an answer comes.
 */
#include "engine/content/files.h"
#include "engine/web/web_request.h"
#include "support/local_server.h"
#include "support/test_app.h"

#include <gtest/gtest.h>
#include <mutex>

using namespace Engine;
using std::string;

namespace {

struct Web : testing::Test {
    TestApp app;
    // Guards asked and answers while the server calls answer(). The tests read and change both
    // without it, so they must do so while no request is under way.
    std::mutex lock;
    std::vector<string> asked;
    std::map<string, string> answers; // by path

    // Stands after lock, asked and answers, so that it is destroyed before the members its
    // callback uses.
    LocalServer server{[this](const string& request) { return answer(request); }};

    string answer(const string& request) {
        const std::lock_guard guard(lock);
        asked.push_back(request);
        // The path lies between the first two spaces: "GET /plain HTTP/1.1" gives "/plain".
        const string path = request.substr(request.find(' ') + 1);
        const auto found = answers.find(path.substr(0, path.find(' ')));
        return found == answers.end() ? "HTTP/1.1 404 Not here\r\nConnection: close\r\n\r\nnothing" : found->second;
    }
    // Each line of headers has to bring its own line end, since the empty line before the body
    // follows directly. No length is sent; the closing of the connection ends the body.
    static string ok(const string& body, const string& headers = {}) {
        return "HTTP/1.1 200 OK\r\nConnection: close\r\n" + headers + "\r\n" + body;
    }
    static string to(const string& address) {
        return "HTTP/1.1 302 Found\r\nConnection: close\r\nLocation: " + address + "\r\n\r\nelsewhere";
    }
    // A path with a leading slash goes to the local server; other text is taken as the address as
    // it stands.
    std::shared_ptr<WebRequest> make(const string& path, const string& method = "GET", const string& body = {}) {
        return std::make_shared<WebRequest>(method, path.starts_with("/") ? server.address() + path : path, body);
    }
    // Holds for failures too: a request is never done right after send(), and one step of the app
    // completes it with progress 1.
    void finish(const std::shared_ptr<WebRequest>& request) {
        request->send();
        EXPECT_FALSE(request->isDone());
        app.step();
        EXPECT_TRUE(request->isDone());
        EXPECT_EQ(request->progress(), 1);
    }
};

// The length is given because the bytes contain zeros, at the first of which the string would
// otherwise end.
const string Zipped(
    "\x1f\x8b\x08\x00\x00\x00\x00\x00\x02\x03\x4b\x49\x4d\xce\x4f\x49\x4d\x01\x00\xf6\x9a\xf0\x1a\x07\x00\x00\x00", 27);

} // namespace

TEST_F(Web, SendsWhatItIsGiven) {
    answers = {{"/plain", ok("text", "X-Total-Count: 12\r\n")}, {"/zipped", ok(Zipped, "Content-Encoding: gzip\r\n")}};
    const auto post = make("/plain", "POST", string("a\0b", 3));
    post->setHeader("Second", "2");
    post->setHeader("First", "1");
    // Header names are compared without regard to case, so this replaces the "2" but keeps the
    // place and spelling of the first call: "Second: 3" goes out before "First: 1".
    post->setHeader("second", "3");
    finish(post);
    EXPECT_EQ(post->status(), 200);
    EXPECT_EQ(post->error(), "");
    EXPECT_EQ(post->answer(), "text");
    EXPECT_EQ(post->answerHeader("x-total-count"), "12");
    EXPECT_EQ(post->answerHeader("missing"), "");
    EXPECT_TRUE(asked[0].starts_with("POST /plain HTTP/1.1\r\n"));
    EXPECT_NE(asked[0].find("Second: 3\r\nFirst: 1\r\n"), string::npos);
    EXPECT_EQ(asked[0].find("Content-Type"), string::npos);
    // Seven bytes: four for the two line ends and three for the body, whose zero must not cut it
    // off.
    EXPECT_TRUE(asked[0].ends_with(string("\r\n\r\na\0b", 7)));

    for (const char* method : {"PUT", "DELETE"}) {
        finish(make("/plain", method, "body"));
        EXPECT_TRUE(asked.back().starts_with(method));
        EXPECT_TRUE(asked.back().ends_with("\r\n\r\nbody"));
    }

    // An answer is decoded also when the caller asks for the coding.
    for (const char* coding : {"", "gzip"}) {
        const auto zipped = make("/zipped");
        if (*coding) zipped->setHeader("Accept-Encoding", coding);
        finish(zipped);
        EXPECT_EQ(zipped->answer(), "decoded");
        EXPECT_NE(asked.back().find("Accept-Encoding: "), string::npos);
    }

    const auto missing = make("/missing");
    finish(missing);
    // A refusal gives its status line as the error and still keeps the body.
    EXPECT_EQ(missing->status(), 404);
    EXPECT_EQ(missing->error(), "HTTP/1.1 404 Not here");
    EXPECT_EQ(missing->answer(), "nothing");

    const auto tool = make("/plain");
    // Comes back with the answer there, without a step of the app.
    tool->sendAndWait([] {});
    EXPECT_EQ(tool->answer(), "text");
}

TEST_F(Web, FollowsNobodyAnywhere) {
    // Shares answer() and with it asked and answers, so the hops between both servers appear in
    // one list.
    LocalServer other([this](const string& request) { return answer(request); });
    answers = {{"/here", to("/plain")},
               {"/plain", ok("text")},
               {"/round", to("/round")},
               {"/away", to(other.address() + "/plain")},
               {"/out", to("http://example.com/")}};
    const auto ask = [&](const char* path) {
        const auto request = make(path, "POST", "body");
        request->setHeader("Token", "secret");
        // Cleared for each request, so asked[0] is the first question and asked[1] the one after
        // the redirection.
        asked.clear();
        finish(request);
        return request;
    };
    EXPECT_EQ(ask("/here")->answer(), "text");
    // The POST goes on as a GET after a 302, and its header goes along because the server is the
    // same.
    EXPECT_TRUE(asked[1].starts_with("GET /plain"));
    EXPECT_NE(asked[1].find("secret"), string::npos);
    EXPECT_EQ(ask("/away")->answer(), "text");
    EXPECT_EQ(asked[1].find("secret"), string::npos); // stays with the one whom it was meant for
    EXPECT_EQ(ask("/round")->error(), "Too many redirections");
    // The first request and five redirections; the sixth redirection is not followed.
    EXPECT_EQ(asked.size(), 6u);
    EXPECT_NE(ask("/out")->error(), "");
    EXPECT_NE(ask("http://example.com/")->error(), "");
    EXPECT_NE(ask("file:///etc/passwd")->error(), "");
    // The line break would let one value begin another header, so it is refused before anything is
    // sent.
    EXPECT_THROW(make("/here")->setHeader("Name", "a\r\nOther: b"), std::invalid_argument);
}

TEST_F(Web, NoProxyComesBetweenItAndThisDevice) {
    answers["/own"] = ok("direct");
    const LocalServer proxy([](const string&) { return ok("overheard"); });
    setenv("http_proxy", proxy.address().c_str(), 1);
    // An exception set on the machine would keep the proxy out by itself and make the test prove
    // nothing.
    unsetenv("no_proxy");
    unsetenv("NO_PROXY");
    const auto request = make("/own");
    finish(request);
    // Taken back before the comparison, so that later tests in this process do not see it.
    unsetenv("http_proxy");
    EXPECT_EQ(request->answer(), "direct");
}

TEST_F(Web, TellsFailuresApart) {
    answers = {{"/long", ok(string(5000, 'x'))}};
    // The server speaks plain HTTP, so the handshake fails, which has a status of its own, unlike
    // the 0 of a server that can not be reached.
    const auto unsafe = make(server.address("https"));
    finish(unsafe);
    EXPECT_EQ(unsafe->status(), WebRequest::NotSecure);
    EXPECT_EQ(unsafe->error(), "Unable to complete SSL connection");

    const auto nobody = make("http://127.0.0.1:1/");
    finish(nobody);
    EXPECT_EQ(nobody->status(), 0);
    EXPECT_NE(nobody->error(), "");

    const string file = Folders::temporaryCache() + "/long";
    for (const bool inFile : {false, true}) {
        // The body has 5000 bytes, so the limit itself is still allowed and one less is not. An
        // answer that is too long leaves neither text nor file, and one that goes into a file
        // leaves answer() empty. The case that writes the file comes last, as the others expect
        // none.
        for (const std::size_t limit : {4999, 5000}) {
            const auto request = make("/long");
            request->maxAnswer = limit;
            if (inFile) request->file = file;
            finish(request);
            EXPECT_EQ(request->error().empty(), limit == 5000);
            EXPECT_EQ(request->answer().size(), limit == 5000 && !inFile ? 5000u : 0u);
            EXPECT_EQ(Files::exists(file), limit == 5000 && inFile);
        }
    }
    // The finished file alone, with no half-written one beside it.
    EXPECT_EQ(Files::list(Folders::temporaryCache()).size(), 1u);

    int questions = 0;
    WebRequest::setServer([&](const WebRequest& request) -> std::optional<WebAnswer> {
        // nullopt means not yet, and the request is asked about again. Questions about other
        // addresses are not counted, so "slow" is answered at its third and the others wait for
        // ever.
        if (request.address != "slow" || ++questions < 3) return std::nullopt;
        return WebAnswer{.status = 500, .error = request.address};
    });
    const auto slow = make("slow"), late = make("late"), aborted = make("aborted");
    slow->send();
    app.run(0.2f);
    EXPECT_EQ(slow->error(), "slow");
    late->timeout = 0.5f;
    late->send();
    aborted->send();
    app.step();
    // Takes effect at the next step, so isDone() is still false right after it.
    aborted->abort();
    EXPECT_FALSE(aborted->isDone());
    app.step();
    EXPECT_EQ(aborted->error(), "Request aborted");
    EXPECT_FALSE(late->isDone());
    // The steps before have used up part of the 0.5 s, so this run reaches the timeout, which ends
    // in the same error as abort().
    app.run(0.5f);
    EXPECT_EQ(late->error(), "Request aborted");
    EXPECT_EQ(late->status(), 0);
}
