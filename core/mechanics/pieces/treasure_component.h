/*
 * Holds the source of a reward from construction until the owner's disposal, and lets the instance
 * config replace it in between.
 */
#pragma once

#include "core/board/model/game_component.h"
#include "core/meta/rewards/gameplay_reward.h"

namespace Core::GameShared {

// Gives a reward when its owner goes.
class TreasureComponent final : public GameComponent {
public:
    static constexpr const char* TREASURE_SOURCE_KEY = "treasureSource";

    // The member already has its None when this body runs, so settings without the key leave it at
    // None.
    explicit TreasureComponent(const PrimitiveHashtable& settings) { ReadSource(settings); }

    void SetInstanceConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) override;
    void OnBeforeDispose(Gamelogic* gamelogic) override;
    ComponentType GetComponentType() const override { return ComponentType::Treasure; }

private:
    void ReadSource(const PrimitiveHashtable& settings);

    GameplayRewardSource m_source = GameplayRewardSource::None;
};

} // namespace Core::GameShared
