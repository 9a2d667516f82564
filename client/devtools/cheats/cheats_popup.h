/*
 * Declares the developers' popup through which inventory, tuning, daily login, levels and story
 * are changed. The link structs name its controls by section; the public handlers read those
 * controls, and the private Show and Update methods fill them. A dropdown gives back only an
 * index, so the member lists hold what the rows stand for, in the same order. List and options
 * must therefore be filled together, or an index would pick the wrong level or action.
 */
#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "core/meta/config/story_content.h"
#include "engine/interface/canvas.h"
#include "engine/interface/dropdown.h"
#include "engine/interface/image.h"
#include "engine/interface/text_input.h"
#include "engine/interface/toggle.h"
#include "engine/text/text.h"

#include <string>
#include <vector>

namespace Highfold {
class CutsceneActionData;
class CutsceneChapterData;
} // namespace Highfold

namespace Dunmere {

class AdPlacement;

// Says who the player is and which build runs, and has every cheat outside a level. Each acts at once; what the server
// knows too changes by operations. Filling the controls runs no handler, so looking changes nothing.
//
// A handler throws when its text is no number; those of the tuner pass over it.
class CheatsPopup : public Kesmar::UI::Popup {
public:
    using Input = Ref<Engine::TextInput>;
    using Dropdown = Ref<Engine::Dropdown>;

    struct InventoryObjectLinks {
        Input cashInput, starsInput, livesInput, livesTimerInput;
        Dropdown otherConsumableDropdown;
        Input otherConsumableInput;
    };
    struct VelcorObjectLinks {
        Ref<Engine::Toggle> shortLogsToggle;
        Ref<Engine::Button> logsButton;
        Ref<Engine::SdfText> logsStatus;
    };
    // The level dropdown depends on the chapter dropdown: its rows belong to the chosen chapter,
    // so it is filled again whenever a chapter is picked. The seam input shows one more than the
    // stored value.
    struct ProgressionObjectLinks {
        Dropdown chaptersDropdown, levelsDropdown;
        Input levelCapInput, sagaProgressInput, seamProgressInput;
    };
    // The two behave differently. Picking a chapter only lists its actions; the story moves when
    // an action is picked.
    struct StoryObjectLinks {
        Dropdown actionsDropdown, chaptersDropdown;
    };
    struct AdObjectLinks {
        Ref<Engine::Transform> adPlacementStateParent;
        Ref<Engine::SdfText> adPlacementStatePrototype; // with a button below it
    };
    struct DynamicTunerLinks {
        Input tunerLevelFailsInput, tunerFailsTodayInput, tunerMinutesSincePurchaseInput;
        Ref<Engine::Toggle> tunerNewDayStartAfterFail;
    };
    struct DailyLoginBonusLinks {
        Ref<Engine::SdfText> dailyLoginInfo;
        Input dailyLoginPrevClaimInput, dailyLoginCycleInput, dailyLoginDayInput;
    };

    void SetContent(std::optional<Kesmar::ContentTable> content) override;
    void CloseButtonPressed(); // the world is loaded anew, to show what has changed

    // Inventory (cheats_popup.cpp)
    void CoinAmountModified();
    void StarsAmountModified();
    void LivesAmountModified();
    void LivesTimerModified(); // the timer can only be read
    void RefillLives();
    void OtherConsumableSelected();
    void OtherConsumableAmountModified();

    // Dynamic tuning, daily login and services
    void LevelFailsModified();
    void FailsTodayModified();
    void MinutesSincePurchaseModified();
    void ToggleNewDayStartAfterFail();
    void StartNewDay();
    void DailyLoginModsApply();
    void DailyLoginSetTimeFromPrevClaim();
    void SendLogs();
    void DebugGoogle();
    void TestLocalNotification();
    void UpdateLocalNotifications();

    // Levels (cheats_popup_progress.cpp)
    void LevelCapModified();
    void SagaProgressModified();
    void SeamProgressModified();
    // NextLevel calls this too, so it must bear a chapter that is already the player's. It then
    // only fills the levels again.
    void SelectChapter();
    void LevelChanged();
    void NextLevel();
    void PreviousLevel();
    void PlayLevel();
    void ReplayLastLevel();
    void ResetQuestShownStates();
    void ResetTutorials();
    // Clears more than ResetTutorials: the logged steps in the analytics data and the mark of the
    // seen intro go too. It is static and touches no control, so it needs no open popup.
    static void ResetTutorialsWithoutPrompt();
    void ResetAllProgress();

    // Story
    void CutsceneChapterChanged() { UpdateCutsceneActions(); }
    void NextCutsceneChapter();
    void PreviousCutsceneChapter();
    void CutsceneActionChanged() { SaveSelectedCutsceneAction(); }
    void NextCutsceneAction();
    void PreviousCutsceneAction();
    void RestartStory();
    // Static as well, and leaves the story dropdowns as they are. RestartStory does the same reset
    // and then closes the popup.
    static void ResetStoryProgress();

private:
    void ShowVersions();
    void SetLivesContent();
    void UpdateConsumables();
    void UpdateDynamicTuner();
    void UpdateDailyLoginBonusInfo();
    void UpdateAdPlacements();
    // Which placement changed is of no use here, since the refresh takes no argument and covers
    // them together.
    void AdPlacementStateChanged(const AdPlacement&) { UpdateAdPlacements(); }

