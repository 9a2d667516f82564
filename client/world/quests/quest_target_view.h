#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "engine/interface/ui_rect.h"

#include <vector>

namespace Dunmere {

class IQuestListView;
class LocationVisuals;
class QuestHotspot;
class QuestHotspotPlaceholder;

// Shows where the player has to go for a kind of quests.
class IQuestTargetView {
public:
    virtual ~IQuestTargetView() = default;
    virtual bool ShouldShow(const Quest& quest) const = 0; // its template is asked
    virtual void Show(IQuestListView& questListView, const Quest& quest, bool instant, bool showCleared) = 0;
    virtual Running Hide(bool instant) = 0;
    virtual Ref<QuestHotspot> GetQuestHotspot(int questId) const = 0; // or none
    virtual Ref<Engine::SceneObject> ViewObject() const = 0;
    virtual void Clear() = 0;
};

} // namespace Dunmere

namespace Highfold {

// Puts hotspots on the placeholders of the location: one for a single quest, or one for each sub-task of a group.
class QuestTargetUniversalView : public Kesmar::UI::UIView, public Dunmere::IQuestTargetView {
public:
    bool ShouldShow(const Quest&) const override { return true; }
    void Show(Dunmere::IQuestListView& questListView, const Quest& quest, bool instant, bool showCleared) override;
    Running Hide(bool instant) override;
    Ref<Dunmere::QuestHotspot> GetQuestHotspot(int questId) const override;
    Ref<Engine::SceneObject> ViewObject() const override { return object(); }
    void Clear() override;

    void Init();
    void SetLocationVisuals(Ref<Dunmere::LocationVisuals> visuals);
    void ShowHotspot(const Quest& quest, bool instant, bool showCleared); // nothing for a sub-task: its group shows it
    void Disappear() { object()->setActive(false); }
    // The background grows to cover a screen of another shape, and what lies on it has to follow.
    static void ScaleForCurrentAspectRatio(Engine::UiRect& rect);

    void OnAwake() override;

private:
    using Placeholder = Ref<Dunmere::QuestHotspotPlaceholder>;

    void ShowSingleQuest(const Quest& quest, bool instant);
    void ShowSubTasks(const Quest& group, bool instant, bool showCleared);
    Placeholder FindPlaceholder(const Quest& group, const Quest& subTask, int index) const;
    void CreateQuestHotspot(const Quest& quest, Placeholder placeholder, int order, bool instant);
    void DestroyHotspots();
    void DestroyFinishedHotspots();

    Ref<Dunmere::QuestHotspot> m_hotspotBlueprint;
    Ref<Engine::UiRect> m_hotspotContainer;

    Ref<Dunmere::LocationVisuals> m_visuals;
    std::vector<Ref<Dunmere::QuestHotspot>> m_questHotspots;
    bool m_isInitialized = false;

    BOOST_DESCRIBE_CLASS(QuestTargetUniversalView, (Kesmar::UI::UIView), (), (),
                         (m_hotspotBlueprint, m_hotspotContainer))
};

} // namespace Highfold
