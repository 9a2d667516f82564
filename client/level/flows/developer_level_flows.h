/*
 * Opens levels for developers by replacing some steps of BaseLevelFlow and inheriting the rest.
 * Both flows are active whenever they are asked, and both put their own text on the level's badge.
 */
#pragma once

#include "client/common.h"
#include "client/level/flows/base_level_flow.h"

namespace Dunmere {

// Plays any level, free and without effect on the player.
class CheatLevelFlow : public BaseLevelFlow {
public:
    CheatLevelFlow(int levelId, std::optional<::Location> location);

    std::string ToString() const override { return "CheatLevelFlow"; }
    // Not even equal to itself, so two flows for the same level are never taken for one.
    bool Equals(const ILevelFlow&) const override { return false; }
    bool IsActive() const override { return true; }
    bool ShouldStart() const override { return true; }
    std::string LocationId() const override { return ""; }
    void StartNextLevel(Boosters, Analytics::LevelEntryScreen, Ref<Engine::Texture>, Ref<Engine::Texture>,
                        Ref<Engine::Material>,
                        bool) override; // only the flow counts
    void InitIngameLevelNumberBadge(Ref<LevelNumberBadge> badge) override;
    // Before `::` a method is not considered, so the first LevelId names a type or namespace,
    // while the second one calls the method.
    std::string IngameUILevelNumber() const override { return std::to_string(LevelId::GetLevelNumber(LevelId())); }
    // Replaces the base handling, so the inner handler hears nothing of a failure.
    void OnLevelFailed(const Gamelogic&) override {}
};

// Plays the level that the editor shows.
class LevelEditorLevelFlow : public BaseLevelFlow {
public:
    LevelEditorLevelFlow();

    std::string ToString() const override { return "LevelEditorLevelFlow"; }
    bool Equals(const ILevelFlow&) const override { return false; }
    bool IsActive() const override { return true; }
    bool ShouldStart() const override { return true; }
    void InitIngameLevelNumberBadge(Ref<LevelNumberBadge> badge) override;
    std::string IngameUILevelNumber() const override { return "1"; }
    void OnLevelStarted(const Gamelogic&) override {} // nothing is paid
};

} // namespace Dunmere
