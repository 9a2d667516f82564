#pragma once

#include "base/date.h"

#include <cstdint>
#include <memory>
#include <string>

namespace Core::GameShared {

class IHardIAPFinder;
struct LevelConfiguration;
struct MasterConfiguration;

// What the meta game needs of its host.
class IMetaGameState {
public:
    virtual ~IMetaGameState() = default;

    // Makes the save data complete. Called before everything else when play starts and when the server's state came.
    virtual void Init() = 0;

    virtual void LocationsUpdated() {}
    virtual void QuestsUpdated() = 0;
    virtual void QuestCompleted(int32_t questId) = 0;
    virtual void CollectionsUpdated() {}
    virtual void EventsUpdated() = 0;

    virtual Base::Date Now() const = 0;                   // UTC
    virtual Base::TimeSpan ServerTimeOffset() const = 0;  // from the device's clock to the server's
    virtual int32_t RandomInt() = 0;                      // of the whole range
    virtual int32_t Random(int32_t min, int32_t max) = 0; // without max
    virtual std::shared_ptr<const LevelConfiguration> LoadLevel(int32_t levelId) = 0; // none: there is no such level
    virtual std::shared_ptr<const MasterConfiguration> MasterConfig() const = 0;
    virtual IHardIAPFinder& HardIAPFinder() = 0;
    virtual std::string CurrentClientVersion() const = 0; // "1.12.7", also "1.12.7b"
};

} // namespace Core::GameShared
