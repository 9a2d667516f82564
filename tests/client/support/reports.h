#pragma once

#include <map>
#include <string>
#include <vector>

namespace Dunmere {

// What the running game reports to analytics from now on. It is read from the developers' log, so cheats are on.
//
//   const Reports reports;
//   ...
//   EXPECT_EQ(reports.of("shop_open", {"origin_element", "detail"}), "inventory Pack_PWR_Glove");
class Reports {
public:
    struct Event {
        std::string name;
        std::vector<std::string> keys = {}; // in their order
        std::map<std::string, std::string> values = {};
    };

    Reports();
    void clear() const;
    std::vector<Event> all() const;

    // The values of these keys with blanks between them, and "-" for one that is left out. Several events of that name
    // have "; " between them.
    std::string of(const std::string& name, const std::vector<std::string>& keys) const;
};

} // namespace Dunmere
