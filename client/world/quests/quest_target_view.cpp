/*
 * Turns a quest into hotspots on the current location. Show takes the visuals from the location
 * controller of the list before ShowHotspot looks for placeholders in them. Finished hotspots then
 * go, and ShowSingleQuest or ShowSubTasks adds those that are lacking. CreateQuestHotspot puts
 * each one on its placeholder, which it hides. m_questHotspots is searched by quest id, so showing
 * a quest again makes no second hotspot. Hide keeps the hotspots, while Clear destroys them.
 */
#include "client/world/quests/quest_target_view.h"

#include "client/data/configuration/game_data.h"
#include "client/data/player.h"
#include "client/framework/platform/screen_utils.h"
#include "client/world/map/location_controller.h"
#include "client/world/map/location_visuals.h"
#include "client/world/quests/quest_hotspot.h"
#include "client/world/quests/quest_list_view.h"
#include "engine/interface/canvas.h"

#include <algorithm>
#include <utility>

namespace Highfold {

void QuestTargetUniversalView::OnAwake() {
    UIView::OnAwake();
    Init();
}

void QuestTargetUniversalView::Init() {
    if (!std::exchange(m_isInitialized, true)) Disappear();
}

void QuestTargetUniversalView::SetLocationVisuals(Ref<Dunmere::LocationVisuals> visuals) {
    // Init comes before the activation: an OnAwake that runs later finds the flag set and does not
    // hide the view again.
    Init();
    m_visuals = visuals;
    object()->setActive(true);
    get<Engine::CanvasGroup>()->alpha = 1;
}

void QuestTargetUniversalView::Show(Dunmere::IQuestListView& questListView, const Quest& quest, bool instant,
                                    bool showCleared) {
    SetLocationVisuals(questListView.LocationController()->LocationVisuals());
    ShowHotspot(quest, instant, showCleared);
}

Running QuestTargetUniversalView::Hide(bool) {
    Disappear();
    return nullptr;
}

void QuestTargetUniversalView::Clear() {
    Disappear();
    DestroyHotspots();
}

void QuestTargetUniversalView::DestroyHotspots() {
    for (auto& hotspot : m_questHotspots) DestroyObject(hotspot);
    m_questHotspots.clear();
}

// The ticks of a group that is over would stand among the hotspots of the next one.
void QuestTargetUniversalView::DestroyFinishedHotspots() {
    const auto metaGame = Dunmere::Player::Instance()->GetMetaGame();
    for (auto& hotspot : m_questHotspots) {
        if (!hotspot || !hotspot->GetQuest()) continue;
        const Quest& quest = *hotspot->GetQuest();
        // A sub-task is judged by the state of its group, so a completed one keeps its hotspot for
        // as long as the group goes on.
        if (!metaGame->GetQuestState(quest.parentGroup > 0 ? quest.parentGroup : quest.id)) DestroyObject(hotspot);
    }
    // Erased only after the loop, which must not change the vector it walks over.
    std::erase(m_questHotspots, nullptr);
}

Ref<Dunmere::QuestHotspot> QuestTargetUniversalView::GetQuestHotspot(int questId) const {
    const auto found = std::ranges::find_if(m_questHotspots, [&](const auto& hotspot) {
        return hotspot && hotspot->GetQuest() && hotspot->GetQuest()->id == questId;
    });
    return found == m_questHotspots.end() ? nullptr : *found;
}

static void LogMissingHotspot(const Quest& quest) {
    Engine::Log::error("Missing location hotspot for quest " + std::to_string(quest.id) + ": " + quest.hotspot);
}

void QuestTargetUniversalView::ShowHotspot(const Quest& quest, bool instant, bool showCleared) {
    if (quest.parentGroup > 0) return;
    DestroyFinishedHotspots();
    if (quest.subTasks.IsEmpty()) {
        ShowSingleQuest(quest, instant);
    } else {
        ShowSubTasks(quest, instant, showCleared);
    }
}

void QuestTargetUniversalView::ShowSingleQuest(const Quest& quest, bool instant) {
    if (GetQuestHotspot(quest.id)) return;
    // A single quest stands alone, so all other hotspots go, even when the quest turns out to have
    // no state and none is added.
    DestroyHotspots();
    const auto placeholder = m_visuals->FindHotspot(quest.hotspot);
    if (!Dunmere::Player::Instance()->GetMetaGame()->GetQuestState(quest.id)) return;
    if (!placeholder) return LogMissingHotspot(quest);
    CreateQuestHotspot(quest, placeholder, 0, instant);
}

void QuestTargetUniversalView::ShowSubTasks(const Quest& group, bool instant, bool showCleared) {
    const auto progression = Dunmere::Data::GameData::Get()->GetProgressionConfig();
    const auto metaGame = Dunmere::Player::Instance()->GetMetaGame();
    int order = 0;
    for (int i = 0; i < group.subTasks.Count(); ++i) {
        if (GetQuestHotspot(group.subTasks[i])) continue;
        const Quest& subTask = progression->GetQuest(group.subTasks[i]);
        // The place goes by i and not by order, so a skipped sub-task leaves its place free: if
        // the second of three is skipped, the third still asks for index 2, though its order is 1.
        const auto placeholder = FindPlaceholder(group, subTask, i);
        const bool isActive = metaGame->GetQuestState(subTask.id) != nullptr;
        if (!placeholder) {
            // A lacking placeholder is an error only for an active sub-task; any other is passed
            // over without a message.
            if (isActive) LogMissingHotspot(subTask);
        } else if (isActive || (showCleared && metaGame->HasCompletedQuest(subTask.id))) {
            CreateQuestHotspot(subTask, placeholder, order++, instant);
        }
    }
}

QuestTargetUniversalView::Placeholder QuestTargetUniversalView::FindPlaceholder(const Quest& group,
                                                                                const Quest& subTask, int index) const {
    if (group.groupType == Core::GameShared::QuestGroupType::Location) return m_visuals->FindHotspot(subTask.hotspot);
    const auto& lineUp = m_visuals->LineUpHotspots();
    // A line-up of 3 serves the indices 0 to 2; index 3 gets none.
    return index < std::ssize(lineUp) ? lineUp[std::size_t(index)] : nullptr;
}

void QuestTargetUniversalView::CreateQuestHotspot(const Quest& quest, Placeholder placeholder, int order,
                                                  bool instant) {
    const auto hotspot = Engine::instantiate(m_hotspotBlueprint, m_hotspotContainer);
    const auto rect = hotspot->get<Engine::UiRect>();
    hotspot->setName(placeholder->name());
    rect->setPosition(placeholder->transform()->position());
    // If the placeholder has a UiRect, its local position replaces the world position set just
    // before.
    if (const auto place = placeholder->get<Engine::UiRect>()) rect->setLocalPosition(place->localPosition());
    hotspot->SetTargetPosition(placeholder->TargetPosition());
    hotspot->SetContentRect(placeholder->ContentRect());
    hotspot->SetCompletionFxOverride(placeholder->CompletionFxOverride());
    // Has to follow the placement, since it multiplies the anchored position.
    ScaleForCurrentAspectRatio(*rect);
    placeholder->object()->setActive(false);
    // The pointer is needed only during the call, as SetQuest stores a copy. It comes after the
    // placement because it also activates the hotspot.
    hotspot->SetQuest(&quest, order, instant);
    m_questHotspots.push_back(hotspot);
}

void QuestTargetUniversalView::ScaleForCurrentAspectRatio(Engine::UiRect& rect) {
    const float ratio = Dunmere::ScreenUtils::AspectRatioCorrectionX();
    // The ratio has to be above 0, and the scale is then never below 1: ratios of 0.8 and 1.25
    // both give 1.25, which moves an anchored position of (100, 40) to (125, 50).
    const float scale = std::max(ratio, 1 / ratio);
    rect.setLocalScale({scale, scale, scale});
    rect.setAnchoredPosition(rect.anchoredPosition() * scale);
}

} // namespace Highfold
