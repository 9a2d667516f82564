/*
 * Finds booster packs in the shared rules and instantiates their field record.
 */
#include "core/board/config/static_configuration.h"

#include "base/fields.h"

namespace Core::GameShared {

// Linear search: the first entry with this id wins. The pointer refers into `preGameBoosters`.
const PreGameBoosterConfig* StaticConfiguration::FindPreGameBooster(std::string_view id) const {
    for (const PreGameBoosterConfig& booster : preGameBoosters)
        if (booster.id == id) return &booster;
    return nullptr;
}

} // namespace Core::GameShared

template const Base::Record& Base::recordOf<Core::GameShared::StaticConfiguration>();
