#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "engine/interface/ui_rect.h"

#include <vector>

namespace Dunmere {

class IHUDController;
class ILocationController;
class IQuestTargetView;
class QuestHotspot;
class QuestView;

// What the level flows and the views of their targets need of the list of quests.
class IQuestListView {
public:
    virtual ~IQuestListView() = default;
    virtual void InitQuest(const Quest& quest, bool isInit) = 0; // one that the player knows
    virtual Running AddNewQuest(const Quest& quest, bool restoreHUD) = 0;
    virtual void StartIndicateQuests() = 0;
    virtual void HideQuestTargets(bool instant) = 0;
    virtual Ref<QuestView> GetQuestView(int questId) const = 0; // these two may be none
    virtual Ref<QuestHotspot> GetQuestHotspot(int questId) const = 0;
    virtual Ref<ILocationController> LocationController() const = 0;
    virtual Ref<IHUDController> HudController() const = 0;
};

} // namespace Dunmere

namespace Highfold {

class QuestTargetUniversalView;

// The quests of the world. It makes no entries for them: its target views show them as hotspots at their location.
class QuestListView : public Kesmar::UI::UIView, public Dunmere::IQuestListView {
public:
    void InitQuest(const Quest& quest, bool isInit) override;
    Running AddNewQuest(const Quest& quest, bool restoreHUD) override;
    void StartIndicateQuests() override {}
    void HideQuestTargets(bool) override {}
    Ref<Dunmere::QuestView> GetQuestView(int questId) const override;
    Ref<Dunmere::QuestHotspot> GetQuestHotspot(int questId) const override;
    Ref<Dunmere::ILocationController> LocationController() const override;
    Ref<Dunmere::IHUDController> HudController() const override;

    std::vector<Ref<Dunmere::IQuestTargetView>> QuestTargetViewBlueprints() const;
    // Both tell how many entries they have added to the end of the list.
    int CreateQuestElement(const Quest& quest, bool isInit);
    int CreateQuestElement(int id, bool isInit);
    void DestroyNonActiveQuests();
    Task CoAddNewQuest(Ref<Dunmere::QuestView> view, float delay); // lets a hidden entry appear

    void OnAwake() override;

private:
    static constexpr float SecondsBetweenEntries = 0.15f;

    struct TargetView {
        Ref<Dunmere::IQuestTargetView> blueprint, instance; // made when the first quest needs it
    };

    Task CoAddNewQuest(int questId);

    Ref<Engine::UiRect> m_questViewContainer;
    Ref<QuestTargetUniversalView> m_questTargetViewBlueprint;
    std::vector<Ref<Dunmere::QuestView>> m_views, m_hotspotViews;
    std::vector<TargetView> m_questTargetViews;

    BOOST_DESCRIBE_CLASS(QuestListView, (Kesmar::UI::UIView), (), (),
                         (m_questViewContainer, m_questTargetViewBlueprint, m_views, m_hotspotViews))
};

} // namespace Highfold
