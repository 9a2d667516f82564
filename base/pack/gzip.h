#pragma once

#include "base/pack/error.h"

#include <memory>
#include <string>
#include <string_view>

struct z_stream_s;

namespace Base::Pack {

std::string gzip(std::string_view bytes);
std::string gunzip(std::string_view stream, std::size_t limit = UnpackLimit);

// Makes the stream piece by piece, for data that does not lie in memory or takes so long that progress is shown.
class GzipWriter {
public:
    GzipWriter();

    void add(std::string_view bytes);
    std::string finish(); // the whole stream; nothing can be added any more

private:
    void run(int flush);

    struct End {
        void operator()(z_stream_s* stream) const;
    };
    std::unique_ptr<z_stream_s, End> m_stream;
    std::string m_result;
};

} // namespace Base::Pack
