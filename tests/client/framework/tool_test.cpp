/*
 * Checks several tools that share little: field markers on described structs, a component that
 * removes its object, web requests built from objects, and gzip streams. Prize serves both the
 * markers and the requests, since its description gives the field names for validation as well as
 * for JSON. Web answers come from a function set in the test, and a step of the app delivers them.
 */
#include "base/pack/error.h"
#include "client/framework/components/editor_only.h"
#include "client/framework/platform/www_utils.h"
#include "client/framework/support/field_markers.h"
#include "client/framework/support/gzip_stream_util.h"
#include "client/framework/type_table.h"
#include "support/test_app.h"

#include <gtest/gtest.h>
#include <sstream>

using namespace Kesmar;
using Dunmere::RegexAttribute;
using Engine::WebRequest;

namespace {

struct Prize {
    std::string name;
    int count = 1;
};
// Needed by the markers and the JSON alike; a field left out here would be unknown to both.
BOOST_DESCRIBE_STRUCT(Prize, (), (name, count))

struct Wheel : Prize {
    std::vector<Prize> prizes;
    std::shared_ptr<Prize> best;
    std::vector<std::string> notes;
};
BOOST_DESCRIBE_STRUCT(Wheel, (Prize), (prizes, best, notes))

} // namespace

// The names are plain text, so renaming a field means changing them here too.
template<> inline std::vector<FieldMarker> Kesmar::fieldMarkers<Prize>() {
    return {{"name", RegexAttribute("^[a-z]*$", "Small letters only")},
            {"name", SuppressWarningAttribute(Warnings::EngineUpdate)},
            {"count", RegexAttribute("^[1-9]$", "One digit")}};
}

TEST(FieldMarkers, TellWhatIsWrongInARecord) {
    // Passes as a whole: the names are small letters, the counts keep their default 1, and the
    // notes carry no rule.
    Wheel wheel{{"wheel"}, {{"coin"}, {"gem"}}, nullptr, {"Anything 1"}};
    EXPECT_TRUE(RegexAttribute::Validate(wheel).empty());
    wheel.prizes = {{"Gem 1"}, {"Gem 1"}};
    // The long name fits its pattern, as * sets no upper limit; the count of 10 does not.
    wheel.best = std::make_shared<Prize>(Prize{std::string(5000, 'a'), 10});
    const auto messages = RegexAttribute::Validate(wheel);
    EXPECT_EQ(messages.size(), 3);
    EXPECT_TRUE(messages.contains("[name] field has value as [Gem 1]. Small letters only.Pattern should be ^[a-z]*$"));
    EXPECT_TRUE(messages.contains("[count] field has value as [10]. One digit.Pattern should be ^[1-9]$"));

    EXPECT_TRUE(SuppressWarningAttribute::Suppresses<Wheel>("name", Warnings::EngineUpdate));
    // The count field has a pattern but no suppression, so even Any finds nothing.
    EXPECT_FALSE(SuppressWarningAttribute::Suppresses<Wheel>("count", Warnings::Any));
    EXPECT_TRUE(SuppressWarningAttribute().Suppresses(Warnings::EngineUpdate));
    // None stands for no warning at all, so asking for Any does not match it.
    EXPECT_FALSE(SuppressWarningAttribute(Warnings::None).Suppresses(Warnings::Any));
}

TEST(EditorOnly, IsNotInTheGame) {
    Engine::TestApp app{{.types = {&frameworkTypes}}};
    const auto object = Engine::make("Reference");
    object->add<Kesmar::EditorOnly>();
    app.step();
    // The reference turns false because the component has its object destroyed within the step.
    EXPECT_FALSE(object);
}

TEST(WebRequests, AreMadeFromObjects) {
    Engine::TestApp app;
    // The caller's Content-Type replaces the one a JSON request would have; the header comparison
    // below finds text/x.
    const auto request = WWWUtils::PostJson("https://a/b", Prize{"coin", 2}, {{"X", "1"}, {"Content-Type", "text/x"}});
    EXPECT_EQ(request->method + " " + request->body, R"(POST {"name":"coin","count":2})");
    // The cookies become one header in the order given, joined by ";", and numbers are written as
    // text.
    WWWUtils::SetCookies(*request, {{"b", 1}, {"a", "2"}});
    const WWWUtils::Headers headers{{"Content-Type", "text/x"}, {"X", "1"}, {"Cookie", "b=1;a=2"}};
    EXPECT_EQ(request->headers(), headers);
    // A line break in the value would end the header line and begin another, so it is refused.
    EXPECT_THROW(WWWUtils::SetCookies(*request, {{"a", "1\r\nX: 2"}}), std::invalid_argument);
    EXPECT_EQ(WWWUtils::DeleteJson("https://a/b", Prize())->method, "DELETE");

    std::string answer = R"({"name": "gem"})";
    // Answer is captured by reference, so assigning to it later changes what the next request
    // gets.
    WebRequest::setServer([&](const WebRequest&) { return Engine::WebAnswer{.status = 200, .body = answer}; });
    const auto ask = [&] {
        const auto get = WWWUtils::Get("https://a/b");
        get->send();
        // The answer is there after one step; the request must not be read before.
        app.step();
        return get;
    };
    // The answer holds no count, and a missing field does not make the reading fail.
    EXPECT_EQ(WWWUtils::DeserializeJsonResponse<Prize>(*ask())->name, "gem");
    EXPECT_EQ(WWWUtils::DeserializeJsonResponse(*ask())->root()["name"].text(), "gem");
    answer = "<html>";
    // Text that is not JSON gives an empty result in both forms and no exception.
    EXPECT_FALSE(WWWUtils::DeserializeJsonResponse<Prize>(*ask()) || WWWUtils::DeserializeJsonResponse(*ask()));
}

TEST(GzipStreams, AreReadBackAndTellTheirProgress) {
    Engine::TestApp app;
    const std::string text(1500, 'x');
    // Covers the empty text, one with a zero byte and one longer than a single 512-byte piece.
    for (const std::string& bytes : {std::string(), std::string("a\0b", 3), text}) {
        EXPECT_EQ(GZipStreamUtil::Decompress(GZipStreamUtil::Compress(bytes)), bytes);
    }
    EXPECT_THROW(GZipStreamUtil::Decompress("no gzip"), Base::Pack::Error);

    const auto stream = std::make_shared<std::istringstream>(text);
    // Compression starts where the stream stands, so the first 500 bytes are not part of the
    // result.
    stream->seekg(500);
    std::vector<float> told;
    const auto work = GZipStreamUtil::CompressAsync(stream, [&](float share) { told.push_back(share); });
    app.step();
    EXPECT_EQ(GZipStreamUtil::Decompress(work->result()), text.substr(500));
    // The pieces end at 512 and 1000 bytes, each divided by the full length of 1500.
    EXPECT_EQ(told, (std::vector{512 / 1500.f, 1000 / 1500.f}));
}
