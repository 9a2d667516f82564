#include "client/devtools/data_tools/json_export.h"

#include "base/disk.h"
#include "base/json_forms.h"

#include <stdexcept>

namespace Kesmar::IO {

std::string JsonExport::Format(std::string json, JsonExportOptions options) {
    if (options.sortKeys) json = Base::withSortedKeys(json, options.prettyPrint);
    return options.useExtendedNonEscapedRanges ? json : Base::withAsciiOnly(json);
}

void JsonExport::Write(std::string json, const std::string& path, JsonExportOptions options) {
    std::string text = Format(std::move(json), options);
    if (options.prettyPrint) text += '\n';
    if (!Base::Disk::write(path, text)) throw std::runtime_error("Cannot write " + path);
}

} // namespace Kesmar::IO
