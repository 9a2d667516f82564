#pragma once

#include "client/board_view/views/layer_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "client/framework/components/data_assets.h"
#include "core/board/config/object_config.h"

namespace Dunmere::Data {

class ValidationReport;

using VisualsBlueprints = std::vector<Ref<Visuals>>;

// A type of tile: its rules, and what it looks like on the board. The rules are `data`; they come from the
// configuration, so the asset itself names only looks.
class TileObjectData : public Kesmar::Data::InheritableData<TileObjectConfig> {
public:
    struct GroupVisuals {
        MatchGroup group = MatchGroup::None; // of any colour
        VisualsBlueprints visuals;
    };

    Ref<TileView> View() const { return m_view; }
    const VisualsBlueprints* GetTileVisuals(MatchGroup group) const; // of the first entry that fits, or null
    const std::vector<GroupVisuals>& AllVisuals() const { return m_groupVisuals; }
    const std::string& Version() const { return m_version; } // of the game that had it first, or none
    void Validate(ValidationReport& report);

private:
    Ref<TileView> m_view;
    std::vector<GroupVisuals> m_groupVisuals;
    std::string m_version;

    BOOST_DESCRIBE_CLASS(TileObjectData, (Kesmar::Data::InheritableData<TileObjectConfig>), (), (),
                         (m_view, m_groupVisuals, m_version))
};
BOOST_DESCRIBE_STRUCT(TileObjectData::GroupVisuals, (), (group, visuals))

// The asset of a tile type, in `content/pieces/tiles/`.
class TileData : public TileObjectData {
    BOOST_DESCRIBE_CLASS(TileData, (TileObjectData), (), (), ())
};

// A type of layer: its rules, and what it looks like on the board.
class LayerObjectData : public Kesmar::Data::InheritableData<LayerObjectConfig> {
public:
    Ref<LayerView> View() const { return m_view; }
    const VisualsBlueprints& Visuals() const { return m_visuals; }
    void Validate(ValidationReport& report);

private:
    Ref<LayerView> m_view;
    VisualsBlueprints m_visuals;

    BOOST_DESCRIBE_CLASS(LayerObjectData, (Kesmar::Data::InheritableData<LayerObjectConfig>), (), (),
                         (m_view, m_visuals))
};

// The asset of a layer type, in `content/pieces/layers/`.
class LayerData : public LayerObjectData {
public:
    Ref<LayerData> GetHitPointVariant(int hp) const; // or none

private:
    std::vector<Ref<LayerData>> m_hitPointVariants; // what it is with other numbers of hit points

    BOOST_DESCRIBE_CLASS(LayerData, (LayerObjectData), (), (), (m_hitPointVariants))
};

} // namespace Dunmere::Data
