#include "engine/device/browser.h"

#include "base/text.h"
#include "engine/device/outside.h"
#include "engine/loop/per_run.h"

#include <SDL.h>
#include <algorithm>

namespace Engine {

static PerRun<std::vector<std::string>> openedAddresses;

static bool mayBeOpened(std::string_view address) {
    const std::size_t mark = address.find("://");
    const std::string scheme = Base::lower(address.substr(0, mark));
    return mark != address.npos && (scheme == "http" || scheme == "https" || scheme == "market") &&
           std::none_of(address.begin(), address.end(), [](unsigned char c) { return c < ' ' || c == 127; });
}

bool Browser::open(std::string_view address) {
    if (!mayBeOpened(address)) {
        Log::error("Only web pages and pages of the app store can be opened");
        return false;
    }
    Outside::record(*openedAddresses, std::string(address));
    if (!Outside::isReal() || SDL_OpenURL(openedAddresses->back().c_str()) == 0) return true;
    Log::warning(std::string("The device cannot open an address: ") + SDL_GetError());
    return false;
}

const std::vector<std::string>& Browser::opened() { return *openedAddresses; }

} // namespace Engine
