#pragma once

#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "core/board/config/consumable_balance.h"

#include <cstdint>
#include <vector>

namespace Core::GameShared {
enum class GameplayRewardType : std::int32_t;
} // namespace Core::GameShared

namespace Dunmere {

// What a collected tile has given inside the level.
struct GameplayTreasure {
    Core::GameShared::GameplayRewardType type{};
    TileType tileType{}; // that it has made
    std::int64_t amount = 0;
    std::int64_t totalScore = 0;
    std::vector<Ref<GridObjectView>> replacedObjects, createdObjects;
};

class IGameplayRewardView {
public:
    using ConsumableTreasures = std::vector<ConsumableBalance>;
    using GameplayTreasures = std::vector<Dunmere::GameplayTreasure>;

    virtual ~IGameplayRewardView() = default;
    virtual ConsumableTreasures& ConsumableTreasure() = 0;
    virtual GameplayTreasures& GameplayTreasure() = 0;
};

// A tile that holds a reward. The playback writes down here what it gives.
class GameplayRewardView : public TileView, public IGameplayRewardView {
public:
    void Init(Ref<Dunmere::GridView> gridView) override;
    Task CoCollected() override;
    ConsumableTreasures& ConsumableTreasure() override { return m_consumableTreasure; }
    GameplayTreasures& GameplayTreasure() override { return m_gameplayTreasure; }

private:
    ConsumableTreasures m_consumableTreasure;
    GameplayTreasures m_gameplayTreasure;

    BOOST_DESCRIBE_CLASS(GameplayRewardView, (TileView), (), (), ())
};

// Stands in where there is no view.
class DummyGameplayRewardView final : public IGameplayRewardView {
public:
    ConsumableTreasures& ConsumableTreasure() override { return m_consumableTreasure; }
    GameplayTreasures& GameplayTreasure() override { return m_gameplayTreasure; }

private:
    ConsumableTreasures m_consumableTreasure;
    GameplayTreasures m_gameplayTreasure;
};

} // namespace Dunmere
