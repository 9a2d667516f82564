#pragma once

#include "client/common.h"
#include "client/framework/widgets/ui_bar.h"
#include "core/meta/config/progression_rewards.h"

#include <functional>

namespace Dunmere {
class WorldScene;

// Which steps of the two tables of rewards an action has earned; -1 for none.
using CutsceneWatchedInfo = std::function<void(int collectibleIndex, int entryIndex)>;
} // namespace Dunmere

namespace Highfold {

class ChapterCompletedPopup;
class ChapterProgressView;
class CutsceneActionData;
class CutsceneChapterData;

// Opens the journal. After an action it shows how the chapter has come on, what was found and what that brings. It pays
// nothing: its caller does, by the steps that it reports.
class JournalButton : public UIBar {
public:
    using RewardType = Core::GameShared::RewardConfig::RewardType;
    using Rewards = GenericList<ConsumableBalance>;

    void wake() override;
    void appQuits() override { ReportRewards(); }

    Ref<Engine::Button> Button() const { return m_button; }
    Ref<Engine::Transform> ChapterProgressionRoot() const { return m_chapterProgressionRoot; }
    Ref<ChapterProgressView> ProgressView() const { return m_progressView; } // of the running or the last sequence

    // `onComplete` is called at the end, or when the game quits before: what was watched and won counts.
    Engine::Routine ShowProgressionFlow(Ref<CutsceneActionData> completedActionData,
                                        Ref<Dunmere::WorldScene> worldScene, Dunmere::CutsceneWatchedInfo onComplete);
    void SetNoClosing() { m_noClosing = true; } // the next sequence leaves its panel until `SetEndOfProgress`
    void SetEndOfProgress();

    // The steps of a table are given in turn. The next one is within the table even if that has shrunk; -1 if it is
    // empty.
    static int GetRewardIndex(RewardType type);
    static int SetRewardIndex(RewardType type, int maxCount); // moves on to the following one

    static Ref<ChapterCompletedPopup> OpenRewardsPopup(const CutsceneChapterData& chapter, const Rewards& rewards,
                                                       bool isEntry);

private:
    // Without a lead, below 0, that of the notebook entry.
    Engine::Routine ShowRewardSequence(Ref<CutsceneChapterData> chapter, int index, int lead,
                                       Ref<Dunmere::WorldScene> worldScene);
    void ClosePanel(Ref<Dunmere::WorldScene> worldScene);
    void ReportRewards(); // once

    Ref<ChapterProgressView> m_chapterProgressViewBlueprint;
    Ref<Engine::Transform> m_chapterProgressionRoot;
    // The HUD comes back for the rewards, but nobody may start a level before the action has been recorded.
    Ref<Engine::SceneObject> m_touchBlocker;
    Ref<ChapterProgressView> m_progressView;
    bool m_noClosing = false;
    // Of the running sequence
    Dunmere::CutsceneWatchedInfo m_onComplete;
    int m_collectibleRewardIndex = -1, m_entryRewardIndex = -1;

    BOOST_DESCRIBE_CLASS(JournalButton, (UIBar), (), (),
                         (m_chapterProgressViewBlueprint, m_chapterProgressionRoot, m_touchBlocker))
};

} // namespace Highfold