    void ShowProgress();
    void UpdateChapters();
    void UpdateLevels();
    // levelId and sagaNumber name the same level in two ways. numberInChapter counts from 1 and
    // serves to find the quest.
    void AddLevel(const Core::GameShared::Chapter& chapter, int levelId, int sagaNumber, int numberInChapter);
    // Call this after the progress has been set, because it reads the active quest and the saga
    // progress back from the player.
    void ForgetWhatWasShown();
    void UpdateCutsceneChapters();
    void UpdateCutsceneActions();
    void SaveSelectedCutsceneAction();

    InventoryObjectLinks m_inventory;
    VelcorObjectLinks m_velcor;
    ProgressionObjectLinks m_progression;
    StoryObjectLinks m_story;
    AdObjectLinks m_ads;
    DynamicTunerLinks m_dynamicTuner;
    DailyLoginBonusLinks m_dailyLoginBonus;
    Ref<Engine::Mask> m_viewportMask;
    std::vector<Ref<Engine::CanvasGroup>> m_needMetaGame; // out of use until the player has logged in

    // Of these, m_chapters and m_chapterLevels are the row labels themselves. Their emptiness also
    // tells the handlers that there is nothing to choose from.
    std::vector<std::string> m_otherConsumables, m_chapters, m_chapterLevels;
    std::vector<Ref<Engine::SdfText>> m_adPlacementStateItems;
    // Row i of the story's chapter dropdown is entry i here; UpdateCutsceneActions compares
    // actions with that entry to pick those of the chapter.
    std::vector<Ref<Highfold::CutsceneChapterData>> m_cutsceneChapters;
    // Holds the actions of the chosen chapter only, so an index into it is no index into the story
    // manager's full list.
    std::vector<Ref<Highfold::CutsceneActionData>> m_cutsceneActions;

    // Makes the handlers and the linked controls known to Boost.Describe by name, private fields
    // included, since the macro stands inside the class. A handler that is renamed must be renamed
    // here too. The two static resets and the lists filled at run time are left out.
    BOOST_DESCRIBE_CLASS(CheatsPopup, (Kesmar::UI::Popup),
                         (CloseButtonPressed, CoinAmountModified, StarsAmountModified, LivesAmountModified,
                          LivesTimerModified, RefillLives, OtherConsumableSelected, OtherConsumableAmountModified,
                          LevelFailsModified, FailsTodayModified, MinutesSincePurchaseModified,
                          ToggleNewDayStartAfterFail, StartNewDay, DailyLoginModsApply, DailyLoginSetTimeFromPrevClaim,
                          SendLogs, DebugGoogle, TestLocalNotification, UpdateLocalNotifications, LevelCapModified,
                          SagaProgressModified, SeamProgressModified, SelectChapter, LevelChanged, NextLevel,
                          PreviousLevel, PlayLevel, ReplayLastLevel, ResetQuestShownStates, ResetTutorials,
                          ResetAllProgress, CutsceneChapterChanged, NextCutsceneChapter, PreviousCutsceneChapter,
                          CutsceneActionChanged, NextCutsceneAction, PreviousCutsceneAction, RestartStory),
                         (),
                         (m_inventory, m_velcor, m_progression, m_story, m_ads, m_dynamicTuner, m_dailyLoginBonus,
                          m_viewportMask, m_needMetaGame))
};
// The descriptions of the nested structs stand in the namespace around the class, because
// Boost.Describe finds them by argument-dependent lookup. A control added to a struct must be
// added to its line here to be described.
BOOST_DESCRIBE_STRUCT(CheatsPopup::InventoryObjectLinks, (),
                      (cashInput, starsInput, livesInput, livesTimerInput, otherConsumableDropdown,
                       otherConsumableInput))
BOOST_DESCRIBE_STRUCT(CheatsPopup::VelcorObjectLinks, (), (shortLogsToggle, logsButton, logsStatus))
BOOST_DESCRIBE_STRUCT(CheatsPopup::ProgressionObjectLinks, (),
                      (chaptersDropdown, levelsDropdown, levelCapInput, sagaProgressInput, seamProgressInput))
BOOST_DESCRIBE_STRUCT(CheatsPopup::StoryObjectLinks, (), (actionsDropdown, chaptersDropdown))
BOOST_DESCRIBE_STRUCT(CheatsPopup::AdObjectLinks, (), (adPlacementStateParent, adPlacementStatePrototype))
BOOST_DESCRIBE_STRUCT(CheatsPopup::DynamicTunerLinks, (),
                      (tunerLevelFailsInput, tunerFailsTodayInput, tunerMinutesSincePurchaseInput,
                       tunerNewDayStartAfterFail))
BOOST_DESCRIBE_STRUCT(CheatsPopup::DailyLoginBonusLinks, (),
                      (dailyLoginInfo, dailyLoginPrevClaimInput, dailyLoginCycleInput, dailyLoginDayInput))

} // namespace Dunmere
