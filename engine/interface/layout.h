#pragma once

#include "engine/interface/ui_rect.h"

namespace Engine {

// How large an object would like to be along one axis. What is below 0 is not said.
struct LayoutSize {
    float min = -1;
    float preferred = -1;
    float flexible = -1; // its share of the room that is left over
};

// Components that say how large their object would like to be: texts, images, groups, elements. Of several on one
// object the one with the highest priority counts, and the largest size where priorities are equal.
class LayoutSource {
public:
    virtual ~LayoutSource() = default;
    virtual void measure(Axis) {} // before the size is asked, children before parents
    virtual LayoutSize layoutSize(Axis axis) const = 0;
    virtual int layoutPriority() const { return 0; }
};

// Components that give sizes and places to their own rectangle or to those of their children. The horizontal step of
// everybody comes before the vertical one of anybody, parents before children.
class LayoutController {
public:
    virtual ~LayoutController() = default;
    virtual void arrange(Axis axis) = 0;
};

// Says by hand how large its object would like to be.
class LayoutElement : public Component, public LayoutSource {
public:
    LayoutSize layoutSize(Axis axis) const override { return axis == Axis::Horizontal ? m_width : m_height; }
    int layoutPriority() const override { return 1; }
    void setLayoutSize(Axis axis, LayoutSize size);

    bool ignoresLayout() const { return m_ignoresLayout; } // groups leave the object alone
    void setIgnoresLayout(bool ignores);

    void enable() override;
    void disable() override;

private:
    LayoutSize m_width, m_height;
    bool m_ignoresLayout = false;

    BOOST_DESCRIBE_CLASS(LayoutElement, (Component), (), (), (m_width, m_height, m_ignoresLayout))
};
BOOST_DESCRIBE_STRUCT(LayoutSize, (), (min, preferred, flexible))

class Layout {
public:
    // Lays out the rectangle and everything below it now.
    static void rebuildNow(UiRect& rect);

    // The layout around the object is done again at the end of the frame, because what it would like has changed.
    static void refresh(const Component& component);

    // What all sources on an object say together, or all but one. 0 where nobody says anything.
    static LayoutSize sizeOf(const SceneObject& object, Axis axis, const LayoutSource* without = nullptr);

    static void step(); // does what has been asked for since the last time
};

} // namespace Engine
