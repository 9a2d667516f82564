/*
 * Data asset that holds the templates for cells, expansion areas, conveyor belts and meta
 * collectibles, and hands them out by key. The fields are private without setters; they are
 * described for reflection, and the methods only read them. Nothing here makes an instance of a
 * template.
 */
#pragma once

#include "client/common.h"
#include "core/mechanics/terrain/conveyor_belt.h"
#include "engine/content/asset.h"
#include "engine/objects/scene_object.h"

#include <optional>
#include <string>
#include <vector>

namespace Dunmere {

class CellView;
class ConveyorView;
class ElementView;
class ExpansionAreaView;
class Visuals;

// The templates of everything on a board that is neither tile nor layer.
class GridBlueprintMapping : public Engine::DataAsset {
public:
    using SceneObject = Ref<Engine::SceneObject>;
    using FlowTile = ConveyorBelt::FlowTile;
    using Warp = ConveyorBelt::Warp;

    // The two steps together are the key. A straight piece running right has dx 1, dy 0, dxPrev 1
    // and dyPrev 0; one running left needs -1 in both places.
    struct ConveyorBeltBlueprint {
        int dx = 0, dy = 0;         // to the next piece
        int dxPrev = 0, dyPrev = 0; // from the one before
        SceneObject blueprint;
    };
    struct ConveyorEndBlueprint {
        int dx = 0, dy = 0; // from the belt to its end
        SceneObject blueprint;
    };
    // Inputs and outputs are kept apart, so the same step can have a different template at either
    // end of a belt.
    struct ConveyorBlueprints {
        std::vector<ConveyorBeltBlueprint> beltBlueprints;
        std::vector<ConveyorEndBlueprint> inputBlueprints, outputBlueprints;
    };
    // The type is compared as it is written, upper and lower case included; of two entries with
    // the same type the first counts.
    struct MetaCollectibleVisualsConfig {
        std::string type;
        Ref<Visuals> blueprint;
    };

    SceneObject FindCellBlueprint(bool exists) const { return exists ? m_existingCell : m_nonExistingCell; }
    SceneObject GetExpansionAreaView() const { return m_expansionAreaView; }
    // None when there is no fitting piece.
    SceneObject FindConveyorBeltBlueprint(const FlowTile& tile) const;
    // Null also when the warp is missing or disabled, whatever the lists hold.
    SceneObject FindConveyorBeltInputBlueprint(const FlowTile& tile, const std::optional<Warp>& warp) const;
    SceneObject FindConveyorBeltOutputBlueprint(const FlowTile& tile, const std::optional<Warp>& warp) const;
    Ref<Visuals> FindMetaCollectibleVisualsBlueprint(const std::string& type) const;

private:
    SceneObject m_existingCell, m_nonExistingCell;
    SceneObject m_expansionAreaView;
    ConveyorBlueprints m_conveyorBeltBlueprints;
    std::vector<MetaCollectibleVisualsConfig> m_metaCollectibleVisuals;

    // Boost.Describe knows just the members named here, so a new field must be added before code
    // that works through reflection can see it.
    BOOST_DESCRIBE_CLASS(GridBlueprintMapping, (Engine::DataAsset), (), (),
                         (m_existingCell, m_nonExistingCell, m_expansionAreaView, m_conveyorBeltBlueprints,
                          m_metaCollectibleVisuals))
};
// The nested structs have to be public for these descriptions to name them from outside the class.
BOOST_DESCRIBE_STRUCT(GridBlueprintMapping::ConveyorBeltBlueprint, (), (dx, dy, dxPrev, dyPrev, blueprint))
BOOST_DESCRIBE_STRUCT(GridBlueprintMapping::ConveyorEndBlueprint, (), (dx, dy, blueprint))
BOOST_DESCRIBE_STRUCT(GridBlueprintMapping::ConveyorBlueprints, (), (beltBlueprints, inputBlueprints, outputBlueprints))
BOOST_DESCRIBE_STRUCT(GridBlueprintMapping::MetaCollectibleVisualsConfig, (), (type, blueprint))

} // namespace Dunmere
