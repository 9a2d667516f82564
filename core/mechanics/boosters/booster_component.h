#pragma once

#include "core/board/config/booster_types.h"
#include "core/board/config/piece_types.h"
#include "core/board/model/game_component.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"
#include "core/mechanics/boosters/activation_queue.h"
#include "core/rules/matching/match_finder.h"

#include <cstdint>
#include <memory>
#include <optional>

namespace Core::GameShared {

class BoosterChainResolver;
class LayerInstance;
class TileInstance;

// What a booster would hit.
struct AffectedObjects {
    GenericList<TileInstance*> tiles;
    GenericList<LayerInstance*> layers;
    GenericList<TileInstance*> neighbors; // blockers beside the blast
    GenericList<Cell*> cells;

    void Clear();
};

// A tile's power to clear more than a match does. It fires as often as its owner's objective value says: once in the
// chain that set it off, then again after each following cascade.
class BoosterComponent : public GameComponent, public IDeferActivatable {
public:
    // How the booster was set off; none by the board or by another booster.
    enum class ActivationType : int32_t { None = 0, Tap = 1, Swap = 2, SwapCombo = 3 };

    using GameComponent::GameComponent;

    void Init(GridObjectInstance* parent, Gamelogic* gamelogic) override;

    virtual BoosterType GetBoosterType() const = 0;
    virtual BoosterCombinations GetCombination() const { return BoosterCombinations::None; }
    // What was combined, also after the booster has fired.
    virtual BoosterCombinations GetInitialCombination() const { return GetCombination(); }
    virtual BoosterActivationDirection ActivationDirection() const { return BoosterActivationDirection::None; }

    // Absorbed by the booster it was combined with: it is collected and does not fire.
    virtual bool DestroyedByCombination() const { return false; }
    // Hits of other boosters set it off instead of damaging it.
    virtual bool CanBeActivatedByBooster() const { return true; }
    virtual bool ActivatesAfterCascade() const { return m_activatesAfterCascade; }
    virtual bool ShouldCollectAfterActivation() const { return true; }

    // What set it off
    virtual void Matched(Gamelogic* gamelogic, const std::shared_ptr<const MatchFinder::Match>& match);
    virtual void ActivatedByTap(Gamelogic* gamelogic);
    virtual void ActivatedByBooster(Gamelogic* gamelogic, BoosterComponent* booster,
                                    BoosterActivationDirection direction);
    // Selected is the booster that the player moved.
    virtual void Combined(Gamelogic* gamelogic, BoosterComponent* booster, bool isSelected);
    virtual void SwapTriggeredWith(Gamelogic* gamelogic, TileInstance* tile);
    virtual void ActivatedByGameplay(Gamelogic* gamelogic);
    virtual bool WillRotateIfCombined(Gamelogic*, BoosterComponent*, bool /*isSelected*/) const { return false; }

    // Adds what the booster would hit now. Previews ask too, so it must not change the game.
    virtual void GetAffectedObjects(Gamelogic*, AffectedObjects&) {}

    // Its life in a chain
    virtual void Reset();
    virtual void StartActivation(Gamelogic* gamelogic);
    // One step of the effect; true when it is over. Unless a class says more, all it affects is hit at once.
    virtual bool Step(BoosterChainResolver* chainResolver);
    // True when more activations are due.
    virtual bool EndActivation();

    ActivationType Activation() const { return m_activationType; }
    int32_t ActivationsLeft() const { return m_activationsLeft; }
    bool WillActivateAgain() const { return m_activationsLeft > 0; }
    const std::shared_ptr<const MatchFinder::Match>& TriggeringMatch() const { return m_match; }
    bool WillTrigger() const { return m_willTrigger; }
    void SetWillTrigger(bool value) { m_willTrigger = value; }
    bool IsTriggered() const { return m_isTriggered; }
    bool IsActivating() const { return m_isActivating; }
    bool IsCluster() const;

    LayerType SpreadsCarpetType() const { return m_spreadsCarpetType; }
    bool SpreadsCarpet() const { return m_spreadsCarpetType != LayerType::None; }
    // Where the carpet comes from: the owner's cell unless something else was set.
    Point SpreadsCarpetOrigin() const;
    // Keeps the stronger of the old and the new type unless forced.
    void SetSpreadsCarpet(LayerType carpetType, bool forceOverride = false);

    // Does the cell stop booster effects?
    static bool IsBoosterBlocker(Gamelogic* gamelogic, Cell* cell, const BoosterComponent* boosterToIgnore = nullptr);

protected:
    // The collecting operations add what a hit on the cells would reach. They change nothing on the board.
    // With a list of hit tiles, neighbours in it are left out and new ones join it.
    void DamageCell(Gamelogic* gamelogic, Cell* cell, AffectedObjects& affected, bool damageNeighbors,
                    GenericList<TileInstance*>* hitTiles = nullptr, MatchGroup damageGroup = MatchGroup::None);
    // From the origin to both sides, each up to the distance or the first booster blocker.
    void DamageHorizontal(int32_t xOrigin, int32_t y, int32_t distance, Gamelogic* gamelogic, AffectedObjects& affected,
                          bool ignoreBoosterBlockers = false);
    void DamageVertical(int32_t x, int32_t yOrigin, int32_t distance, Gamelogic* gamelogic, AffectedObjects& affected,
                        bool ignoreBoosterBlockers = false);

    std::shared_ptr<const MatchFinder::Match> m_match;
    ActivationType m_activationType = ActivationType::None;
    bool m_willTrigger = false;
    bool m_isTriggered = false;
    bool m_isActivating = false;
    int32_t m_activationsLeft = 1;
    LayerType m_spreadsCarpetType = LayerType::None;
    std::optional<Point> m_spreadCarpetOrigin;
    bool m_isCharged = false;
    bool m_activatesAfterCascade = false;
    int32_t m_comboObjectiveValue = -1; // activations that a combination gave, -1 for none

private:
    void DamageLine(Point origin, Point direction, int32_t distance, Gamelogic* gamelogic, AffectedObjects& affected,
                    bool ignoreBoosterBlockers);
};

} // namespace Core::GameShared
