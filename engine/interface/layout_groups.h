#pragma once

#include "engine/interface/layout.h"

#include <vector>

namespace Engine {

// Places the children of its object, apart from those that ignore it.
class LayoutGroup : public Component, public LayoutSource, public LayoutController {
public:
    struct Padding {
        float left = 0, bottom = 0, right = 0, top = 0;
    };

    LayoutSize layoutSize(Axis axis) const override { return axis == Axis::Horizontal ? m_width : m_height; }

    void enable() override;
    void disable() override;
    void childrenChanged() override;
    void rectChanged() override;

protected:
    std::vector<UiRect*> children() const; // those that it places
    float paddingOf(Axis axis) const;
    float roomIn(Axis axis) const;              // without the padding
    float startOf(Axis axis, float used) const; // where children begin that use so much of the room
    // Distances are measured from the left and from the top, and the child gets its anchors there.
    static void put(UiRect& child, Axis axis, float start, float size);
    void setLayoutSize(Axis axis, LayoutSize size) { (axis == Axis::Horizontal ? m_width : m_height) = size; }

    Padding m_padding;
    float m_spacing = 0;
    Vector2 m_alignment{0, 1}; // where the children stand when there is more room: left is 0, top is 1

private:
    LayoutSize m_width, m_height;

    BOOST_DESCRIBE_CLASS(LayoutGroup, (Component), (), (m_padding, m_spacing, m_alignment), ())
};
BOOST_DESCRIBE_STRUCT(LayoutGroup::Padding, (), (left, bottom, right, top))

// One child beside the other, or one below the other. They keep their sizes, unless the group is told to give them what
// they prefer; then those that are flexible share what is left over.
class LineLayout : public LayoutGroup {
public:
    void measure(Axis axis) override;
    void arrange(Axis axis) override;

protected:
    explicit LineLayout(Axis line) : m_line(line) {}

private:
    LayoutSize sizeOf(const UiRect& child, Axis axis) const;

    const Axis m_line;
    bool m_setsWidth = false, m_setsHeight = false;

    BOOST_DESCRIBE_CLASS(LineLayout, (LayoutGroup), (), (), (m_setsWidth, m_setsHeight))
};

class Row final : public LineLayout {
public:
    Row() : LineLayout(Axis::Horizontal) {}

private:
    BOOST_DESCRIBE_CLASS(Row, (LineLayout), (), (), ())
};

class Column final : public LineLayout {
public:
    Column() : LineLayout(Axis::Vertical) {}

private:
    BOOST_DESCRIBE_CLASS(Column, (LineLayout), (), (), ())
};

// Cells of one size, row by row from the top. A last row that is not full is aligned like the others.
class Grid final : public LayoutGroup {
public:
    Vector2 cell() const { return m_cell; }
    void setCell(Vector2 size);

    void measure(Axis axis) override;
    void arrange(Axis axis) override;

private:
    int columnsIn(float width) const;

    Vector2 m_cell{100, 100};
    int m_columns = 0; // 0: as many as the width has room for

    BOOST_DESCRIBE_CLASS(Grid, (LayoutGroup), (), (), (m_cell, m_columns))
};

// Gives its own rectangle the size that the object prefers.
class SizeFitter final : public Component, public LayoutController {
public:
    void arrange(Axis axis) override;
    void enable() override;

private:
    bool m_fitsWidth = false, m_fitsHeight = false;

    BOOST_DESCRIBE_CLASS(SizeFitter, (Component), (), (), (m_fitsWidth, m_fitsHeight))
};

// Keeps the proportions of its own rectangle.
class AspectFitter final : public Component, public LayoutController {
public:
    enum class Mode { HeightFromWidth, WidthFromHeight, InsideParent, AroundParent };
    BOOST_DESCRIBE_NESTED_ENUM(Mode, HeightFromWidth, WidthFromHeight, InsideParent, AroundParent)

    void setAspect(float aspect);

    void arrange(Axis axis) override;
    void enable() override;
    void rectChanged() override;

private:
    Mode m_mode = Mode::HeightFromWidth;
    float m_aspect = 1; // width by height

    BOOST_DESCRIBE_CLASS(AspectFitter, (Component), (), (), (m_mode, m_aspect))
};

} // namespace Engine
