#pragma once

#include "client/common.h"
#include "client/framework/tasks/coroutine.h"
#include "client/framework/views/ui_view.h"

#include <memory>

namespace Dunmere {

// What the level flows need of the list of quests.
class IQuestListView {
public:
    virtual ~IQuestListView() = default;
    virtual void InitQuest(const Quest& quest, bool isInit) = 0;
    virtual Running AddNewQuest(const Quest& quest, bool restoreHUD) = 0;
    virtual void StartIndicateQuests() = 0;
    virtual void HideQuestTargets(bool instant) = 0;
};

} // namespace Dunmere

namespace Highfold {

// The quests on the map.
// TODO(first version): none are shown yet.
class QuestListView : public Kesmar::UI::UIView, public Dunmere::IQuestListView {
public:
    void InitQuest(const Quest&, bool) override {}
    Running AddNewQuest(const Quest&, bool) override { return nullptr; }
    void StartIndicateQuests() override {}
    void HideQuestTargets(bool) override {}

private:
    BOOST_DESCRIBE_CLASS(QuestListView, (Kesmar::UI::UIView), (), (), ())
};

} // namespace Highfold
