/*
 * Packs and unpacks gzip data in memory through zlib. In both directions give() points the stream
 * at the next piece of input, and step() lets the library fill a 64 KiB buffer and appends it to
 * the result. GzipWriter keeps its stream between calls of add() and collects the output until
 * finish() hands it over.
 */
#include "base/pack/gzip.h"

#include <algorithm>
#include <array>
#include <limits>
#include <utility>
#include <zlib.h>

namespace Base::Pack {
namespace {

constexpr int GzipFormat = 15 + 16; // the largest window, and a gzip header around the data

// Hands over as much of the input as the library can count.
void give(z_stream& stream, std::string_view& input) {
    // With a uInt of 32 bits, 5 GiB go in as 4,294,967,295 bytes first and 1,073,741,825 after
    // that. As next_in is replaced, the last piece must be used up before the next call.
    const std::size_t size = std::min<std::size_t>(input.size(), std::numeric_limits<uInt>::max());
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(input.data()));
    stream.avail_in = static_cast<uInt>(size);
    input.remove_prefix(size);
}

// One step of packing or unpacking; adds what comes out to the result.
template<class Work> int step(z_stream& stream, Work work, int flush, std::string& result) {
    std::array<char, 64 * 1024> buffer;
    stream.next_out = reinterpret_cast<Bytef*>(buffer.data());
    stream.avail_out = static_cast<uInt>(buffer.size());
    const int state = work(&stream, flush);
    result.append(buffer.data(), buffer.size() - stream.avail_out);
    return state;
}

} // namespace

std::string gzip(std::string_view bytes) {
    GzipWriter writer;
    writer.add(bytes);
    return writer.finish();
}

std::string gunzip(std::string_view input, std::size_t limit) {
    z_stream stream{};
    if (inflateInit2(&stream, GzipFormat) != Z_OK) throw Error("Cannot unpack gzip");
    const std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, &inflateEnd);

    std::string result;
    for (;;) {
        if (stream.avail_in == 0) give(stream, input);
        const int state = step(stream, inflate, Z_NO_FLUSH, result);
        // Input that is empty or breaks off ends here too, since inflate reports Z_BUF_ERROR when
        // it can do nothing more.
        if (state != Z_OK && state != Z_STREAM_END) throw Error("Damaged gzip stream");
        if (result.size() > limit) throw Error("The gzip stream unpacks to more than is allowed");
        if (state != Z_STREAM_END) continue;
        if (stream.avail_in == 0 && input.empty()) return result;
        inflateReset(&stream); // several streams may follow each other and count as one
    }
}

void GzipWriter::End::operator()(z_stream* stream) const {
    deflateEnd(stream);
    delete stream;
}

GzipWriter::GzipWriter() : m_stream(new z_stream{}) {
    if (deflateInit2(m_stream.get(), Z_DEFAULT_COMPRESSION, Z_DEFLATED, GzipFormat, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw Error("Cannot pack gzip");
}

void GzipWriter::add(std::string_view bytes) {
    while (!bytes.empty()) {
        give(*m_stream, bytes);
        run(Z_NO_FLUSH);
    }
}

std::string GzipWriter::finish() {
    run(Z_FINISH);
    return std::move(m_result);
}

void GzipWriter::run(int flush) {
    // A full buffer may mean that more output waits. Room left in it means that all input has been
    // taken, so add() may give the next piece. A turn with nothing to do yields Z_BUF_ERROR, which
    // is no failure here.
    do {
        if (step(*m_stream, deflate, flush, m_result) == Z_STREAM_ERROR)
            throw Error("The gzip stream has been finished");
    } while (m_stream->avail_out == 0);
}

} // namespace Base::Pack
