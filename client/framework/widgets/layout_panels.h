#pragma once

#include "client/framework/components/behaviour.h"
#include "engine/interface/layout.h"
#include "engine/interface/scroll_view.h"

#include <vector>

namespace Kesmar::UI {

// Lines up rectangles that were given to it. They are anchored and have their pivot at the upper left.
class LayoutFlowPanel : public Behaviour {
public:
    enum class AlignmentType {
        VerticalTop,
        VerticalCenter,
        VerticalBottom,
        HorizontalLeft,
        HorizontalCenter,
        HorizontalRight
    };
    BOOST_DESCRIBE_NESTED_ENUM(AlignmentType, VerticalTop, VerticalCenter, VerticalBottom, HorizontalLeft,
                               HorizontalCenter, HorizontalRight)

    AlignmentType Alignment() const { return m_alignment; }
    void SetAlignment(AlignmentType alignment);

    void Add(Engine::Ref<Engine::UiRect> child); // `LayoutChildren` gives it its place
    void LayoutChildren();
    void Clear();
    void DetachChildren() { m_children.clear(); } // they stay where they are

    void OnAwake() override;

private:
    AlignmentType m_alignment = AlignmentType::VerticalTop;
    bool m_expandSelf = false; // the panel becomes as long as its children together
    Engine::Ref<Engine::UiRect> m_transform;
    std::vector<Engine::Ref<Engine::UiRect>> m_children;

    BOOST_DESCRIBE_CLASS(LayoutFlowPanel, (Behaviour), (), (), (m_alignment, m_expandSelf))
};

// A list that grows downwards and shows its newest element.
class VerticalScrollList : public Engine::ScrollView {
public:
    void Add(Engine::Ref<Engine::UiRect> element);

    void wake() override;

private:
    float m_nextElementY = 0; // the top of the next element
    float m_contentHeight = 0;

    BOOST_DESCRIBE_CLASS(VerticalScrollList, (Engine::ScrollView), (), (), ())
};

// Prefers what the rest of its object prefers, up to a limit.
class MaxSizeLayoutElement : public Engine::LayoutElement {
public:
    Engine::LayoutSize layoutSize(Engine::Axis axis) const override;

private:
    float m_maxWidth = -1, m_maxHeight = -1; // below 0: no preferred size

    BOOST_DESCRIBE_CLASS(MaxSizeLayoutElement, (Engine::LayoutElement), (), (), (m_maxWidth, m_maxHeight))
};

} // namespace Kesmar::UI
