/*
 * Remembers a reward source and announces it when the owner is about to be disposed of. The source
 * can be read twice, first by the constructor and then by SetInstanceConfig, where the later one
 * wins if it names a source.
 */
#include "core/mechanics/pieces/treasure_component.h"

#include "core/board/model/grid_object_instance.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/board/runtime/primitive_hashtable.h"
#include "core/rules/event_args.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

void TreasureComponent::SetInstanceConfig(const CoreConfiguration&, const PrimitiveHashtable& config) {
    ReadSource(config);
}

void TreasureComponent::ReadSource(const PrimitiveHashtable& settings) {
    // Without the key the source read earlier stays.
    if (!settings.Has(TREASURE_SOURCE_KEY)) return;
    m_source = PortableCompatibility::StringToEnum<GameplayRewardSource>(settings.GetString(TREASURE_SOURCE_KEY));
}

void TreasureComponent::OnBeforeDispose(Gamelogic* gamelogic) {
    const TreasureCollectedEventArgs treasure{m_source, m_parent->Id()};
    gamelogic->EventManager().FireWithParameter(GameEventType::TreasureCollected, &treasure);
}

} // namespace Core::GameShared
