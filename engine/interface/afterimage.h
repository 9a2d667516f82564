#pragma once

#include "engine/drawing/gpu/painter.h"
#include "engine/interface/canvas.h"

#include <cstdint>
#include <vector>

namespace Engine {

// What a canvas has shown last, as it shrinks and fades. Nothing but the picture stays, so whoever closes something
// goes on at once, and touches reach what lies behind.
class Afterimage final : public Drawable {
public:
    static constexpr float Seconds = 0.14f;

    // In the place of the canvas. One in the world that no camera shows leaves nothing.
    static void leave(Canvas& canvas);

    void update() override;
    bool isSeenBy(const Camera* camera) const override {
        return m_isOnScreen ? !camera : m_camera && m_camera.get() == camera;
    }
    void draw(Painter& painter) override;

private:
    class Recorder;

    enum class Does : std::uint8_t { Quads, Triangles, BeginMask, UseMask, EndMask };
    struct Step {
        Does does;
        bool fades = true; // the shape of a mask does not
        Ref<Texture> texture;
        Ref<Material> material;
        std::vector<Vertex> vertices;
        std::vector<std::uint16_t> corners;
    };

    std::vector<Step> m_steps;
    Ref<Camera> m_camera;
    bool m_isOnScreen = false; // above all cameras
    float m_age = 0;

    BOOST_DESCRIBE_CLASS(Afterimage, (Drawable), (), (), ())
};

} // namespace Engine
