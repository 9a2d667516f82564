/*
 * Collects the facts about the device from the environment, `uname` and `sysconf`, and hands them
 * out as one changeable object of the run. The constructor of `Found` does the reading; a fact
 * that cannot be read keeps its default. The used memory is not stored but read anew at each call.
 */
#include "engine/device/device.h"

#include "engine/loop/per_run.h"

#include <array>
#include <cstdlib>
#include <fstream>
#include <sys/utsname.h>
#include <unistd.h>
#include <utility>

namespace Engine {

extern const char* const builtVersion; // the build says it

namespace {

// "de_DE.UTF-8" says "de" and "DE"; "C" and "POSIX" say nothing.
void readLocale(Device& device) {
    // The first variable that is set and not empty wins, in the order in which POSIX ranks them
    // for messages.
    std::string locale;
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        if (value && *value) {
            locale = value;
            break;
        }
    }
    // Cuts the encoding and the variant: "de_DE.UTF-8" becomes "de_DE". Without either mark
    // `find_first_of` gives npos, and the text stays whole.
    locale = locale.substr(0, locale.find_first_of(".@"));
    const std::size_t mark = locale.find('_');
    const std::string language = locale.substr(0, mark);
    // Language codes have two or three letters. This turns away "C" with one and "POSIX" with
    // five, and leaves both fields empty.
    if (language.size() != 2 && language.size() != 3) return;
    device.language = language;
    if (mark != locale.npos) device.country = locale.substr(mark + 1);
}

// Derives from `Device` so that its constructor can fill the fields, while `device` shows callers
// the plain base.
struct Found : Device {
    Found() {
        version = builtVersion;
        readLocale(*this);
        utsname system{};
        if (::uname(&system) == 0) {
            model = system.machine;
            operatingSystem = std::string(system.sysname) + ' ' + system.release;
        }
        // `sysconf` gives -1 for what it cannot tell. Both numbers are widened to 64 bits first,
        // as their product in bytes can exceed 32 bits.
        const auto pages = std::int64_t(::sysconf(_SC_PHYS_PAGES)), size = std::int64_t(::sysconf(_SC_PAGESIZE));
        // The product is formed before the shift: 2097152 pages of 4096 bytes are 8589934592
        // bytes, and shifting by 20 bits gives 8192 MiB.
        if (pages > 0 && size > 0) systemMemory = int(pages * size >> 20);
#ifndef NDEBUG
        isDevelopment = true;
#endif
    }
};
PerRun<Found> found;

} // namespace

Device& device() { return *found; }

std::string Device::languageName() const {
    static constexpr std::array<std::pair<const char*, const char*>, 16> names{{{"de", "German"},
                                                                                {"en", "English"},
                                                                                {"es", "Spanish"},
                                                                                {"fi", "Finnish"},
                                                                                {"fr", "French"},
                                                                                {"id", "Indonesian"},
                                                                                {"it", "Italian"},
                                                                                {"ja", "Japanese"},
                                                                                {"ko", "Korean"},
                                                                                {"nl", "Dutch"},
                                                                                {"pl", "Polish"},
                                                                                {"pt", "Portuguese"},
                                                                                {"ru", "Russian"},
                                                                                {"sv", "Swedish"},
                                                                                {"tr", "Turkish"},
                                                                                {"zh", "Chinese"}}};
    // The codes are compared exactly, so an empty language, or one in capitals, ends as "Unknown".
    for (const auto& [code, name] : names) {
        if (language == code) return name;
    }
    return "Unknown";
}

std::int64_t Device::usedMemory() {
    std::int64_t total = 0, resident = 0;
    // The second number is the resident size in pages. If the file cannot be read, it stays 0, and
    // so does the result.
    std::ifstream("/proc/self/statm") >> total >> resident;
    return resident * ::sysconf(_SC_PAGESIZE);
}

} // namespace Engine
