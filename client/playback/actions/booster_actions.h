#pragma once

#include "client/common.h"
#include "client/playback/game_action_handler.h"
#include "core/board/config/booster_types.h"

#include <memory>
#include <tuple>
#include <unordered_set>

namespace Dunmere {

class LightningBoosterView;

// Boosters that set one another off. Each of them plays on a timeline of its own beside the others.
class GameActionHandler::BoosterChainAction : public GameAction<BoosterChainAction, 2> {
public:
    BoosterType boosterType{}; // of the first booster, as is the combination
    BoosterCombinations combination{};
    auto Fields() { return std::tie(boosterType, combination); }
    void Dispose() override;

protected:
    Running Play() override;

private:
    // All that one booster does.
    struct BoosterSteps {
        int id = 0;
        std::vector<BoosterStepAction*> steps;
        bool willActivateAgain = false;
    };

    Task CoRunSteps();
    Task CoRunBoosterSteps(std::size_t index);
    static void PreLoadLightning(Ref<LightningBoosterView> view, const BoosterSteps& booster);
    void ActivateLightningBooster(LightningBoosterView& view, const BoosterSteps& booster,
                                  std::vector<Running>& running);

    std::vector<BoosterSteps> m_stepsByBooster; // in the order in which they first act
};

// What one booster does in one step of its chain.
class GameActionHandler::BoosterStepAction : public GameAction<BoosterStepAction, 2> {
public:
    int id = 0;
    int step = 0;
    auto Fields() { return std::tie(id, step); }
    std::optional<int> Id() const override { return id; }

    // How its hits push the tiles around them. They hold it too: some play when the step has long been given back.
    struct Force {
        bool applyForce = true;
        std::unordered_set<int> ignoredPoints; // cells that it has pushed already
    };
    std::shared_ptr<Force> force;
    void PreProcess() override;
    void Dispose() override;
};

// A booster hits a cell: the cell glows and the tiles around it are pushed.
class GameActionHandler::BoosterHitAction : public GameAction<BoosterHitAction, 2> {
public:
    int id = 0;
    BoosterType type{};
    Point position;
    auto Fields() { return std::tie(id, type, position); }

    std::shared_ptr<BoosterStepAction::Force> force; // none outside of a step
    void Dispose() override;

protected:
    Running Play() override;
};

// Turns a line cleaner to its other direction.
class GameActionHandler::BoosterRotatedAction : public GameAction<BoosterRotatedAction, 2> {
public:
    int id = 0;
    auto Fields() { return std::tie(id); }

protected:
    Running Play() override;
};

// Plays the charge animation of a booster.
class GameActionHandler::BoosterChargedAction : public GameAction<BoosterChargedAction, 2> {
public:
    int id = 0;
    auto Fields() { return std::tie(id); }

protected:
    Running Play() override;

private:
    Task CoChargeBooster();
};

// Tells the view of a booster that it will go off soon.
class GameActionHandler::BoosterQueuedAction : public GameAction<BoosterQueuedAction, 2> {
public:
    int id = 0;
    auto Fields() { return std::tie(id); }
    std::optional<int> Id() const override { return id; }

protected:
    Running Play() override;
};

// Marks a booster that goes off a second time. Its chain reads the mark; it shows nothing itself.
class GameActionHandler::BoosterWillActivateAgainAction : public GameAction<BoosterWillActivateAgainAction, 2> {
public:
    int id = 0;
    auto Fields() { return std::tie(id); }
    std::optional<int> Id() const override { return id; }
};

// One of the moves that are left after a win becomes a booster.
class GameActionHandler::LevelCompleteBoosterCreatedAction : public GameAction<LevelCompleteBoosterCreatedAction, 2> {
protected:
    Running Play() override;

private:
    Task CoTweenMove();
};

// A booster that the player has taken along flies onto the board.
class GameActionHandler::PreGameBoosterCreatedAction : public GameAction<PreGameBoosterCreatedAction> {
public:
    std::string id;
    auto Fields() { return std::tie(id); }

protected:
    Running Play() override;

private:
    Task CoAnimate();
};

} // namespace Dunmere
