#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/world/level_tutorials/ftue_data.h"
#include "client/world/level_tutorials/ftue_highlighter.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Dunmere {

class FTUEActionTarget;

// Runs the tutorials of the levels and of their start popups, one at a time. It stands on the canvas that shows their
// panels, and keeps what they share: the input blocker, the dimmer with what is lifted above it, and the one button
// that the player must press.
class FTUE : public Kesmar::SingletonBehaviour<FTUE, Kesmar::SingletonScopeGame> {
public:
    using UIAction = Core::GameShared::UIAction;
    using Config = std::shared_ptr<const FTUEData::FTUEConfig>;
    using FTUETrigger = ClientConfiguration::FTUETrigger;
    using Filter = std::function<bool(const FTUETrigger&)>;

    bool IsPausingGame = false;
    std::string LeaveCharacter; // who stays on the screen after the running tutorial
    std::string LastCharacter;  // of the panel that closed last

    void OnAwake() override;

    // The queue
    void Trigger(Config config);
    static void Clear(); // drops all that is shown or waits
    static bool IsRunning();
    static bool IsBlocking(); // the turn of the level must wait
    static bool ShowsTitle(); // nothing else has its turn yet
    void Skip() { m_isSkipping = true; }
    bool IsSkipping() const { return m_isSkipping; } // until the next tutorial begins

    // Which tutorial comes when. One that has been shown before is dropped when its turn comes.
    static Config FindConfig(const Filter& filter); // the first by `order` that can show
    static bool HasLevelTutorial(const std::string& levelPath, int grid, int move);
    static void Level(const std::string& levelPath, int grid, int move);
    static bool CurrentLevelHasTutorial(); // that is showing or can still show
    static Config GetLevelStart(const std::string& levelPath);
    static bool HasLevelStart(const std::string& levelPath) { return bool(GetLevelStart(levelPath)); }
    static void LevelStart(const std::string& levelPath) { TriggerIfAny(GetLevelStart(levelPath)); }
    static Config GetQuestIntro(int questId);
    static bool HasQuestIntro(int questId) { return bool(GetQuestIntro(questId)); }
    static Ref<FTUETutorial> GetQuestIntroTutorial(int questId); // shown or not
    static void QuestIntro(int questId) { TriggerIfAny(GetQuestIntro(questId)); }
    static bool HasQuestOutro(int questId) { return bool(GetQuestOutro(questId)); }
    static Ref<FTUETutorial> GetQuestOutroTutorial(int questId);
    static void QuestOutro(int questId) { TriggerIfAny(GetQuestOutro(questId)); }

    // The scripted moves of a level bind the player until it has been won with them.
    static bool CanShowForcedMove(const std::string& levelName);
    static void ForcedMovesShown(const std::string& levelName);

    // Tutorials do not show while somebody holds a lock. A popup names its own after its class.
    static void Hide(const std::string& lockKey);
    static void Restore(const std::string& lockKey);
    static bool IsHidden();
    static std::set<std::string> VisibilityLocks();

    // For the steps
    bool BlockInput() const { return m_inputBlocker->isActiveSelf(); }
    void SetBlockInput(bool blocks) { m_inputBlocker->setActive(blocks); }
    void HoldBackKey(); // for a tutorial, unless a popup hides it
    Ref<Engine::SceneObject> InputBlocker() const { return m_inputBlocker; }
    Ref<Engine::UiRect> Root() const { return m_root; }
    Ref<Tutorial> MapBlueprint(ClientConfiguration::FTUEBlueprint blueprint) const; // or throws
    static Ref<Engine::SceneObject> HintArrowBlueprint() { return Instance()->m_hintArrowBlueprint; }
    Ref<Engine::UiRect> UIIndicatorBlueprint() const { return m_uiIndicatorBlueprint; }
    Ref<Engine::UiRect> ClickIndicatorBlueprint() const { return m_clickIndicatorBlueprint; }

    // While an action is forced, no other marked button takes presses. The callback comes when the player takes it, or
    // when it is given up because nobody can.
    void ForceAction(UIAction action, std::function<void()> callback, bool indicate);
    void GiveUpActionThatCannotBeTaken();
    void ClearForcedAction(bool runCallback = false);
    void PerformAction(UIAction action); // in the player's place
    void SetForcedActionFingerVisible(bool visible);
    static bool IsAllowedAction(UIAction action);
    static bool TryAction(UIAction action); // a button asks before it does its work
    static Ref<FTUEActionTarget> GetActionTarget(UIAction action);

