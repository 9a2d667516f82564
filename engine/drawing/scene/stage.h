#pragma once

#include "engine/drawing/scene/drawable.h"

#include <vector>

namespace Engine {

class SpriteMask;

// All that can be seen now, and the cameras that see it. Only the engine includes this.
class Stage {
public:
    static Stage& current();

    void draw(); // a whole frame

    // What a camera sees, from back to front. None: what lies on the screen itself.
    void paint(const Camera* camera, Painter& painter);
    void paintMasks(Painter& painter);
    void sort(const Camera* camera); // brings the drawables into its order

    std::vector<Ref<Drawable>> drawables; // in the order of the last picture
    std::vector<SpriteMask*> masks;
    std::vector<Ref<Camera>> cameras;

private:
    std::vector<Ref<Camera>> m_drawing;
};

} // namespace Engine
