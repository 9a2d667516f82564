#pragma once

#include "client/common.h"
#include "core/board/runtime/point.h"
#include "engine/input/pointer.h"
#include "engine/objects/event.h"
#include "engine/objects/scene_object.h"

#include <optional>

namespace Engine {
class Camera;
}

namespace Dunmere::LevelEditor {

class EditorBoard;

// The window on the board, between the panels. The left button draws strokes, a drag with the right one moves the
// board, and the wheel zooms.
class EditorViewport : public Engine::Component,
                       public Engine::PressHandler,
                       public Engine::DragHandler,
                       public Engine::WheelHandler {
public:
    Engine::Event<Point> strokeBegan;
    Engine::Event<Point, Point, Point> strokeWentOn; // where it began, and from one cell to a neighbour
    Engine::Event<> strokeEnded;

    void Fit(); // the whole board shows
    bool IsDrawing() const { return m_stroke.has_value(); }
    std::optional<Point> CellUnderMouse() const;

    void enable() override;
    void disable() override;
    void update() override;
    void pointerDown(const Engine::PointerEvent& event) override;
    void drag(const Engine::PointerEvent& event) override;
    void pointerUp(const Engine::PointerEvent& event) override;
    void wheelTurned(float notches) override;

private:
    struct Stroke {
        Point start, last;
    };

    bool Contains(Vector2 screenPoint) const;
    Vector3 ToWorld(Vector2 screenPoint) const;
    void Bring(Vector3 position, Vector2 screenPoint); // moves the camera so that the one is seen at the other

    // Set by the scene
    Ref<Engine::Camera> m_camera;
    Ref<EditorBoard> m_board;

    std::optional<Stroke> m_stroke;
    std::optional<Vector3> m_grabbed; // by the right button
    Vector2 m_fittedScreen;

    BOOST_DESCRIBE_CLASS(EditorViewport, (Engine::Component), (), (), (m_camera, m_board))
};

} // namespace Dunmere::LevelEditor
