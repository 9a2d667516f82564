#pragma once

#include "client/framework/views/content_tag.h"
#include "engine/interface/ui_rect.h"

#include <string>

namespace Kesmar::UI {

// Shows any value as text behind a prefix. On a plain localised text the value is the key of what it shows.
class LabelTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    std::string m_prefix;

    BOOST_DESCRIBE_CLASS(LabelTag, (ContentTag), (), (), (m_prefix))
};

// Switches its own object on and off.
class VisibilityTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    bool m_isInverted = false;

    BOOST_DESCRIBE_CLASS(VisibilityTag, (ContentTag), (), (), (m_isInverted))
};

// A flag says whether the button and the canvas group on its object take touches.
class InteractableTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    bool m_isInverted = false;

    BOOST_DESCRIBE_CLASS(InteractableTag, (ContentTag), (), (), (m_isInverted))
};

// Sets the anchored position of its rectangle.
class PositionTag : public ContentTag {
public:
    Engine::Vector2 CurrentPosition() const;
    void SetContent(const Value& value) override;

private:
    BOOST_DESCRIBE_CLASS(PositionTag, (ContentTag), (), (), ())
};

// Sets by how much its rectangle is larger than the space between its anchors.
class SizeTag : public ContentTag {
public:
    Engine::Vector2 CurrentSize() const;
    void SetContent(const Value& value) override;

private:
    BOOST_DESCRIBE_CLASS(SizeTag, (ContentTag), (), (), ())
};

// Sets the local scale of its object.
class ScaleTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    BOOST_DESCRIBE_CLASS(ScaleTag, (ContentTag), (), (), ())
};

// Gives its rectangle a share of the size that it had at first.
class ProgressBarTag : public ContentTag {
public:
    void OnAwake() override;
    void SetContent(const Value& value) override;

private:
    Engine::Axis m_direction = Engine::Axis::Horizontal;
    float m_size = 0;

    BOOST_DESCRIBE_CLASS(ProgressBarTag, (ContentTag), (), (), (m_direction))
};

} // namespace Kesmar::UI

// Marks an object on which the editor lists the tags below it.
class ContentTagViewer : public Engine::Component {
    BOOST_DESCRIBE_CLASS(ContentTagViewer, (Engine::Component), (), (), ())
};
