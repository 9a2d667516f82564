#pragma once

#include <string>

namespace Core::GameShared {

class MetaGame;
class MetaGameHost;
class MetaGameLogger;
struct Location;

// Locations open once the player is past their level. With the level itself they can be opened by hand.
class MetaGameLocationManager {
public:
    explicit MetaGameLocationManager(MetaGame& metaGame);

    const Location* FindLocation(const std::string& locationId) const;
    bool IsLocationUnlocked(const std::string& locationId) const;
    void UnlockLocation(const std::string& locationId);

private:
    MetaGame& m_metaGame;
    MetaGameHost& m_state;
    MetaGameLogger& m_logger;
};

} // namespace Core::GameShared
