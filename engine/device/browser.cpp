/*
 * Checks an address, hands it to SDL and calls `goOn` once the matter is settled. When the device
 * cannot open the page, a dialog shows the address and `goOn` waits for its answer. In a run that
 * is not real, the address is only recorded and `isAvailable` decides the outcome.
 */
#include "engine/device/browser.h"

#include "base/text.h"
#include "engine/device/dialogs.h"
#include "engine/device/outside.h"
#include "engine/device/process.h"
#include "engine/loop/per_run.h"

#include <SDL.h>
#include <algorithm>

namespace Engine {

namespace {
struct BrowserState {
    bool isAvailable = true;
    std::vector<std::string> opened;
};
PerRun<BrowserState> browser;
} // namespace

// Compares the scheme in lower case, so "HTTPS" passes. Without "://" `substr` takes the whole
// text, and the test of `mark` refuses it. Characters are read as unsigned, or the bytes of UTF-8
// text could be negative and count as control characters.
static bool mayBeOpened(std::string_view address) {
    const std::size_t mark = address.find("://");
    const std::string scheme = Base::lower(address.substr(0, mark));
    return mark != address.npos && (scheme == "http" || scheme == "https" || scheme == "market") &&
           std::none_of(address.begin(), address.end(), [](unsigned char c) { return c < ' ' || c == 127; });
}

static bool hand(const std::string& address) {
    // Recorded before the attempt, so the list also holds pages that could not be opened.
    Outside::record(browser->opened, address);
    if (!Outside::isReal()) return browser->isAvailable;
    // On Linux, SDL tells a success even without the program that it starts.
    const bool hasOpener = SDL_GetPlatform() != std::string_view("Linux") ||
                           Process{.arguments = {"xdg-open", "--version"}}.run().end != Process::End::NotStarted;
    if (hasOpener && SDL_OpenURL(address.c_str()) == 0) return true;
    Log::warning(std::string("The device cannot open an address: ") +
                 (hasOpener ? SDL_GetError() : "xdg-open is missing"));
    return false;
}

void Browser::open(std::string_view address, std::function<void()> goOn) {
    const std::string page(address);
    if (!mayBeOpened(page)) {
        Log::error("Only web pages and pages of the app store can be opened");
    } else if (!hand(page)) {
        const auto closed = [goOn](Dialog::Answer) { goOn(); };
        const Dialog notice{Outside::text("noBrowser"), page, Outside::text("close"), "", Dialog::Answer::Confirm};
        // `show` gives 0 when no dialog can be opened; then `goOn` has to run below, since no
        // answer will come.
        if (Dialogs::show(notice, closed)) return;
    }
    goOn();
}

const std::vector<std::string>& Browser::opened() { return browser->opened; }
void Browser::setAvailable(bool available) { browser->isAvailable = available; }

} // namespace Engine
