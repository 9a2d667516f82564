#pragma once

#include "engine/content/field_kinds.h"
#include "engine/objects/scene_object.h"

#include <compare>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

class Camera;
class Painter;

// One of the layers that `content/project.json` lists from back to front. They compare by that order.
class SortingLayer {
public:
    SortingLayer() = default; // the first one, "Default"
    static std::optional<SortingLayer> find(std::string_view name);
    const std::string& name() const;
    auto operator<=>(const SortingLayer&) const = default;

private:
    int m_rank = 0;
};

// What a camera draws as one item: a sprite, a mesh, or a canvas with all that it shows. Items lie above each other by
// sorting layer, then by order, then nearer above farther, then as they stand in the hierarchy.
class Drawable : public Component {
public:
    const std::string& sortingLayer() const { return m_sortingLayer.name(); }
    bool setSortingLayer(std::string_view name); // an unknown name is refused, and the old one stays
    int sortingOrder() const { return m_sortingOrder; }
    void setSortingOrder(int order) { m_sortingOrder = order; }

    // Whether that camera draws it: by default when it sees the layer of the object. None stands for the screen itself,
    // which is painted above all cameras.
    virtual bool isSeenBy(const Camera* camera) const;
    virtual void draw(Painter& painter) = 0;

    // A subclass that overrides these two calls them too.
    void enable() override;
    void disable() override;

private:
    friend class Stage;

    SortingLayer m_sortingLayer;
    int m_sortingOrder = 0;
    float m_distance = 0; // from the camera that draws now
    bool m_isShown = false;
    bool m_isListed = false; // on the stage, which drops later what is no longer shown

    BOOST_DESCRIBE_CLASS(Drawable, (Component), (), (), (m_sortingLayer, m_sortingOrder))
};

} // namespace Engine

template<> struct Base::CustomField<Engine::SortingLayer> {
    static void read(Engine::SortingLayer& value, JsonView json);
    static void write(const Engine::SortingLayer& value, JsonWriter& json) { json.text(value.name()); }
};
