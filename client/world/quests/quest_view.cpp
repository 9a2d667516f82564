/*
 * Fills the list entry of one quest and lets a pulse run on it while the quest is new. SetQuest
 * keeps a copy of the quest, sets the title or the icon, and ends in QuestsUpdated, which writes
 * the counter of a grind quest; the later signals take that same path. IndicateNewQuest borrows a
 * NewQuestIndication from the pool and puts it under the entry, and the indication gives itself
 * back.
 */
#include "client/world/quests/quest_view.h"

#include "client/data/player.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/kesmar_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level/flows/game_flow.h"
#include "client/world/quests/hint_arrow.h"
#include "client/world/quests/quest_data.h"
#include "client/world/quests/quest_popups.h"
#include "client/world/world_scene.h"
#include "core/meta/state/synced_save_data.h"

namespace Dunmere {

using Core::GameShared::QuestType;

void NewQuestIndication::OnAwake() {
    UIView::OnAwake();
    Signals::Register<Kesmar::KesmarEvents::PopupOpened, &NewQuestIndication::PopupOpened>(this);
}

void NewQuestIndication::PopupOpened(Ref<Kesmar::UI::Popup>) {
    // An empty m_indicatedView means that this object has already been given back, so a popup
    // cannot return it to the pool twice.
    if (m_indicatedView) Dispose();
}

void NewQuestIndication::Indicate(Ref<QuestView> view) {
    m_indicatedView = view;
    Kesmar::RunCoroutine(object(), CoIndicate());
}

Task NewQuestIndication::CoIndicate() {
    m_animator->play();
    co_yield Co::Wait(m_animator);
    Dispose();
}

// Reached from CoIndicate once the clip has ended, or from a popup while it still plays. In the
// second case the waiting coroutine has to be stopped: it would wake later and dispose of an
// object that may by then serve another entry.
void NewQuestIndication::Dispose() {
    m_indicatedView = nullptr;
    m_animator->stop();
    Kesmar::StopAllCoroutines(object());
    Kesmar::SceneObjectPool::Dispose(object());
}

void QuestView::OnStart() {
    UIView::OnStart();
    Signals::Register<GameEvents::QuestsUpdated, &QuestView::QuestsUpdated>(this);
}

void QuestView::SetQuest(const Quest& quest, bool isHotspotQuest) {
    if (!FindTag("counterVisible")) ReloadTags(); // only once: a second search would miss what the tags have hidden
    m_quest = quest;
    // A hotspot quest gets its own title and leaves the image as it was. Another quest gets its
    // icon, and if it has none, the sprite set before stays.
    if (isHotspotQuest) {
        SetTagContent("title", Data::QuestData::GetLocalizationHotspot(quest.id));
    } else if (const auto icon = QuestCompletedPopup::GetQuestIcon(quest, false)) {
        m_image->setSprite(icon);
    }
    SetTagContent("counterVisible", quest.type == QuestType::Grind);
    SetTagContent("isSubTask", false);
    QuestsUpdated();
}

void QuestView::QuestsUpdated() {
    if (!get<QuestView>()) return; // the list has destroyed it on the same signal
    if (m_quest && m_quest->type == QuestType::Grind) UpdateGrindProgress();
}

void QuestView::UpdateGrindProgress() {
    const auto state = Player::Instance()->GetMetaGame()->GetQuestState(Id());
    // Needs a quest, as value() throws without one. With a grindAmount of 5 and a count of 3 this
    // gives "3/5"; a quest without a state yet gives "0/5".
    SetTagContent("counterAmount",
                  std::to_string(state ? state->count : 0) + "/" + std::to_string(m_quest.value().grindAmount));
}

void QuestView::Clicked() {
    if (m_quest) WorldScene::GameFlow()->QuestSelected(*m_quest);
}

void QuestView::IndicateNewQuest() {
    // m_indication is not cleared when the pulse ends, and the pooled object may since have gone
    // to another entry. So it is asked which view it serves, and its mere presence proves nothing.
    const bool isIndicated = m_indication && m_indication->IndicatedView() == Ref<QuestView>(this);
    if (isIndicated || HintArrow::IsIndicating()) return;
    m_indication = Kesmar::SceneObjectPool::New(m_newQuestIndication->object())->get<NewQuestIndication>();
    m_indication->transform()->setParent(transform(), Engine::Keep::Local);
    m_indication->transform()->setLocalScale({1, 1, 1});
    m_indication->Indicate(this);
}

Running QuestView::Appear() { return Kesmar::RunCoroutine(object(), CoAppear()); }

Task QuestView::CoAppear() {
    m_animator->play(m_animations.appear->name());
    co_yield Co::Wait(m_animator);
}

} // namespace Dunmere
