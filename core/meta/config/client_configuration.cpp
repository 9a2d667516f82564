/*
 * Tidies tutorial settings by dropping values that have no effect, looks up unlock levels and
 * instantiates the configuration's record.
 */
#include "core/meta/config/client_configuration.h"

#include "base/fields.h"
#include "core/board/runtime/portable_compatibility.h"

namespace Core::GameShared {

static void ClearBlank(std::string& text) {
    // Trimming serves the test only; other text keeps its outer spaces.
    if (PortableCompatibility::Trimmed(text).empty()) text.clear();
}

void ClientConfiguration::Tutorial::Item::CleanUp() {
    ClearBlank(location);
    ClearBlank(iconCharacter);
}

void ClientConfiguration::FTUETrigger::CleanUp() {
    // A LevelStart trigger with move 5 ends with move 0.
    if (placement != Placement::Level || levelEvent != LevelEvent::AfterMove) {
        grid = 0;
        move = 0;
    }
    if (placement != Placement::MetaCollectible) metaCollectible.clear();
    if (tutorial && tutorial->items.IsEmpty()) tutorial.reset();
}

int32_t ClientConfiguration::GetFeatureUnlockLevel(std::string_view featureId) const {
    // The first match wins.
    for (const FeatureUnlockLevel& feature : featureUnlockLevels)
        if (feature.id == featureId) return feature.saga;
    return 0;
}

} // namespace Core::GameShared

// Pairs with the extern declaration in the header.
template const Base::Record& Base::recordOf<Core::GameShared::ClientConfiguration>();
