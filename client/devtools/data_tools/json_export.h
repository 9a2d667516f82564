#pragma once

#include "base/fields.h"
#include "engine/loop/background.h"

#include <memory>
#include <string>

namespace Kesmar::IO {

// How an exported file looks. Quotes, backslashes and control characters are always escaped.
struct JsonExportOptions {
    bool prettyPrint = false;
    bool sortKeys = false;
    bool useExtendedNonEscapedRanges = false; // characters beyond ASCII stand as themselves
};

// Writes a described value to a JSON file, in UTF-8. A file that cannot be written is a std::runtime_error, and stays
// as it was.
class JsonExport {
public:
    template<class T> static void Export(const T& toExport, const std::string& path, JsonExportOptions options = {}) {
        Write(Base::toJson(toExport, {.indented = options.prettyPrint}), path, options);
    }

    // Exports the value as it is now, on another thread. The work's `result` throws what `Export` would.
    template<class T> static auto ExportAsync(const T& toExport, std::string path, JsonExportOptions options = {}) {
        const auto copy = std::make_shared<T>();
        Base::copy(*copy, toExport);
        return Engine::Background::run([copy, path = std::move(path), options] {
            Export(*copy, path, options);
            return true;
        });
    }

private:
    static void Write(std::string json, const std::string& path, JsonExportOptions options);
};

} // namespace Kesmar::IO
