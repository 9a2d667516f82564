#pragma once

#include "base/date.h"
#include "client/common.h"
#include "client/devtools/automation/tessik_automation_button.h"
#include "client/framework/views/ui_view.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/loop/routine.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Core::GameShared {
struct MetaGameOperation;
}

namespace Engine {
class Dropdown;
class Image;
class Raycaster;
class Toggle;
} // namespace Engine

namespace Dunmere {

struct MetaGameSyncedSaveData;

enum class TessikScreenshotType : int {
    IntroCutscene = 10,
    WorldScene = 20,
    LevelStart = 30,
    LevelComplete = 40,
    ItemInfo = 50,
    OutroCutscene = 60,
    PhaseComplete = 70,
};

// Plays the whole game without a person. Between levels it presses automation buttons at random; in a level the bot
// plays, or a cheat wins. Every error in the log fails the run. Two files tell how the run has ended.
//
// While it exists, nothing in the game waits for a person: not the terms, not a tutorial, not an advert, not the store.
class TessikAutomationHUD : public Kesmar::UI::UIView {
public:
    enum class EndCondition : int { None = 0, EndOfContent = 1 };

    // A kind of run.
    struct Config {
        struct Item {
            TessikAutomationButton::Element element = {};
            int weight = 0; // 0: never
        };
        std::string name;
        int defaultWeight = 100; // of the elements without an item
        EndCondition endCondition = EndCondition::None;
        std::vector<Item> items;
        bool resetProrgressOnEnd = false; // it begins again instead of ending
        bool validateFunnel = false;      // at its end the level summaries are checked
        bool blockEvents = false;
        bool cheatLevels = false;
        int fixedLevelId = 0; // it plays only that one

        int WeightOf(TessikAutomationButton::Element element) const;
    };
    struct SpeedItem {
        int speed = 1;
        Ref<Engine::Image> selectedImage;
    };

    static constexpr int IMPOSSIBLE_LEVEL_MOVE_COUNT = 200;
    static constexpr float STUCK_IN_LEVEL_TIMEOUT_SECONDS = 300;
    static constexpr float NO_INPUTS_TIMEOUT_SECONDS = 60;

    static Ref<TessikAutomationHUD> Instance() { return *s_instance; }
    static bool IsInstantiated() { return bool(*s_instance); }
    static bool IsTakingScreenshots() { return IsInstantiated() && Instance()->m_takeScreenshots; }
    static std::string ErrorFile();
    static std::string SuccessFile();

    void OnAwake() override;
    void OnUpdate() override;
    void OnDestroy() override;

    const std::vector<Config>& Configs() const { return m_configs; }
    bool IsPaused() const { return m_isPaused; }
    bool IsFixedLevel() const { return m_currentConfig && m_currentConfig->fixedLevelId > 0; }
    bool BlockEvents() const { return m_currentConfig && m_currentConfig->blockEvents; }

    // Its controls (tessik_automation_hud_controls.cpp)
    void ConfigChanged(int index); // in the list, which begins with "[Select]"
    void SetSpeed(int index);
    void TogglePaused();
    void ToggleMore();
    void Stop() { Engine::destroy(object()); }
    void GrindLevelClicked() { m_uiRoot->setActive(false); }
    void TogglePauseOnError(bool enabled) { m_pauseOnError = enabled; }
    void ToggleSendLogOnError(bool enabled) { m_sendLogOnError = enabled; }
    void ToggleMetaGameOperationValidation(bool enabled);
    void ToggleTakeScreenshots(bool enabled) { m_takeScreenshots = enabled; }
    void SetMetaGameOperationValidationEnabled(bool enabled);