    // What is registered is lifted above the dimmer by `ShowHighlights`, until the next reset.
    static void RegisterHighlightedCells(const GenericList<Point>& highlightedCells);
    static void RegisterHiglightedMatchables(const GenericList<int>& highlightedTileIds,
                                             bool addCardForcedMoveHighlight);
    static void RegisterIndicationHighlights(ClientConfiguration::IndicationTarget indicationTarget);
    static void ShowHighlights();
    static void ResetHighlightSystem();
    bool IsDimmerVisible() const { return m_isDimmerVisible; } // unless the tutorials are hidden

private:
    struct ForcedAction {
        UIAction action;
        std::function<void()> callback;
    };

    static Ref<FTUE> Existing() { return IsInstantiated() ? Instance() : nullptr; }
    static Config FirstConfig(const Filter& filter); // in the order of the list, shown or not
    static Config GetQuestOutro(int questId);
    static void TriggerIfAny(Config config);
    static bool CanShow(const FTUEData::FTUEConfig& config);
    static bool MarkShown(const FTUEData::FTUEConfig& config); // false when it has been before
    bool IsYetToEnd(const Config& config) const { return config == m_activeConfig || CanShow(*config); }

    void SetUpCamera();
    void SceneWillChange(const Engine::Class&) { m_dimmer->setActive(false); }
    void LevelLoaded();
    void SetVisible(bool visible);

    Task CoShowNextTutorial();
    Running BeginTutorial(Config config);
    void EndTutorial();
    void StrikeOffLevelTutorial(const Config& config);
    void CountClicks();
    Task CoCountClicks();
    void LogClicks(const FTUEData::FTUEConfig& config);

    void IndicateForcedAction(UIAction action);
    void IndicateForcedAction(Ref<FTUEActionTarget> target);
    void ClearForcedActionIndication(bool immediate);
    static Task CoCallDelayed(std::function<void()> callback);

    Ref<FTUEHighlighter> Register(Ref<Engine::Component> view, FTUEHighlighter::Kind kind, const char* layer);
    void ShowDimmer();
    void RemoveDimmer();
    void RemoveHighlights();

    // Set by the template
    Ref<FTUEData> m_data;
    Ref<Engine::UiRect> m_root; // of the panels
    Ref<Engine::SceneObject> m_dimmer;
    Ref<Engine::SceneObject> m_controls; // above the next two: they must not lie over a popup that hides the tutorials
    Ref<Engine::SceneObject> m_inputBlocker, m_skipButton;
    Ref<Engine::SceneObject> m_hintArrowBlueprint, m_cardForcedMoveTargetIndication;
    Ref<Engine::UiRect> m_forcedActionIndicationBlueprint, m_uiIndicatorBlueprint, m_clickIndicatorBlueprint;
    float m_forcedActionIndicationSizeOffset = 0; // how far the frame reaches beyond its button

    std::vector<Config> m_configs;
    std::map<int, std::vector<Config>> m_levelConfigs; // those of this level that are yet to end, by grid
    std::deque<Config> m_tutorialQueue;
    Config m_activeConfig;
    bool m_isSkipping = false;
    int m_clickCounter = 0;
    Running m_clickCounterCo;

    std::set<std::string> m_visibilityLocks;
    bool m_isVisible = true;

    std::optional<ForcedAction> m_forcedAction;
    bool m_shouldShowForcedActionFinger = false;
    std::vector<Ref<Engine::SceneObject>> m_forcedIndications;

    std::vector<Ref<FTUEHighlighter>> m_highlightedObjects;
    float m_dimmerAlpha = 0;
    Tween m_dimmerTween;
    bool m_isDimmerVisible = false;

    BOOST_DESCRIBE_CLASS(FTUE, (Kesmar::Behaviour), (Skip), (),
                         (m_data, m_root, m_dimmer, m_controls, m_inputBlocker, m_skipButton, m_hintArrowBlueprint,
                          m_cardForcedMoveTargetIndication, m_forcedActionIndicationBlueprint, m_uiIndicatorBlueprint,
                          m_clickIndicatorBlueprint, m_forcedActionIndicationSizeOffset))
};

} // namespace Dunmere
