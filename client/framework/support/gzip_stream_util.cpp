/*
 * Packs and unpacks gzip data, in one call for bytes in memory or chunk by chunk for a stream, if
 * wanted on another thread.
 */
#include "client/framework/support/gzip_stream_util.h"

#include "base/pack/gzip.h"

#include <stdexcept>

std::string GZipStreamUtil::Compress(std::string_view bytes) { return Base::Pack::gzip(bytes); }
std::string GZipStreamUtil::Decompress(std::string_view bytes) { return Base::Pack::gunzip(bytes); }

// Measures from the beginning of the stream and puts the position back. Where `tellg` fails, the
// error state is cleared so that reading can still go on, and the 0 turns progress off.
static std::streamoff LengthOf(std::istream& stream) {
    const std::istream::pos_type start = stream.tellg();
    if (start == std::istream::pos_type(-1)) {
        stream.clear();
        return 0;
    }
    stream.seekg(0, std::ios::end);
    const std::streamoff length = stream.tellg();
    stream.seekg(start);
    return length;
}

std::string GZipStreamUtil::Compress(std::istream& stream, const Progress& progressCallback) {
    const std::streamoff total = progressCallback ? LengthOf(stream) : 0;
    std::streamoff count = 0;
    Base::Pack::GzipWriter writer;
    char chunk[512];
    // The last, short read sets the fail state but still delivers bytes, so `gcount` decides: 1300
    // bytes come as 512, 512 and 276.
    while (stream.read(chunk, sizeof chunk), stream.gcount() > 0) {
        writer.add({chunk, std::size_t(stream.gcount())});
        count += stream.gcount();
        if (total > 0) progressCallback(float(count) / float(total));
    }
    if (stream.bad()) throw std::runtime_error("The stream cannot be read to its end");
    return writer.finish();
}

std::shared_ptr<Engine::Background::Work<std::string>>
GZipStreamUtil::CompressAsync(std::shared_ptr<std::istream> stream, Progress progressCallback) {
    // The task shares ownership of the stream and keeps it alive; the caller must not use it until
    // the work is done.
    return Engine::Background::run([stream = std::move(stream), progressCallback = std::move(progressCallback)] {
        return Compress(*stream, progressCallback);
    });
}
