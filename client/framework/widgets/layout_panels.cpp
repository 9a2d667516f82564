/*
 * Holds three layout helpers. The flow panel keeps its own list of children and places them along
 * one axis when asked, the scroll list stacks each element as it is added, and the layout element
 * caps a preferred size.
 */
#include "client/framework/widgets/layout_panels.h"

#include "client/framework/support/transform_extensions.h"

#include <algorithm>

using Engine::Axis;
using Engine::Ref;
using Engine::UiRect;
using Engine::Vector2;

namespace Kesmar::UI {

void LayoutFlowPanel::OnAwake() { m_transform = get<UiRect>(); }

void LayoutFlowPanel::SetAlignment(AlignmentType alignment) {
    if (alignment == m_alignment) return;
    m_alignment = alignment;
    LayoutChildren();
}

void LayoutFlowPanel::Add(Ref<UiRect> child) {
    // Children may be added before the panel has woken.
    if (!m_transform) m_transform = get<UiRect>();
    SetUIParent(child, m_transform, false);
    m_children.push_back(child);
}

void LayoutFlowPanel::LayoutChildren() {
    const Axis axis = m_alignment >= AlignmentType::HorizontalLeft ? Axis::Horizontal : Axis::Vertical;
    float length = 0;
    for (const auto& child : m_children) length += along(axis, child->size());
    const float shares[] = {0, 0.5f, 1}; // of the free room that lie before the children
    // The order of the enum matters: values from 3 up are horizontal, and the remainder by 3 picks
    // the share. A centred panel of 100 with 60 of children starts at 20.
    float start = (along(axis, m_transform->size()) - length) * shares[int(m_alignment) % 3];
    for (const auto& child : m_children) {
        // Up is positive, so going down a column needs negative offsets.
        child->setAnchoredPosition(axis == Axis::Horizontal ? Vector2{start, 0} : Vector2{0, -start});
        start += along(axis, child->size());
    }
    if (m_expandSelf) m_transform->setSize(axis, length);
}

void LayoutFlowPanel::Clear() {
    for (auto& child : m_children) DestroyObject(child);
    m_children.clear();
}

void VerticalScrollList::wake() { content()->setSize(Axis::Vertical, m_contentHeight); }

void VerticalScrollList::Add(Ref<UiRect> element) {
    const float height = element->sizeDelta().y;
    const Engine::Vector3 place = element->localPosition();
    element->setParent(content());
    element->setLocalScale({1, 1, 1});
    // Places the middle of the element, which suits a centred pivot: a first element 40 high sits
    // at -20 and the next one begins at -40.
    element->setLocalPosition({place.x, m_nextElementY - height * 0.5f, place.z});
    m_nextElementY -= height;
    m_contentHeight += height;
    content()->setSize(Axis::Vertical, m_contentHeight);
    setNormalisedPosition(Axis::Vertical, 0);
}

Engine::LayoutSize MaxSizeLayoutElement::layoutSize(Axis axis) const {
    const float limit = axis == Axis::Horizontal ? m_maxWidth : m_maxHeight;
    Engine::LayoutSize size = LayoutElement::layoutSize(axis);
    // With a limit of 300, a preference of 420 becomes 300 and one of 200 stays.
    size.preferred = limit < 0 ? -1 : std::min(limit, Engine::Layout::sizeOf(*object(), axis, this).preferred);
    return size;
}

} // namespace Kesmar::UI
