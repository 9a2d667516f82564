#pragma once

#include "client/common.h"
#include "client/framework/tasks/coroutine.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"
#include "engine/input/pointer.h"

#include <array>
#include <memory>
#include <optional>
#include <vector>

namespace Engine {
class BoxCollider;
class Camera;
} // namespace Engine

namespace Dunmere {

class GameActionHandler;
class GameStateManager;
class GridView;
class TileView;

// Turns touches on the board into swaps, taps and aimed power-ups. It follows one finger. Dragged towards a neighbour,
// the two tiles change places on the screen and the match that this would make glows; then the move is made, or the
// tiles go back. Two taps on neighbours do the same.
class GridInput : public Kesmar::Behaviour, public Engine::PressHandler, public Engine::DragHandler {
public:
    enum class InputType : int { Normal = 0, PowerUpTap = 1, PowerUpSwap = 2 };

    void Init(); // the level starts
    void OnDestroy() override;
    void OnLateUpdate() override;

    void SetInputEnabled(bool enabled);
    void SetInputType(InputType type);
    Running VisualizeSwap(Point start, Point end); // without making the move; none unless they are neighbours
    void ClearBoosterHighlight();
    void ReturnTile(int id); // glides back to its cell

    void pointerDown(const Engine::PointerEvent& event) override;
    void drag(const Engine::PointerEvent& event) override;
    void pointerUp(const Engine::PointerEvent& event) override;
    void appFocused(bool focused) override;

    bool IsTouching() const { return m_activeTouchEventId.has_value(); }
    Point PointerToGridCoordinates(Vector2 screenPosition) const;
    Point WorldPositionToGridCoordinates(Vector3 worldPoint) const;
    Point GridPositionToGridCoordinates(Vector3 localPoint) const;

private:
    // The pressed cell and its neighbours
    enum CrossPosition { Center, Left, Right, Top, Bottom, CrossPositions };
    struct TilePosition {
        int id = -1;
        Point position{-1, -1};
        bool movable = false;
    };
    struct Translation {
        CrossPosition target; // the tile that is there now
        CrossPosition moveTo;
    };
    using GridMove = std::vector<Translation>; // all at once

    void BeginTouch(int id);
    void EndTouch() { m_activeTouchEventId.reset(); }
    bool IsTouchingWith(const Engine::PointerEvent& event) const;
    void InitTouch(Point centre);
    bool CanMove(int id, Point position) const;
    bool IsInPlace(const TilePosition& tile) const;                  // the engine still has it where the touch found it
    std::optional<CrossPosition> GetCrossPosition(Point cell) const; // none: a diagonal one
    Ref<TileView> ViewOf(CrossPosition position) const;

    Running StartSwap(CrossPosition key, bool isVisualizeSwap = false);
    void CancelMove(bool immediate);
    void CancelTouch(); // something else happens to a tile of it
    void CancelMoveFromCommit();
    Running PlayMove(const GridMove& move, bool immediate, bool isVisualizeSwap);
    Task CoSwapQueue(float duration, bool isVisualizeSwap);
    void MoveTile(const Translation& translation, bool immediate, float duration);
    void ShowMatches(Point source, Point target);
    void HandleSwappingBooster(const GridMove& move);
    void FinishSwap();
    void StartCommit(Point fromCell);
    Task CoCommitMove(Point fromCell, bool isSwap);
    void TileLocked(int id);
    void ClearMatchHighlight();
    void SelectCell(Point cell);
    void DeselectCell(bool staysLit = false);
    void SetGlow(Ref<TileView> view, bool glows);

    bool m_allowCancel = false; // a swap is made at the release and can be taken back until then

    Ref<Engine::Camera> m_camera;
    Ref<GameStateManager> m_game;
    Ref<GridView> m_gridView;
    Ref<GameActionHandler> m_actionHandler;
    InputType m_inputType = InputType::Normal;

    std::optional<int> m_activeTouchEventId;
    std::array<TilePosition, CrossPositions> m_movableTiles;
    std::vector<CrossPosition> m_moved; // what the preview has swapped: none, or the pressed cell and another
    Point m_currentDragGridCoordinate;
    std::optional<TilePosition> m_tapSelectedCellCoordinate; // or aimed at; with the tile that it held
    bool m_startedSwap = false;                              // the finger has left the pressed cell
    bool m_hasPreviewed = false;
    bool m_swapping = false; // the preview moves
    Running m_swapTask, m_commitTask;
    bool m_isCommittingMove = false;
    std::vector<int> m_highlightedMatches; // ids of the tiles that glow
    std::vector<Point> m_boosterHighlightedPoints;
    int m_rotatedBoosterId = -1;

    BOOST_DESCRIBE_CLASS(GridInput, (Kesmar::Behaviour), (), (), (m_allowCancel))
};

} // namespace Dunmere
