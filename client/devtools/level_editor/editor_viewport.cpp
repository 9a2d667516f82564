/*
 * Turns pointer input over the board's window into strokes from cell to cell, and moves the
 * camera. `ToWorld` maps screen points to the plane of the board, and `Bring` shifts the camera
 * until a given world point lies under a given screen point. Fitting, zooming and dragging all end
 * in `Bring`. Strokes are reported through events, and nothing is painted here.
 */
#include "client/devtools/level_editor/editor_viewport.h"

#include "client/devtools/level_editor/editor_board.h"
#include "engine/device/screen.h"
#include "engine/drawing/scene/camera.h"
#include "engine/input/input.h"
#include "engine/interface/canvas.h"
#include "engine/interface/ui_rect.h"

#include <algorithm>
#include <cmath>

namespace Dunmere::LevelEditor {

using Engine::Input;

// The editor does one thing at a time: a second finger would change tool or board under a stroke, or ask twice.
static void UseOnePointer(bool isOnlyOne) {
    Input::setMultiTouch(!isOnlyOne);
    Input::setRightButtonPinches(!isOnlyOne);
}

void EditorViewport::enable() { UseOnePointer(true); }

void EditorViewport::disable() { UseOnePointer(false); }

bool EditorViewport::Contains(Vector2 screenPoint) const {
    const auto window = get<Engine::UiRect>();
    const auto point = window->fromScreen(screenPoint);
    return point && window->rect().contains(*point);
}

Vector3 EditorViewport::ToWorld(Vector2 screenPoint) const {
    // The depth is the distance from the camera to the plane z = 0: a camera at z = -10 gives 10.
    return m_camera->screenToWorld({screenPoint.x, screenPoint.y, -m_camera->transform()->position().z});
}

std::optional<Point> EditorViewport::CellUnderMouse() const {
    const Point cell = m_board->CellAt(ToWorld(Input::mousePosition()));
    // Both tests are needed, because cells can lie beyond the window's edge, behind a panel.
    return Contains(Input::mousePosition()) && m_board->Size().Contains(cell) ? std::optional(cell) : std::nullopt;
}

// The camera

void EditorViewport::Bring(Vector3 position, Vector2 screenPoint) {
    const Ref<Engine::Transform> camera = m_camera->transform();
    camera->setPosition(camera->position() + position - ToWorld(screenPoint));
    Engine::Canvas::updateAll(); // it stands before the camera, and is asked for places in this frame yet
}

void EditorViewport::Fit() {
    constexpr float Margin = 1.2f, FewestCells = 7; // a small board is not blown up
    m_fittedScreen = Engine::Screen::size();
    Engine::Canvas::updateAll();
    const auto window = get<Engine::UiRect>();
    const Vector2 pixels = window->size() * getInParents<Engine::Canvas>()->scaleFactor();
    const Vector3 centre = m_camera->worldToScreen(window->toWorld().point(window->rect().centre()));

    const Vector3 first = m_board->PositionOf({0, 0});
    const Vector3 beyond = m_board->PositionOf({m_board->Size().width, m_board->Size().height});
    const Vector3 size = beyond - first;
    // The axis that needs more room decides. A board of 9 by 9 units in a window of 1020 by 680
    // pixels needs max(10.2 / 1020, 10.2 / 680) = 0.015; on a screen 1080 pixels high the camera's
    // half height becomes 8.1.
    const float unitsAPixel =
        std::max((size.x + Margin) / pixels.x, (std::max(size.y, FewestCells) + Margin) / pixels.y);
    m_camera->orthographicSize = unitsAPixel * m_fittedScreen.y / 2;
    // The middle between cell -1 and the cell past the end is the board's centre: for a width of
    // 9, (-1 + 9) / 2 = 4.
    Bring((m_board->PositionOf({-1, -1}) + beyond) * 0.5f, {centre.x, centre.y});
}

void EditorViewport::wheelTurned(float notches) {
    // Read before the zoom changes, so that the point under the mouse can be put back there
    // afterwards.
    const Vector3 held = ToWorld(Input::mousePosition());
    m_camera->orthographicSize = std::clamp(m_camera->orthographicSize * std::pow(0.87f, notches), 2.f, 60.f);
    Bring(held, Input::mousePosition());
}

void EditorViewport::update() {
    // A new screen size fits the board again and drops the user's own zoom and position.
    if (Engine::Screen::size() != m_fittedScreen) Fit();
    if (!Input::isRightButtonDown()) {
        m_grabbed.reset();
    } else if (m_grabbed) {
        // Once grabbed, the board follows the mouse even outside the window.
        Bring(*m_grabbed, Input::mousePosition());
    } else if (Contains(Input::mousePosition())) {
        m_grabbed = ToWorld(Input::mousePosition());
    }
}

// Strokes

void EditorViewport::pointerDown(const Engine::PointerEvent& event) {
    const Point cell = m_board->CellAt(ToWorld(event.position));
    m_stroke = Stroke{cell, cell};
    strokeBegan.fire(cell);
}

// A fast mouse skips cells, but a stroke does not.
void EditorViewport::drag(const Engine::PointerEvent& event) {
    if (!m_stroke || !Contains(event.position)) return;
    const Point target = m_board->CellAt(ToWorld(event.position));
    // Steps along the longer remaining axis, and along x on a tie. From (0, 0) to (3, 1) it visits
    // (1, 0), (2, 0), (3, 0) and (3, 1), so each event joins two cells that share a side.
    while (m_stroke->last != target) {
        const Point from = m_stroke->last, way = target - from;
        const Point step =
            std::abs(way.x) >= std::abs(way.y) ? Point(way.x > 0 ? 1 : -1, 0) : Point(0, way.y > 0 ? 1 : -1);
        m_stroke->last = from + step;
        strokeWentOn.fire(m_stroke->start, from, m_stroke->last);
    }
}

void EditorViewport::pointerUp(const Engine::PointerEvent&) {
    // The stroke is emptied before the event, so listeners already find `IsDrawing` false, and a
    // release without a stroke fires nothing.
    if (std::exchange(m_stroke, std::nullopt)) strokeEnded.fire();
}

} // namespace Dunmere::LevelEditor
