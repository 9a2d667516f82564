#pragma once

#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "client/framework/graphics/sorting.h"
#include "client/piece_visuals/sprites/sprite_visuals.h"

#include <memory>
#include <vector>

namespace Dunmere {

// A tile with another one inside.
class FramedMatchableView : public TileView {
public:
    Task CoMatched(int indexInMatch) override;

private:
    BOOST_DESCRIBE_CLASS(FramedMatchableView, (TileView), (), (), ())
};

// The sprites of a frame, and in it a small view of the tile that it holds.
class FrameSpriteVisuals : public SpriteVisuals {
public:
    using SceneObject = Ref<Engine::SceneObject>;

    void OnAwake() override;
    void PostInit(MatchGroup group) override;
    void Dispose(bool immediate) override;
    void SetObjectiveValue(int value) override;
    void SetChildObjectiveValue(int value) override;
    void SetSortingLayer(const std::string& layer) override;
    void SetSortingOrder(int order) override;
    Task CoStartGlow() override;
    Task CoStopGlow() override;
    Task CoSuggest(std::optional<Point> target) override;
    Task CoCollected() override;

    SceneObject TileObject() const { return m_tileObject; }

protected:
    void InitChild(std::shared_ptr<const GroupedTileType> child);
    void DisposeChildVisuals(bool immediate);

private:
    Running RunOnChild(Task hook) const;

    // Set by the template
    Kesmar::SortingSettings m_childSorting{"GridMatchables", 0}; // the order counts from that of the frame
    SceneObject m_tileObject; // the child stands below it; without a child it does not show
    bool m_isOpaque = false;  // nothing can be seen inside

    std::vector<Ref<Engine::Renderer>> m_renderers; // of the frame
    Ref<TileView> m_child;

    BOOST_DESCRIBE_CLASS(FrameSpriteVisuals, (SpriteVisuals), (), (), (m_childSorting, m_tileObject, m_isOpaque))
};

} // namespace Dunmere
