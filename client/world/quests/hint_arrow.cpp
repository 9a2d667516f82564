/*
 * Takes hint arrows from a pool, hangs them on their target and plays their clip once. `Indicate`
 * sets an arrow up and starts its coroutine, and the end of the clip or an opening popup leads to
 * `Dispose`. A set shared by all arrows records those in use and answers `IsIndicating`.
 */
#include "client/world/quests/hint_arrow.h"

#include "client/framework/components/scene_object_pool.h"
#include "client/framework/signals/kesmar_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/quests/quest_view.h"

namespace Dunmere {

void HintArrow::OnAwake() {
    UIView::OnAwake();
    m_transform = get<Engine::UiRect>();
}

void HintArrow::OnDestroy() {
    // An arrow can be destroyed along with its target without passing through `Dispose`. Its raw
    // pointer must leave the set here too, and erasing an absent one does nothing.
    s_activeInstances->erase(this);
    UIView::OnDestroy();
}

Ref<HintArrow> HintArrow::Indicate(Ref<Engine::SceneObject> target) {
    const auto arrow = Kesmar::SceneObjectPool::New(FTUE::HintArrowBlueprint())->get<HintArrow>();
    const auto wishes = target->get<HintArrowTarget>();
    arrow->m_transform->setParent(target->transform(), Engine::Keep::Local);
    // A pooled arrow may carry the scale and offset of its last use, so both are set anew.
    arrow->m_transform->setLocalScale({1, 1, 1});
    arrow->m_transform->setAnchoredPosition(wishes ? wishes->Offset() : Vector2());
    if (wishes) arrow->SetDirection(wishes->Direction());

    s_activeInstances->insert(arrow.get());
    Kesmar::RunCoroutine(arrow->object(), arrow->CoAnimate());
    Signals::Register<Kesmar::KesmarEvents::PopupOpened, &HintArrow::PopupOpened>(arrow.get());
    return arrow;
}

// Degrees turn counter-clockwise from an arrow that points right, so down is -90 and up is 90.
static float AngleOf(HintArrow::Direction direction) {
    switch (direction) {
    case HintArrow::Direction::Down:
        return -90;
    case HintArrow::Direction::Left:
        return 180;
    case HintArrow::Direction::Up:
        return 90;
    default:
        return 0;
    }
}

void HintArrow::SetDirection(Direction direction) { m_transform->setLocalAngles({0, 0, AngleOf(direction)}); }

Task HintArrow::CoAnimate() {
    // Transparent graphics keep the arrow unseen during the waits below, which let an active quest
    // indication finish first and the clip's object become active.
    for (const auto& graphic : m_graphicsToHideInitially) graphic->setColour(graphic->colour().withAlpha(0));
    const auto indication = m_transform->parent()->getInChildren<NewQuestIndication>();
    while (indication && indication->object()->isActive()) co_yield nullptr;
    while (!m_animator->object()->isActive()) co_yield nullptr;
    m_animator->play();
    co_yield Co::Wait(m_animator);
    Dispose();
}

// Everything tied to this use ends before the arrow is back in the pool. A coroutine or popup
// handler left behind would act on its next use.
void HintArrow::Dispose() {
    m_animator->stop();
    Kesmar::StopAllCoroutines(object());
    Signals::Unregister<Kesmar::KesmarEvents::PopupOpened, &HintArrow::PopupOpened>(this);
    Kesmar::SceneObjectPool::Dispose(object());
    s_activeInstances->erase(this);
}

} // namespace Dunmere
