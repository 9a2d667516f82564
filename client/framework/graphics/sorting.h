#pragma once

#include "client/framework/components/behaviour.h"
#include "engine/drawing/scene/renderer.h"

#include <string>

namespace Kesmar {

// Where a renderer or a canvas is drawn.
struct SortingSettings {
    std::string layer = "Default";
    int order = 0;
};
BOOST_DESCRIBE_STRUCT(SortingSettings, (), (layer, order))

// Beside a renderer: how much higher it is drawn than its piece.
class SortingOrderOffset : public Behaviour {
public:
    int offset = 0;

    // The offset of an object that has a renderer; 0 for any other.
    static int Of(const Engine::Component& renderer) {
        const Engine::Ref<SortingOrderOffset> marker = renderer.get<SortingOrderOffset>();
        return marker ? marker->offset : 0;
    }

private:
    BOOST_DESCRIBE_CLASS(SortingOrderOffset, (Behaviour), (offset), (), ())
};

namespace UI {

// Puts the renderer on its object into a sorting layer.
class Sorting : public Behaviour {
public:
    void OnStart() override {
        Behaviour::OnStart();
        const auto renderer = get<Engine::Renderer>();
        renderer->setSortingLayer(m_layer);
        renderer->setSortingOrder(m_order);
    }

private:
    std::string m_layer;
    int m_order = 0;

    BOOST_DESCRIBE_CLASS(Sorting, (Behaviour), (), (), (m_layer, m_order))
};

} // namespace UI
} // namespace Kesmar
