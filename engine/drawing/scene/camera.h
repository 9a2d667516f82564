#pragma once

#include "engine/content/field_kinds.h"
#include "engine/objects/event.h"
#include "engine/objects/transform.h"

#include <vector>

namespace Engine {

class RenderTexture;

// Draws what lies in front of it. It stands where its object is and looks along z.
class Camera : public Component {
public:
    static Ref<Camera> main();                    // the first active one tagged "MainCamera"
    static const std::vector<Ref<Camera>>& all(); // the active ones, in the order in which they draw

    bool isOrthographic = true;
    float orthographicSize = 5; // half of the height it sees
    float fieldOfView = 60;     // from bottom to top, in degrees
    float depth = 0;            // cameras of a higher depth draw later
    int layers = -1;            // a bit for each layer of objects that it sees
    bool clears = true;         // first fills all with its background
    Colour background{0, 0, 0, 1};
    Ref<RenderTexture> target; // none: the screen

    void render(); // now, whether active or not

    Event<> beforeRender;
    Event<Ref<RenderTexture>> imageReady; // when a target has got its picture

    // Screen points are pixels of what it draws to, from the lower left; viewport points go from 0 to 1. Their z is the
    // distance from the camera.
    Vector2 pixels() const; // how many it draws to
    float aspect() const { return pixels().x / pixels().y; }
    Vector2 halfSize(float distance) const; // of what it sees there, in the world
    Vector3 worldToViewport(Vector3 point) const;
    Vector3 viewportToWorld(Vector3 point) const;
    Vector3 worldToScreen(Vector3 point) const;
    Vector3 screenToWorld(Vector3 point) const;

    void enable() override;
    void disable() override;

private:
    BOOST_DESCRIBE_CLASS(Camera, (Component),
                         (isOrthographic, orthographicSize, fieldOfView, depth, layers, clears, background, target), (),
                         ())
};

} // namespace Engine
