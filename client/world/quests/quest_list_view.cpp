/*
 * Hands quests to target views, which show them in the world. OnAwake makes a slot for each
 * blueprint and has to run first, since without slots no quest is shown. CreateQuestElement makes
 * the instance of a slot when a quest first needs it, then shows or hides it. InitQuest does this
 * directly, while AddNewQuest runs a coroutine that also leaves time for entries to appear. Both
 * first drop the entries whose quest has no state, as does the QuestsUpdated signal.
 */
#include "client/world/quests/quest_list_view.h"

#include "client/data/configuration/game_data.h"
#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/widgets/scroll_view_culling.h"
#include "client/level/flows/game_flow.h"
#include "client/world/quests/quest_hotspot.h"
#include "client/world/quests/quest_target_view.h"
#include "client/world/quests/quest_view.h"
#include "client/world/world_scene.h"

#include <algorithm>

namespace Highfold {

using Dunmere::QuestView;
using Dunmere::WorldScene;

void QuestListView::OnAwake() {
    UIView::OnAwake();
    Signals::Register<Dunmere::GameEvents::QuestsUpdated, &QuestListView::DestroyNonActiveQuests>(this);
    for (const auto& blueprint : QuestTargetViewBlueprints()) m_questTargetViews.push_back({blueprint, nullptr});
}

std::vector<Ref<Dunmere::IQuestTargetView>> QuestListView::QuestTargetViewBlueprints() const {
    return {m_questTargetViewBlueprint};
}

Ref<Dunmere::ILocationController> QuestListView::LocationController() const {
    return WorldScene::GameFlow()->LocationController();
}

Ref<Dunmere::IHUDController> QuestListView::HudController() const { return WorldScene::GameFlow()->HudController(); }

Ref<QuestView> QuestListView::GetQuestView(int questId) const {
    const auto found = std::ranges::find_if(m_views, [&](const auto& view) { return view->Id() == questId; });
    return found == m_views.end() ? nullptr : *found;
}

Ref<Dunmere::QuestHotspot> QuestListView::GetQuestHotspot(int questId) const {
    for (const TargetView& view : m_questTargetViews) {
        // A slot whose view has not been made yet has no hotspots to search.
        if (!view.instance) continue;
        if (const auto hotspot = view.instance->GetQuestHotspot(questId)) return hotspot;
    }
    return nullptr;
}

void QuestListView::DestroyNonActiveQuests() {
    std::erase_if(m_views, [this](const Ref<QuestView>& view) {
        if (Dunmere::Player::Instance()->GetMetaGame()->GetQuestState(view->Id())) return false;
        // The entry leaves m_hotspotViews before its object is destroyed, so that neither list
        // keeps it.
        std::erase(m_hotspotViews, view);
        Engine::destroy(view->object());
        return true;
    });
}

void QuestListView::InitQuest(const Quest& quest, bool isInit) {
    DestroyNonActiveQuests();
    CreateQuestElement(quest, isInit);
}

Running QuestListView::AddNewQuest(const Quest& quest, bool) {
    DestroyNonActiveQuests();
    // The coroutine takes the id and looks the quest up itself, so the reference need not outlast
    // this call.
    return Kesmar::RunCoroutine(object(), CoAddNewQuest(quest.id));
}

int QuestListView::CreateQuestElement(int id, bool isInit) {
    const auto progression = Dunmere::Data::GameData::Get()->GetProgressionConfig();
    if (const Quest* quest = progression->TryFindQuest(id)) return CreateQuestElement(*quest, isInit);
    Engine::Log::error("Missing quest: " + std::to_string(id));
    return 0;
}

int QuestListView::CreateQuestElement(const Quest& quest, bool isInit) {
    // A quest that has an entry is left alone, which is why outdated entries are removed before
    // this is called.
    if (GetQuestView(quest.id)) return 0;

    bool isShown = false;
    for (auto& [blueprint, instance] : m_questTargetViews) {
        // The blueprint decides, as there may be no instance yet. An instance that does not suit
        // the quest is hidden rather than destroyed, and can be shown again.
        if (blueprint->ShouldShow(quest)) {
            if (!instance)
                instance = Engine::instantiate(blueprint->ViewObject(), m_questViewContainer)
                               ->get<Dunmere::IQuestTargetView>();
            // The last argument is showCleared, so completed sub-tasks get hotspots too.
            instance->Show(*this, quest, isInit, true);
            isShown = true;
        } else if (instance) {
            instance->Hide(isInit);
        }
    }
    const std::string id = std::to_string(quest.id);
    // The id is recorded even if no view shows the quest.
    Dunmere::Player::Instance()->LocalData().questListQuests.insert(id);
    if (!isShown) Engine::Log::error("Missing quest target view for quest " + id + " (" + quest.asset + ")");
    return 0;
}

Task QuestListView::CoAddNewQuest(int questId) {
    const int added = CreateQuestElement(questId, false);
    for (int i = 0; i < added; ++i) {
        // New entries are the last ones: with 3 added to 5, these are at 5, 6 and 7, and start
        // after 0, 0.15 and 0.3 s.
        const auto view = *(m_views.end() - added + i);
        view->object()->setActive(false);
        Kesmar::RunCoroutine(object(), CoAddNewQuest(view, float(i) * SecondsBetweenEntries));
    }
    // Waits for at least one interval: 0.15 s for 0 or 1 entries, 0.45 s for 3.
    co_yield Co::Wait(float(std::max(1, added)) * SecondsBetweenEntries);
}

Task QuestListView::CoAddNewQuest(Ref<QuestView> view, float delay) {
    if (delay > 0) co_yield Co::Wait(delay);
    // It comes in from outside the list, where it would be culled.
    const auto cullTarget = view->getInChildren<Kesmar::CullTarget>(Engine::See::All);
    if (cullTarget) {
        cullTarget->setEnabled(false);
        cullTarget->object()->setActive(true);
    }
    view->object()->setActive(true);
    co_yield Co::Wait(view->Appear());
    view->IndicateNewQuest();
    if (cullTarget) {
        // Appear has ended by now, so culling may act on the entry again, and the check applies it
        // at once.
        cullTarget->setEnabled(true);
        cullTarget->CheckCulling();
    }
}

} // namespace Highfold
