/*
 * Brings finished JSON text into the form that the options ask for, and writes it to disk.
 */
#include "client/devtools/data_tools/json_export.h"

#include "base/disk.h"
#include "base/json_forms.h"

#include <stdexcept>

namespace Kesmar::IO {

void JsonExport::Write(std::string json, const std::string& path, JsonExportOptions options) {
    // Sorting lays the text out anew, so it has to be told about the indentation again.
    if (options.sortKeys) json = Base::withSortedKeys(json, options.prettyPrint);
    if (!options.useExtendedNonEscapedRanges) json = Base::withAsciiOnly(json);
    if (options.prettyPrint) json += '\n';
    if (!Base::Disk::write(path, json)) throw std::runtime_error("Cannot write " + path);
}

} // namespace Kesmar::IO
