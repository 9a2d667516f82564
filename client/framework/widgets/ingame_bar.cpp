/*
 * Slides a bar sideways between two stored positions, leaving its height alone.
 */
#include "client/framework/widgets/ingame_bar.h"

#include "client/framework/tasks/wait_until_time.h"
#include "engine/interface/ui_rect.h"

#include <algorithm>

void IngameBar::SetPosition(float x) {
    const auto rect = get<Engine::UiRect>();
    rect->setAnchoredPosition({x, rect->anchoredPosition().y});
}

void IngameBar::ShowBarMovement(bool show) {
    // A request made during a slide is dropped, not queued.
    if (m_coroutine) return;
    const float target = show ? m_screenPosition.InScreenPosition : m_screenPosition.OutScreenPosition;
    m_coroutine = Engine::start(this, Slide(target));
}

Engine::Routine IngameBar::Slide(float target) {
    // Starts from where the bar is now, so showing a bar that is already in place causes no jump.
    const float from = get<Engine::UiRect>()->anchoredPosition().x;
    WaitUntilTime0_1 slide(m_movementPeriod,
                           [=, this](float t) { SetPosition(Engine::mix(from, target, std::min(t, 1.f))); });
    co_yield slide;
}
