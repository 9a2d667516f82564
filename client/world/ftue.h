#pragma once

#include "client/common.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"
#include "engine/content/assets.h"
#include "engine/loop/per_run.h"

#include <set>
#include <string>

namespace Core::GameShared {
enum class UIAction : std::int32_t;
} // namespace Core::GameShared

namespace Dunmere {

// The tutorials inside of a level.
// TODO(first version): there are none: everything is allowed, and nothing waits. Only the forced moves of a level
// are shown, until it has been won with them.
class FTUE {
public:
    using UIAction = Core::GameShared::UIAction;

    static Ref<Engine::SceneObject> HintArrowBlueprint() {
        return Engine::Assets::get<Engine::SceneObject>("/templates/quests/HintArrow");
    }

    static void Clear() {}
    static bool IsRunning() { return false; }
    static bool IsBlocking() { return false; }
    static bool IsAllowedAction(UIAction) { return true; }
    static bool TryAction(UIAction) { return true; } // a button asks before it does its work

    // Tutorials do not show while somebody holds a lock. A popup names its own after its class.
    static void Hide(const std::string& lockKey) { s_visibilityLocks->insert(lockKey); }
    static void Restore(const std::string& lockKey) { s_visibilityLocks->erase(lockKey); }
    static bool IsHidden() { return !s_visibilityLocks->empty(); }
    static const std::set<std::string>& VisibilityLocks() { return *s_visibilityLocks; }

    static void LevelStart(const std::string& /*levelPath*/) {}
    static bool CurrentLevelHasTutorial() { return false; }
    static bool HasLevelTutorial(const std::string& /*levelPath*/, int /*grid*/, int /*move*/) { return false; }
    static void Level(const std::string& /*levelPath*/, int /*grid*/, int /*move*/) {}
    static bool CanShowForcedMove(const std::string& levelName) { return !s_levelsShown->contains(levelName); }
    static void ForcedMovesShown(const std::string& levelName) { s_levelsShown->insert(levelName); }

    static bool HasQuestIntro(int /*questId*/) { return false; }
    static bool HasQuestOutro(int /*questId*/) { return false; }

    static void ResetHighlightSystem() {}
    static void RegisterHiglightedMatchables(const GenericList<int>& /*tileIds*/, bool /*addCardForcedMoveHighlight*/) {
    }
    static void RegisterHighlightedCells(const GenericList<Point>&) {}
    static void ShowHighlights() {}

private:
    static inline Engine::PerRun<std::set<std::string>> s_levelsShown, s_visibilityLocks;
};

} // namespace Dunmere
