#pragma once

#include "client/board_view/visuals/visuals.h"
#include "client/common.h"
#include "engine/motion/clip.h"
#include "engine/motion/clip_player.h"

#include <memory>
#include <unordered_set>
#include <vector>

namespace Dunmere {

class CellView;
class LayerView;

// A layer that forms one surface with those around it, such as water. It shows a border where the surface ends, and
// moves when the surface grows into its cell.
class TiledLayerVisuals : public Visuals {
public:
    using Piece = Ref<Engine::SceneObject>;
    using Clip = Ref<Engine::Clip>;

    struct Animations {
        Clip spreadRight, spreadLeft, spreadUp, spreadDown;
    };

    void OnDestroy() override;
    void OnLateUpdate() override;
    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void PostInit(MatchGroup group) override;
    void Dispose(bool immediate) override;
    void SetSortingLayer(const std::string& layer) override;
    Task CoCollected() override;
    Task CoReplaced() override;

    const std::vector<LayerType>& MergeWithTypes() const { return m_mergeWithTypes; }
    virtual void UpdateBorders();
    // Plays how it comes into the cell `to`, from so many seconds after the beginning. None without such a clip.
    virtual Running Spread(Point from, Point to, float timeOffset, int distance, float speed);

protected:
    bool IsOfSurface(const LayerView& layer) const;
    void SetCellCenterVisible(bool visible) const;
    void HideCellCenter(); // that of the cell in which it lies now
    const Ref<Engine::ClipPlayer>& Animator() const { return m_animator; }
    Running StartSpread(Task spread); // on the board, until this piece goes

private:
    void LayerCreated(Ref<LayerView> layerView);
    void ElementMoved(Ref<ElementView> view, std::optional<Point> oldPosition, std::optional<Point> newPosition);
    void TiledLayerCollected(Ref<LayerView> layerView);
    void StopListening();

    static bool IsValidLayerView(const LayerView& layer);
    bool IsBlocker(const LayerView& layer) const;
    bool HasBlocker(int x, int y) const; // the surface does not go on there
    void Leave();
    Task CoAnimate(std::string clip, float timeOffset);

    // Set by the template. Any piece may be missing.
    Piece m_borderLeft, m_borderRight, m_borderTop, m_borderBottom;
    Piece m_cornerTopLeft, m_cornerTopRight, m_cornerBottomLeft, m_cornerBottomRight;
    Piece m_straightEdgeLeft, m_straightEdgeLeftCapTop, m_straightEdgeLeftCapBottom, m_straightEdgeLeftCapBoth;
    Piece m_straightEdgeRight, m_straightEdgeRightCapTop, m_straightEdgeRightCapBottom, m_straightEdgeRightCapBoth;
    Piece m_straightEdgeTop, m_straightEdgeTopCapLeft, m_straightEdgeTopCapRight, m_straightEdgeTopCapBoth;
    Piece m_straightBorderTopRightUp, m_straightBorderTopLeftUp;
    Piece m_straightEdgeBottom, m_straightEdgeBottomCapLeft, m_straightEdgeBottomCapRight, m_straightEdgeBottomCapBoth;
    Piece m_straightBorderBottomRightUp, m_straightBorderBottomLeftUp;
    std::vector<LayerType> m_mergeWithTypes; // they count as the same surface
    bool m_hideCellCenterOnCreate = true;
    Ref<Engine::ClipPlayer> m_animator;
    Animations m_animations;

    std::unordered_set<LayerType> m_validLayerTypes; // of the surface
    Ref<CellView> m_cellView;                        // whose centre it hides
    Running m_spread;
    bool m_shouldUpdateBorders = false;
    bool m_shouldHideCellCenter = false;

    BOOST_DESCRIBE_CLASS(TiledLayerVisuals, (Visuals), (), (),
                         (m_borderLeft, m_borderRight, m_borderTop, m_borderBottom, m_cornerTopLeft, m_cornerTopRight,
                          m_cornerBottomLeft, m_cornerBottomRight, m_straightEdgeLeft, m_straightEdgeLeftCapTop,
                          m_straightEdgeLeftCapBottom, m_straightEdgeLeftCapBoth, m_straightEdgeRight,
                          m_straightEdgeRightCapTop, m_straightEdgeRightCapBottom, m_straightEdgeRightCapBoth,
                          m_straightEdgeTop, m_straightEdgeTopCapLeft, m_straightEdgeTopCapRight,
                          m_straightEdgeTopCapBoth, m_straightBorderTopRightUp, m_straightBorderTopLeftUp,
                          m_straightEdgeBottom, m_straightEdgeBottomCapLeft, m_straightEdgeBottomCapRight,
                          m_straightEdgeBottomCapBoth, m_straightBorderBottomRightUp, m_straightBorderBottomLeftUp,
                          m_mergeWithTypes, m_hideCellCenterOnCreate, m_animator, m_animations))
};
BOOST_DESCRIBE_STRUCT(TiledLayerVisuals::Animations, (), (spreadRight, spreadLeft, spreadUp, spreadDown))

} // namespace Dunmere
