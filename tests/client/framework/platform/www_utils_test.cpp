/*
 * Builds requests from objects and reads answers back, with a function in place of the server, so
 * no network is needed.
 */
#include "client/framework/platform/www_utils.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;
using Engine::WebRequest;

namespace {
struct Prize {
    std::string name;
    int count = 1;
};
BOOST_DESCRIBE_STRUCT(Prize, (), (name, count))
} // namespace

TEST(WebRequests, AreMadeFromObjects) {
    Engine::TestApp app;
    // The Content-Type given here is the one the request ends up with.
    const auto request = WWWUtils::PostJson("https://a/b", Prize{"coin", 2}, {{"X", "1"}, {"Content-Type", "text/x"}});
    EXPECT_EQ(request->method + " " + request->body, R"(POST {"name":"coin","count":2})");
    WWWUtils::SetCookies(*request, {{"b", 1}, {"a", "2"}});
    const WWWUtils::Headers headers{{"Content-Type", "text/x"}, {"X", "1"}, {"Cookie", "b=1;a=2"}};
    EXPECT_EQ(request->headers(), headers);
    // A line break in a value would start another header, so it is refused.
    EXPECT_THROW(WWWUtils::SetCookies(*request, {{"a", "1\r\nX: 2"}}), std::invalid_argument);
    EXPECT_EQ(WWWUtils::DeleteJson("https://a/b", Prize())->method, "DELETE");

    std::string answer = R"({"name": "gem"})";
    // Captures answer by reference, so later requests get whatever it holds by then.
    WebRequest::setServer([&](const WebRequest&) { return Engine::WebAnswer{.status = 200, .body = answer}; });
    const auto ask = [&] {
        const auto get = WWWUtils::Get("https://a/b");
        get->send();
        app.step();
        return get;
    };
    EXPECT_EQ(WWWUtils::DeserializeJsonResponse<Prize>(*ask())->name, "gem");
    EXPECT_EQ(WWWUtils::DeserializeJsonResponse(*ask())->root()["name"].text(), "gem");
    // The first is no JSON at all and the second is valid JSON without content; both ways of
    // reading give nothing for either.
    for (const char* nothing : {"<html>", "null"}) {
        answer = nothing;
        EXPECT_FALSE(WWWUtils::DeserializeJsonResponse<Prize>(*ask()) || WWWUtils::DeserializeJsonResponse(*ask()));
    }
}
