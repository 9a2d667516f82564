/*
 * Divides the room of a rectangle among its children, in a line or in a grid, and fits rectangles
 * to their content or to an aspect. Groups take part in both passes of the layout: `measure`
 * reports what the children need together, and `arrange` hands out the room that was really given.
 * Both work on the list from `children`, and each place ends in `put`. Changes from outside merely
 * queue a new layout, while those made during a rebuild are ignored by `Layout::refresh`.
 */
#include "engine/interface/layout_groups.h"

#include <algorithm>
#include <cmath>

namespace Engine {

void LayoutGroup::enable() { Layout::refresh(*this); }
void LayoutGroup::disable() { Layout::refresh(*this); }
void LayoutGroup::childrenChanged() { Layout::refresh(*this); }
void LayoutGroup::rectChanged() { Layout::refresh(*this); }

// The pointers do not own the children, so the list is made anew for each pass and not kept.
std::vector<UiRect*> LayoutGroup::children() const {
    std::vector<UiRect*> children;
    const Ref<Transform> place = transform();
    for (int i = 0; i < place->childCount(); ++i) {
        const Ref<UiRect> child = place->child(i)->get<UiRect>(); // none when it is marked for destruction
        if (!child || !child->object()->isActive()) continue;
        const Ref<LayoutElement> element = child->get<LayoutElement>();
        // An element that is switched off cannot take its object out of the layout.
        if (!element || !element->enabled() || !element->ignoresLayout()) children.push_back(child.get());
    }
    return children;
}

float LayoutGroup::paddingOf(Axis axis) const {
    return axis == Axis::Horizontal ? m_padding.left + m_padding.right : m_padding.top + m_padding.bottom;
}

// Below 0 when the padding is larger than the rectangle.
float LayoutGroup::roomIn(Axis axis) const { return along(axis, as<UiRect>(transform())->size()) - paddingOf(axis); }

// Distances run from the left and from the top, but the vertical alignment counts from below,
// hence `1 - y`. A width of 300 with padding 10 on both sides, 100 used and alignment 0.5 starts
// at 10 + 180 * 0.5 = 100. If more is used than there is room, the excess spills over by the same
// shares.
float LayoutGroup::startOf(Axis axis, float used) const {
    const float before = axis == Axis::Horizontal ? m_alignment.x : 1 - m_alignment.y;
    return (axis == Axis::Horizontal ? m_padding.left : m_padding.top) + (roomIn(axis) - used) * before;
}

// Pins the child to the left or upper edge along this axis and leaves the other axis as it is,
// since the two are arranged in separate steps.
void LayoutGroup::put(UiRect& child, Axis axis, float start, float size) {
    Vector2 min = child.anchorMin(), max = child.anchorMax();
    along(axis, min) = along(axis, max) = axis == Axis::Horizontal ? 0 : 1;
    child.setAnchors(min, max);
    child.setSize(axis, size);
    Vector2 position = child.anchoredPosition();
    if (axis == Axis::Horizontal) {
        position.x = start + size * child.pivot().x;
    } else {
        // Up is positive, so places below the upper edge are negative: start 10, size 40 and pivot
        // 0.5 give -30.
        position.y = -start - size * (1 - child.pivot().y);
    }
    child.setAnchoredPosition(position);
}

LayoutSize LineLayout::sizeOf(const UiRect& child, Axis axis) const {
    // A child whose size the group does not set reports its present size as minimum and preferred,
    // so it neither shrinks nor grows.
    if (axis == Axis::Horizontal ? m_setsWidth : m_setsHeight) return Layout::sizeOf(*child.object(), axis);
    const float size = along(axis, child.size());
    return {size, size, 0};
}

void LineLayout::measure(Axis axis) {
    LayoutSize total{0, 0, 0};
    int count = 0;
    for (const UiRect* child : children()) {
        const LayoutSize size = sizeOf(*child, axis);
        // Along the line the sizes add up; across it the largest child decides.
        if (axis == m_line) {
            total.min += size.min;
            total.preferred += size.preferred;
            total.flexible += size.flexible;
            ++count;
        } else {
            total.min = std::max(total.min, size.min);
            total.preferred = std::max(total.preferred, size.preferred);
            total.flexible = std::max(total.flexible, size.flexible);
        }
    }
    // Across the line `count` stays 0, so no spacing is added there.
    const float extra = paddingOf(axis) + m_spacing * float(std::max(0, count - 1));
    total.min += extra;
    total.preferred += extra;
    setLayoutSize(axis, total);
}

void LineLayout::arrange(Axis axis) {
    const std::vector<UiRect*> children = this->children();
    if (children.empty()) return;
    if (axis != m_line) {
        const float room = roomIn(axis);
        for (UiRect* child : children) {
            const LayoutSize wanted = sizeOf(*child, axis);
            const bool isSet = axis == Axis::Horizontal ? m_setsWidth : m_setsHeight;
            // Across the line a flexible child takes the whole room, any other its preferred size
            // as far as that fits. One that the group does not size keeps its own, even if it
            // sticks out.
            const float size = !isSet                ? wanted.preferred
                               : wanted.flexible > 0 ? room
                                                     : std::min(wanted.preferred, room);
            put(*child, axis, startOf(axis, size), size);
        }
        return;
    }

    std::vector<LayoutSize> wanted;
    LayoutSize total{0, 0, 0};
    for (const UiRect* child : children) {
        const LayoutSize& size = wanted.emplace_back(sizeOf(*child, axis));
        total.min += size.min;
        total.preferred += size.preferred;
        total.flexible += size.flexible;
    }
    // Relies on the return above for an empty list: `size() - 1` is unsigned and would wrap.
    const float spacing = m_spacing * float(children.size() - 1);
    // Below 0 the children must shrink. With room 200, no spacing, preferred 150 and 100, minimum
    // 50 and 100, the rest is -50 and `shrinking` 50 / 100 = 0.5, so the sizes become 100 and 100.
    // The limit of 1 stops at the minimum, and the line may then overflow.
    const float rest = roomIn(axis) - spacing - total.preferred;
    // What is missing is taken from those who can be smaller, what is left over goes to those who are flexible.
    const float shrinking =
        rest < 0 && total.preferred > total.min ? std::min(1.f, -rest / (total.preferred - total.min)) : 0;
    // A rest of 60 with shares 1 and 2 gives 20 and 40 on top of the preferred sizes.
    const float growing = rest > 0 && total.flexible > 0 ? rest / total.flexible : 0;
    const float used = total.preferred - shrinking * (total.preferred - total.min) + growing * total.flexible;
    // The line is aligned as a whole; once flexible children have used up the rest, the alignment
    // has no effect.
    float start = startOf(axis, used + spacing);
    for (std::size_t i = 0; i < children.size(); ++i) {
        const float size =
            wanted[i].preferred - shrinking * (wanted[i].preferred - wanted[i].min) + growing * wanted[i].flexible;
        put(*children[i], axis, start, size);
        start += size + m_spacing;
    }
}

void Grid::setCell(Vector2 size) {
    m_cell = size;
    Layout::refresh(*this);
}

int Grid::columnsIn(float width) const {
    if (m_columns > 0) return m_columns;
    const float step = m_cell.x + m_spacing;
    // The last cell has no spacing after it, so one spacing is added to the width: cells of 100
    // with spacing 10 in 320 give 330 / 110 = 3. The small addition saves a column that rounding
    // would lose, and the limit keeps the conversion to `int` in range. The result is at least 1
    // because callers divide by it.
    return step > 0 ? std::max(1, int(std::min(1000.f, (width + m_spacing) / step + 0.001f))) : 1;
}

void Grid::measure(Axis axis) {
    const int count = int(children().size());
    const auto sizeOf = [&](int cells) {
        return paddingOf(axis) + float(cells) * along(axis, m_cell) + float(std::max(0, cells - 1)) * m_spacing;
    };
    if (axis == Axis::Horizontal) {
        const int least = std::min(count, std::max(1, m_columns));
        // Without a fixed number of columns the grid would like to be about square: 10 children
        // ask for 4 columns.
        const int liked = m_columns > 0 ? least : int(std::ceil(std::sqrt(float(count))));
        return setLayoutSize(axis, {sizeOf(least), sizeOf(liked), 0});
    }
    // The width is final here, because the horizontal step is over before heights are measured.
    const int columns = columnsIn(roomIn(Axis::Horizontal));
    // Rounds up to whole rows: 10 children in 4 columns need 13 / 4 = 3.
    const float height = sizeOf((count + columns - 1) / columns);
    setLayoutSize(axis, {height, height, 0});
}

void Grid::arrange(Axis axis) {
    const std::vector<UiRect*> children = this->children();
    // No more columns than children, so a short single row is aligned by what it holds. Without
    // children this is 0, and the return must come before the division by it.
    const int count = int(children.size()), columns = std::min(count, columnsIn(roomIn(Axis::Horizontal)));
    if (count == 0) return;
    const float size = along(axis, m_cell), step = size + m_spacing;
    const auto startOfLine = [&](int cells) { return startOf(axis, float(cells) * step - m_spacing); };
    for (int i = 0; i < count; ++i) {
        const int column = i % columns, row = i / columns;
        // Rows share one start, but each row finds its own across: of 7 children in 3 columns the
        // last stands alone and is aligned as a line of one cell.
        const float place = axis == Axis::Vertical
                                ? startOfLine((count + columns - 1) / columns) + step * float(row)
                                : startOfLine(std::min(columns, count - row * columns)) + step * float(column);
        put(*children[std::size_t(i)], axis, place, size);
    }
}

void SizeFitter::enable() { Layout::refresh(*this); }

void SizeFitter::arrange(Axis axis) {
    if (!(axis == Axis::Horizontal ? m_fitsWidth : m_fitsHeight)) return;
    // Runs before a group on the same object, which then divides the new size. If no source says
    // anything, the size becomes 0.
    as<UiRect>(transform())->setSize(axis, Layout::sizeOf(*object(), axis).preferred);
}

// Width divided by height; it must not be 0, because heights are found by dividing by it.
void AspectFitter::setAspect(float aspect) {
    m_aspect = aspect;
    Layout::refresh(*this);
}

void AspectFitter::enable() { Layout::refresh(*this); }
void AspectFitter::rectChanged() { Layout::refresh(*this); }

void AspectFitter::arrange(Axis axis) {
    const auto rect = as<UiRect>(transform());
    const Vector2 size = rect->size();
    if (m_mode == Mode::HeightFromWidth) {
        // Waits for the vertical step, when the width is settled. The opposite mode acts in the
        // horizontal step, with the height as it stands then.
        if (axis == Axis::Vertical) rect->setSize(axis, size.x / m_aspect);
    } else if (m_mode == Mode::WidthFromHeight) {
        if (axis == Axis::Horizontal) rect->setSize(axis, size.y * m_aspect);
    } else if (const auto outer = as<UiRect>(rect->parent())) {
        const Vector2 room = outer->size();
        const bool isWide = room.x > room.y * m_aspect; // the parent, compared with this one
        // In a parent of 400 by 200 with aspect 1, `InsideParent` fills the height and gives 200
        // by 200. The other mode fills the width, gives 400 by 400 and so covers the parent.
        const bool fillsHeight = isWide == (m_mode == Mode::InsideParent);
        const Vector2 fitted = fillsHeight ? Vector2{room.y * m_aspect, room.y} : Vector2{room.x, room.x / m_aspect};
        rect->setSize(axis, along(axis, fitted));
    }
}

} // namespace Engine
