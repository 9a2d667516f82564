/*
 * Keeps the marker of one quest in step with the meta game. SetQuest stores a copy of the quest,
 * runs a first UpdateState and registers for QuestsUpdated, which runs UpdateState again. There
 * ReadQuestState works out whether the quest still goes on and can be tapped, ShowQuest writes the
 * tags, and Disappear takes them away. m_isCompleted carries over between updates and tells
 * Disappear a first call from a later one. A tap claims a sub-task or selects the quest in the
 * game flow.
 */
#include "client/world/quests/quest_hotspot.h"

#include "client/data/configuration/game_data.h"
#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level/flows/game_flow.h"
#include "client/level/flows/quest_level_flow.h"
#include "client/world/quests/quest_data.h"
#include "client/world/world_scene.h"

#include <algorithm>
#include <utility>

namespace Dunmere {

Ref<Engine::Sprite> QuestHotspotSprites::GetSprite(Core::GameShared::QuestHotspotIcon type) const {
    const auto found = std::ranges::find(m_sprites, type, &Item::type);
    return found == m_sprites.end() ? nullptr : found->sprite;
}

static MetaGame& PlayersQuests() { return *Player::Instance()->GetMetaGame(); }

void QuestHotspot::SetQuest(const Quest* quest, int, bool) {
    // The same quest on an active hotspot changes nothing, so m_isCompleted keeps its value; an
    // inactive hotspot is set up again.
    if (quest && m_quest && quest->id == m_quest->id && object()->isActiveSelf()) return;
    m_quest = quest ? std::optional(*quest) : std::nullopt;
    object()->setActive(quest != nullptr);
    // A quest that is completed by now starts with true, so the first Disappear clears its tags at
    // once.
    m_isCompleted = quest && PlayersQuests().HasCompletedQuest(quest->id);
    if (!quest || !quest->subTasks.IsEmpty()) return;

    if (!std::exchange(m_tagsReloaded, true)) ReloadTags();
    UpdateState();
    Signals::Register<GameEvents::QuestsUpdated, &QuestHotspot::QuestsUpdated>(this);
}

void QuestHotspot::QuestsUpdated() {
    if (get<QuestHotspot>()) UpdateState(); // else it has been destroyed in this frame
}

void QuestHotspot::UpdateState() {
    if (!m_quest) return;
    const bool isCompleted = PlayersQuests().HasCompletedQuest(m_quest->id);
    SetTagContent("isCleared", ShowCleared() && isCompleted);
    if (!ReadQuestState(isCompleted)) return Disappear();

    ShowQuest(isCompleted);
    object()->setActive(!m_shouldHideHotspots);
    if (m_shouldHideHotspots) {
        Signals::Register<GameEvents::QuestGroupFlowResumed, &QuestHotspot::QuestGroupFlowResumed>(this);
    }
    if (isCompleted) {
        Disappear();
    } else if (m_isCompleted && ShowCleared()) {
        // Reached when a sub-task that counted as completed no longer is: with the flag reset, a
        // later completion is shown again.
        m_isCompleted = false;
        Appear();
    }
}

bool QuestHotspot::ReadQuestState(bool isCompleted) {
    const MetaGame& quests = PlayersQuests();
    if (!IsSubTask()) {
        if (!quests.GetQuestState(m_quest->id) && object()->isActive()) return false;
        m_isInteractable = true;
        m_shouldHideHotspots = false;
        return true;
    }

    const int groupId = m_quest->parentGroup;
    const auto group = quests.GetQuestState(groupId);
    if (!group || quests.HasCompletedQuest(groupId)) return false;
    const auto groupType = Data::GameData::Get()->GetProgressionConfig()->GetQuest(groupId).groupType;
    // A group with a count of 1 but no completed sub-task has not begun, so unless its type is
    // Item, its hotspots stay hidden and wait for QuestGroupFlowResumed.
    const bool hasBegun = group->count != 0 && quests.GetCompletedSubTaskCount(groupId) != 0;
    m_shouldHideHotspots = groupType != Core::GameShared::QuestGroupType::Item && !hasBegun;
    m_isInteractable = !isCompleted && quests.HasUnclaimedSubTasks(groupId);
    return true;
}

void QuestHotspot::ShowQuest(bool isCompleted) {
    SetTagContent("isActive", !isCompleted);
    SetTagContent("isCompleted", isCompleted);
    SetTagContent("interactable", m_isInteractable);
    SetTagContent("hotspotTitle", Data::QuestData::GetLocalizationHotspot(m_quest->id));
    if (!m_questHotspotSprites) return;
    const auto icon = m_questHotspotSprites->GetSprite(m_quest->hotspotIcon);
    SetTagContent("hotspotIcon", icon);
    SetTagContent("hotspotIconVisible", bool(icon));
}

// In two steps, so that the player gets to see a quest as completed: the tags go with the next update.
void QuestHotspot::Disappear() {
    // False means a first call, which only sets the flag and leaves the tags of ShowQuest in
    // place; a call that finds it true goes on to clear them.
    if (!std::exchange(m_isCompleted, true)) return;
    // With ShowCleared a completed sub-task keeps its tick while the other two tags go.
    SetTagContent("isCleared", ShowCleared() && PlayersQuests().HasCompletedQuest(m_quest->id));
    SetTagContent("isCompleted", false);
    SetTagContent("isActive", false);
}

void QuestHotspot::QuestGroupFlowResumed(QuestGroupFlow& flow) {
    if (!m_shouldHideHotspots || !m_quest || flow.GetQuest().id != m_quest->parentGroup) return;
    const auto group = PlayersQuests().GetQuestState(m_quest->parentGroup);
    // With a count of 0 the hotspot stays hidden until a later signal finds more.
    if (group && group->count > 0) Appear();
}

void QuestHotspot::Clicked() {
    if (!m_quest) return;
    // Claiming comes before selecting: while the group has unclaimed sub-tasks, a tap does not
    // reach QuestSelected.
    if (IsSubTask() && PlayersQuests().HasUnclaimedSubTasks(m_quest->parentGroup)) {
        Kesmar::RunCoroutine(object(), CoClaimSubTask());
        return;
    }
    WorldScene::GameFlow()->QuestSelected(*m_quest);
    OnQuestSelected.fire(*m_quest);
}

Task QuestHotspot::CoClaimSubTask() {
    PlayersQuests().ClaimSubTask(m_quest->id);
    co_yield Co::Wait(WorldScene::GameFlow()->RefreshFlow(false));
}

} // namespace Dunmere
