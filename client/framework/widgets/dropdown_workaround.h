#pragma once

#include "engine/interface/canvas.h"

#include <string>

// Puts the canvas that a dropdown makes for its list on the layer of the popup that it belongs to.
class DropdownWorkaround : public Engine::Component {
public:
    void wake() override {
        if (const auto canvas = get<Engine::Canvas>()) canvas->setSortingLayer(m_sortingLayerName);
    }

private:
    std::string m_sortingLayerName = "Default";

    BOOST_DESCRIBE_CLASS(DropdownWorkaround, (Engine::Component), (), (), (m_sortingLayerName))
};
