#pragma once

#include "client/common.h"
#include "client/story/content/cutscene_chapter_data.h"
#include "client/story/journal/clue.h"
#include "client/story/journal/lead_progress_image.h"
#include "engine/interface/ui_rect.h"
#include "engine/loop/routine.h"
#include "engine/text/text.h"

#include <vector>

namespace Kesmar::UI {
class Popup;
}

namespace Highfold {

// How far the player has come in a chapter: a slot for each lead and one for the notebook entry, markers on those that
// bring a reward, and a bar. It stands still in the journal, and moves beside the journal's button after an action.
class ChapterProgressView : public Engine::Component {
public:
    using Action = Ref<CutsceneActionData>;

    void Init(Ref<CutsceneChapterData> chapter);
    void ResetLeads();
    void InitRewardVisuals(int episode, int chapter);
    int ShowChapterProgress(const std::vector<Action>& actions); // places their leads; gives their completed points
    // With `adjustVisually` a bar that is neither empty nor full is drawn a little short.
    void SetProgressBar(float completedPoints, int totalPoints, bool adjustVisually);

    Ref<LeadProgressImage> AddLead(Ref<JournalItemData> item, bool preserveReward); // none without a free slot
    Ref<LeadProgressImage> SetFinalItem(Ref<JournalItemData> item, bool init);      // `init` hides the reward too
    static Ref<Kesmar::UI::Popup> OpenAsNewLead(Ref<JournalItemData> item);
    void MakeInteractable(); // a tap on a lead shows it

    void SetHaloTutorial(); // lights all slots but the first
    void ShowTooltip(bool value) { m_tooltip->setActive(value); }

    void Open();
    void Close(bool destroy);
    void DestroyItem(); // at the end of the closing clip
    void destroyed() override;

    // After an action, which counts as completed already (chapter_progress_view_sequences.cpp)
    Engine::Routine AnimateProgressBarSequence(Action completedAction);
    Engine::Routine AnimateLeadSequence(Action completedAction);
    Engine::Routine AnimateEntrySequence(Action completedAction);
    Engine::Routine AnimateRewardSequence(int lead); // counted from 1; below 0: the notebook entry
    // All others of its chapter: a fork's actions are watched in any order.
    static std::vector<Action> EnumeratePreviousActions(Action completedAction);

private:
    Ref<LeadProgressImage> CreateLeadImage(Ref<JournalItemData> item, Ref<Clue> lead);
    Engine::Routine PresentSequence(Ref<JournalItemData> item, Ref<LeadProgressImage> image);

    Ref<Engine::SdfText> m_percentageNumber;
    Ref<LeadProgressImage> m_leadBlueprint;
    std::vector<Ref<Clue>> m_leads;
    Ref<Clue> m_finalItem;
    Ref<Engine::UiRect> m_particles, m_progressBar;
    Ref<Engine::SceneObject> m_tooltip;

    std::vector<Ref<LeadProgressImage>> m_collectedLeads; // the notebook entry too
    std::vector<Ref<Engine::SceneObject>> m_flownRewards; // they have left the panel for the HUD, and go with it
    bool m_destroy = true;

    BOOST_DESCRIBE_CLASS(ChapterProgressView, (Engine::Component), (DestroyItem), (),
                         (m_percentageNumber, m_leadBlueprint, m_leads, m_finalItem, m_particles, m_progressBar,
                          m_tooltip))
};

} // namespace Highfold
