/*
 * Turns the analytics log into events that a test can query. The log is parsed afresh on each call
 * of all, and of filters that result by event name, so no events are kept here; clear empties the
 * log itself, which all Reports objects share.
 */
#include "client/support/reports.h"

#include "client/framework/platform/build_info.h"
#include "client/services/analytics/analytics.h"

#include <sstream>

namespace Dunmere {

Reports::Reports() {
    const_cast<BuildInfo*>(BuildInfo::Get())->cheats = true;
    clear();
}

void Reports::clear() const { Analytics::ClearLogs(); }

std::vector<Reports::Event> Reports::all() const {
    std::vector<Event> events;
    std::istringstream log(Analytics::GetLogBytes().value_or(""));
    for (std::string line; std::getline(log, line);) {
        const std::size_t colon = line.find(": ");
        if (colon == line.npos) continue;
        const std::string key = line.substr(0, colon), value = line.substr(colon + 2);
        if (key == "Analytics") {
            events.push_back({value});
        } else {
            events.back().keys.push_back(key);
            events.back().values[key] = value;
        }
    }
    return events;
}

std::string Reports::of(const std::string& name, const std::vector<std::string>& keys) const {
    std::string text;
    for (const Event& event : all()) {
        if (event.name != name) continue;
        // An event's first value follows nothing or "; ", and its later ones a blank: two events
        // with the values a, b and c, d give "a b; c d".
        const char* gap = text.empty() ? "" : "; ";
        for (const std::string& key : keys) {
            text += gap + (event.values.contains(key) ? event.values.at(key) : "-");
            gap = " ";
        }
    }
    return text;
}

} // namespace Dunmere
