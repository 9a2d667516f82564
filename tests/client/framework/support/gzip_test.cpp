/*
 * Compresses texts and reads them back, at once and as a task that reports its progress. Input
 * that is not gzip must throw.
 */
#include "base/pack/error.h"
#include "client/common.h"
#include "client/framework/support/gzip_stream_util.h"
#include "support/test_app.h"

#include <gtest/gtest.h>
#include <sstream>

using namespace Kesmar;

TEST(GzipStreams, AreReadBackAndTellTheirProgress) {
    Engine::TestApp app;
    const std::string text(1500, 'x');
    // Empty input and a zero byte in the middle must survive; the explicit length 3 keeps that
    // byte.
    for (const std::string& bytes : {std::string(), std::string("a\0b", 3), text}) {
        EXPECT_EQ(GZipStreamUtil::Decompress(GZipStreamUtil::Compress(bytes)), bytes);
    }
    EXPECT_THROW(GZipStreamUtil::Decompress("no gzip"), Base::Pack::Error);

    const auto stream = std::make_shared<std::istringstream>(text);
    stream->seekg(500);
    std::vector<float> told;
    const auto work = GZipStreamUtil::CompressAsync(stream, [&](float share) { told.push_back(share); });
    app.step();
    EXPECT_EQ(GZipStreamUtil::Decompress(work->result()), text.substr(500));
    // Progress counts the 1000 bytes read from position 500 against the whole 1500, in pieces of
    // 512, so it ends at two thirds.
    EXPECT_EQ(told, (std::vector{512 / 1500.f, 1000 / 1500.f}));
}
