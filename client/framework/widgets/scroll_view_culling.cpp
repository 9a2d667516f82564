/*
 * Switches list entries on and off by whether they overlap the viewport of the scroll view above
 * them. Each CullTarget registers with the ScrollViewCulling it finds among its parents.
 * Scrolling, registering and unregistering only set a flag, and the next late update then checks
 * all targets in one pass. OnStart and Refresh check at once, after a forced layout.
 */
#include "client/framework/widgets/scroll_view_culling.h"

#include <algorithm>
#include <cmath>

using Engine::Axis;
using Engine::Ref;
using Engine::UiRect;
using Engine::Vector2;

namespace Kesmar {

ScrollViewCulling::Listener ScrollViewCulling::OnScrolled() {
    // CheckCulling has two overloads, and the cast picks the one that only sets the flag. OnStart
    // and OnDestroy both build the listener here, so that what is removed equals what was added.
    constexpr auto check = static_cast<void (ScrollViewCulling::*)(Vector2)>(&ScrollViewCulling::CheckCulling);
    return Listener::of<check>(this);
}

void ScrollViewCulling::OnStart() {
    m_transform = get<UiRect>();
    m_scrollView = getInParents<Engine::ScrollView>();
    m_scrollView->valueChanged.add(OnScrolled());
    // Collected once: a controller that joins the content later is not arranged by a forced check.
    m_layoutControllers = m_scrollView->content()->getAllInChildren<Engine::LayoutController>();
    CheckCulling(true);
    RegisterLateUpdate();
}

void ScrollViewCulling::Register(Ref<CullTarget> target) {
    m_cullTargets.push_back(target);
    m_shouldUpdate = true;
}

void ScrollViewCulling::Unregister(Ref<CullTarget> target) {
    const auto found = std::find(m_cullTargets.begin(), m_cullTargets.end(), target);
    if (found != m_cullTargets.end()) m_cullTargets.erase(found);
    m_shouldUpdate = true;
}

void ScrollViewCulling::Refresh() {
    // May run before OnStart. The list of controllers is still empty then, so the forced layout,
    // which needs m_transform, is skipped.
    if (!m_scrollView) m_scrollView = getInParents<Engine::ScrollView>();
    if (m_scrollView) CheckCulling(true);
}

void ScrollViewCulling::CheckCulling(Vector2) { m_shouldUpdate = true; }

void ScrollViewCulling::CheckCulling(bool forceLayout) {
    if (forceLayout && !m_layoutControllers.empty()) {
        for (const auto& controller : m_layoutControllers) {
            if (!controller) continue;
            // Horizontal comes first, since heights can depend on widths. The rebuild and the
            // canvas update must precede the loop below, which reads the resulting places.
            controller->arrange(Axis::Horizontal);
            controller->arrange(Axis::Vertical);
        }
        Engine::Layout::rebuildNow(*m_transform);
        Engine::Canvas::updateAll();
    }
    // By index, with the size read anew each time, because an added target can reallocate the
    // vector and would invalidate iterators.
    for (std::size_t i = 0; i < m_cullTargets.size(); ++i) m_cullTargets[i]->CheckCulling(); // some may add others
}

void ScrollViewCulling::OnLateUpdate() {
    if (!m_shouldUpdate) return;
    // Cleared before the check, so that a target that registers during it gets another pass in a
    // later frame.
    m_shouldUpdate = false;
    CheckCulling(false);
}

void ScrollViewCulling::OnDestroy() {
    if (m_scrollView) m_scrollView->valueChanged.remove(OnScrolled());
    Behaviour::OnDestroy();
}

void CullTarget::OnAwake() {
    m_transform = get<UiRect>();
    m_graphic = get<Engine::Graphic>();
    FindCulling();
}

void CullTarget::OnStart() {
    // A second try for a target that had no list above it when it awoke. One that has registered
    // already is not entered twice.
    if (!m_culling) FindCulling();
    CheckCulling();
}

void CullTarget::FindCulling() {
    m_culling = getInParents<ScrollViewCulling>();
    if (m_culling) m_culling->Register(this);
}

void CullTarget::OnDestroy() {
    if (m_culling) m_culling->Unregister(this);
    Behaviour::OnDestroy();
}

void CullTarget::CheckCulling() {
    // Until the list has found its scroll view there is nothing to measure against. Its OnStart
    // then checks all targets registered so far.
    if (!m_culling || !m_culling->ScrollView() || !enabled()) return;
    const Engine::Rect place = RectTransformToViewportSpace(*m_transform);
    // Touching an edge counts as visible. An entry from 0.9 to 1.1 stays on, one that begins at
    // 1.05 goes off.
    const bool isVisible = place.max().x >= 0 && place.min.x <= 1 && place.max().y >= 0 && place.min.y <= 1;
    if (m_mode == Mode::DisableObject) {
        if (object()->isActiveSelf() != isVisible) object()->setActive(isVisible);
    } else if (m_graphic && m_graphic->enabled() != isVisible) {
        m_graphic->setEnabled(isVisible);
    }
}

Engine::Rect CullTarget::RectTransformToViewportSpace(const UiRect& rect) const {
    const Ref<UiRect> viewport = m_culling->ScrollView()->viewport();
    const Engine::Pose toView = viewport->toWorld().inverse() * rect.toWorld();
    const Vector2 one = toView.point(rect.rect().min), other = toView.point(rect.rect().max());
    const Engine::Rect view = viewport->rect();
    const Vector2 share{1 / view.size.x, 1 / view.size.y};
    // Measured from the upper left, with y turned round. In a view from -400 to 0, an entry from
    // -200 to -100 begins 100 below the top, so it gets y 0.25 and height 0.25.
    const Vector2 upperLeft{std::min(one.x, other.x) - view.min.x, view.max().y - std::max(one.y, other.y)};
    return {upperLeft * share, Vector2{std::abs(other.x - one.x), std::abs(other.y - one.y)} * share};
}

} // namespace Kesmar
