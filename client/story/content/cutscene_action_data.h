#pragma once

#include "client/common.h"
#include "client/framework/signals/cutscene_action_type.h"
#include "client/story/content/journal_item_data.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/config/consumable_type.h"

#include <map>
#include <string>
#include <vector>

namespace Highfold {

class CutsceneChapterData;

// One step of the story: what it costs, what it reveals and what may follow. Actions are compared by their ids.
class CutsceneActionData : public ScriptableObjectWithId<CutsceneActionData> {
public:
    using Actions = std::vector<Ref<CutsceneActionData>>;
    static constexpr const char* UI_LOC_GROUP = "UI";
    static constexpr const char* ACTION_NAMES_SUBGROUP = "ACTION_NAMES";
    static constexpr const char* ACTION_NAME_LOC_GROUP = "UI/ACTION_NAMES";

    // The story manager links these.
    Ref<CutsceneChapterData> Chapter;
    Ref<CutsceneActionData> PreviousAction; // in story order, also across chapters
    Actions Parents;                        // those that have it among their next actions

    CutsceneActionType ActionType() const { return m_actionType; }
    const std::string& CutsceneName() const { return m_cutscene; } // the same for all actions of one scene
    const ConsumableBalance& Cost() const { return m_cost; }
    Ref<JournalItemData> Lead() const { return m_lead; }
    int ProgressPoints() const { return m_progressPoints; }
    const Actions& NextActions() const { return m_nextActions; }
    const Actions& AlternativeActions() const { return m_alternativeActions; }

    bool HasName() const { return !m_name.empty(); }
    std::string ActionNameLocKey() const { return ACTION_NAME_LOC_GROUP + ("/" + m_name); }
    bool IsEnd() const { return m_nextActions.empty(); }
    Ref<CutsceneActionData> NextAction() const { return m_nextActions.size() == 1 ? m_nextActions.front() : nullptr; }
    bool AutoPlay() const { return m_cost.amount == 0 && m_actionType != CutsceneActionType::Go; }
    bool IsEndOfChapter() const;
    bool IsParent(int actionId) const;
    void AddParent(Ref<CutsceneActionData> action);

    // With all that follows it and their leads. `copies` holds those made so far, by id, so that branches join again.
    Ref<CutsceneActionData> Clone(std::map<int, Ref<CutsceneActionData>>& copies) const;

private:
    CutsceneActionType m_actionType = CutsceneActionType::Undefined;
    std::string m_name, m_cutscene;
    ConsumableBalance m_cost{ConsumableType::Stars, 1};
    Ref<JournalItemData> m_lead;
    int m_progressPoints = 0;
    Actions m_nextActions, m_alternativeActions;

    BOOST_DESCRIBE_CLASS(CutsceneActionData, (ScriptableObjectWithId<CutsceneActionData>), (), (),
                         (m_actionType, m_name, m_cutscene, m_cost, m_lead, m_progressPoints, m_nextActions,
                          m_alternativeActions))
};

} // namespace Highfold

template<> inline std::vector<Kesmar::FieldMarker> Kesmar::fieldMarkers<Highfold::CutsceneActionData>() {
    return {{"m_name", Highfold::ActionNameKeyAttribute()}};
}