    // Where the game would ask for a picture. No run takes any by itself: that needs a call of `CoTakeScreenshot`.
    static void TakeScreenshot(TessikScreenshotType type, int number) { TakeScreenshot(type, 0.f, number); }
    static void TakeScreenshot(TessikScreenshotType type, float delay, int number);
    static void TakeScreenshot(TessikScreenshotType, const std::function<bool()>& /*delayFunc*/, int /*number*/) {}
    // Writes the screen, without the controls, below the persistent folder. The run waits for it.
    Engine::Routine CoTakeScreenshot(TessikScreenshotType type, std::function<bool()> delayFunc, int number);
    void SetActiveQuest(int questId) { m_activeQuestId = questId; } // for the names of the pictures

private:
    // The run (tessik_automation_hud.cpp)
    Task CoRun();
    void Step();
    void StepGame();
    bool CheckEndCondition() const;
    void EndRun();
    void CheckTimeouts() const;
    static std::string LevelName(); // in the level scene
    void PressRandomButton();
    void SceneStarted();
    void StartLevel();
    void OutOfMoves(int) { m_isOutOfMoves = true; }
    void MovesPurchased() { m_isOutOfMoves = false; }
    void LevelCompleted(int) { m_hasFinishedLevel = true; }

    // What fails it
    void HandleLog(const Engine::Log::Line& line);
    void ReportError();
    Engine::Routine CoSendLog();
    void SetError(std::int64_t logId);
    void QuitSoon();
    void MetaGameOperationApplied(Core::GameShared::MetaGameOperation& operation, bool isReapply);
    void DropShadowCopy() { m_validationSyncedSaveData.reset(); }

    void FillControls();
    void UpdateSpeed();
    void UpdateInfo();
    void UpdateStats();

    std::vector<SpeedItem> m_speedItems;
    Ref<Engine::SceneObject> m_blocker; // keeps fingers from the game while the run goes on
    Ref<Engine::SceneObject> m_uiRoot;
    Ref<Engine::Dropdown> m_dropdown;
    Ref<Engine::Toggle> m_toggle; // pause on error
    Ref<Engine::Toggle> m_validateMetaGameOperationsToggle, m_sendLogToggle, m_takeScreenshotsToggle;
    std::vector<Config> m_configs;

    struct Error {
        std::string message, stackTrace;
    };
    const Config* m_currentConfig = nullptr;
    int m_speed = 1;
    Ref<Engine::Raycaster> m_raycaster;
    bool m_hasFinishedLevel = false, m_isOutOfMoves = false;
    bool m_isPaused = false, m_moreVisible = true;
    bool m_pauseOnError = false, m_sendLogOnError = false, m_validateMetaGameOperations = false,
         m_takeScreenshots = false;
    std::optional<Error> m_error; // the first since the last report
    bool m_isReporting = false, m_isSendingLog = false;
    double m_timeElapsed = 0; // without the pauses
    int m_frameCount = 0;     // since the statistics were last shown
    std::int64_t m_frameCountAvg = 0;
    double m_frameCountStartTime = 0, m_avgFrameCountStartTime = 0;
    Base::Date m_lastInputTime;
    std::shared_ptr<MetaGameSyncedSaveData> m_validationSyncedSaveData; // follows every operation by itself
    int m_screenshotLocks = 0;
    int m_activeQuestId = 0;

    static inline Engine::PerRun<Ref<TessikAutomationHUD>> s_instance;

    BOOST_DESCRIBE_CLASS(TessikAutomationHUD, (Kesmar::UI::UIView),
                         (ConfigChanged, SetSpeed, TogglePaused, ToggleMore, Stop, GrindLevelClicked,
                          TogglePauseOnError, ToggleSendLogOnError, ToggleMetaGameOperationValidation,
                          ToggleTakeScreenshots),
                         (),
                         (m_speedItems, m_blocker, m_uiRoot, m_dropdown, m_toggle, m_validateMetaGameOperationsToggle,
                          m_sendLogToggle, m_takeScreenshotsToggle, m_configs))
};
BOOST_DESCRIBE_ENUM(TessikAutomationHUD::EndCondition, None, EndOfContent)
BOOST_DESCRIBE_STRUCT(TessikAutomationHUD::Config::Item, (), (element, weight))
BOOST_DESCRIBE_STRUCT(TessikAutomationHUD::Config, (),
                      (name, defaultWeight, endCondition, items, resetProrgressOnEnd, validateFunnel, blockEvents,
                       cheatLevels, fixedLevelId))
BOOST_DESCRIBE_STRUCT(TessikAutomationHUD::SpeedItem, (), (speed, selectedImage))

} // namespace Dunmere
