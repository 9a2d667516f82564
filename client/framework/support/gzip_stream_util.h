#pragma once

#include "engine/loop/background.h"

#include <functional>
#include <istream>
#include <memory>
#include <string>
#include <string_view>

// The gzip format. Bytes are held in strings.
class GZipStreamUtil {
public:
    using Progress = std::function<void(float share)>; // of the whole stream, also when reading began in its middle

    static std::string Compress(std::string_view bytes);
    static std::string Decompress(std::string_view bytes); // throws Base::Pack::Error for damaged data

    // From the stream's position to its end. One that cannot seek tells no progress.
    static std::string Compress(std::istream& stream, const Progress& progressCallback = {});
    // The same on another thread, which also calls back.
    static std::shared_ptr<Engine::Background::Work<std::string>> CompressAsync(std::shared_ptr<std::istream> stream,
                                                                                Progress progressCallback = {});
};
