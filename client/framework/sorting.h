#pragma once

#include "client/framework/behaviour.h"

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

    // That of an object with a renderer; 0 without one.
    static int Of(const Engine::Component& renderer) {
        const Engine::Ref<SortingOrderOffset> marker = renderer.get<SortingOrderOffset>();
        return marker ? marker->offset : 0;
    }

private:
    BOOST_DESCRIBE_CLASS(SortingOrderOffset, (Behaviour), (offset), (), ())
};

} // namespace Kesmar
