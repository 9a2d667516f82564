#pragma once

#include "client/common.h"
#include "client/piece_visuals/layers/tiled_layer_visuals.h"
#include "engine/drawing/scene/renderer.h"

#include <string>
#include <vector>

namespace Dunmere {

// A surface that floods the board. A new cell comes into sight through a mask, from every side that is wet already.
class AlphaMaskSpreadingTiledLayerVisuals : public TiledLayerVisuals {
public:
    enum Directions : int { None = 0, Right = 1, Left = 2, Up = 4, Down = 8, All = 15 }; // in which the water flows

    // The first three take "_AlphaCut" of the masked renderers from 0 to 1.
    struct SpreadAnimations {
        Clip side, corner, allCorners;
        Clip expandBorders; // afterwards; it ends in the pose of a cell at rest
    };
    struct MaskedElement {
        Ref<Engine::Material> normalMaterial, spreadingMaterial;
        Ref<Engine::Renderer> renderer;

        Engine::Properties initialProperties;
        std::string materialId; // of the shared copy that it shows; empty at rest
    };
    struct SpreadFX {
        Ref<Engine::Transform> anchor;
        Ref<Engine::SceneObject> blueprint; // it goes back to its pool by itself
        float delay = 0;                    // at speed 1

        void Spawn() const;
    };

    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void Dispose(bool immediate) override;
    Running Spread(Point from, Point to, float timeOffset, int distance, float speed) override;

    // The step of the flood that is filling it; 0 if it was always there, -1 when it has been filled.
    int SpreadDistance() const { return m_spreadDistance; }

private:
    static int GetDirection(Point from, Point to);
    static std::string GetMaterialID(const Engine::Material& material, int directions, const Engine::Clip& clip);
    int GetWaterSpreadDistance(int x, int y) const;
    bool HasWater(int x, int y, int distance) const { return GetWaterSpreadDistance(x, y) < distance; }

    Task CoAnimateSpread(int directions, Clip clip, float timeOffset, float speed);
    void Mask(int directions, const Engine::Clip& clip);
    void Unmask();
    void SetSpeed(float speed);
    void ExpandBorders();
    void SpawnSpreadFX(float speed);

    // Set by the template
    SpreadAnimations m_spreadAnimations;
    std::vector<MaskedElement> m_maskedElements;
    std::vector<SpreadFX> m_spreadFx;
    std::vector<Piece> m_objectsToDisableForSpreading; // only water that was always there shows them

    int m_spreadDistance = 0;

    BOOST_DESCRIBE_CLASS(AlphaMaskSpreadingTiledLayerVisuals, (TiledLayerVisuals), (), (),
                         (m_spreadAnimations, m_maskedElements, m_spreadFx, m_objectsToDisableForSpreading))
};
BOOST_DESCRIBE_STRUCT(AlphaMaskSpreadingTiledLayerVisuals::SpreadAnimations, (),
                      (side, corner, allCorners, expandBorders))
BOOST_DESCRIBE_STRUCT(AlphaMaskSpreadingTiledLayerVisuals::MaskedElement, (),
                      (normalMaterial, spreadingMaterial, renderer))
BOOST_DESCRIBE_STRUCT(AlphaMaskSpreadingTiledLayerVisuals::SpreadFX, (), (anchor, blueprint, delay))

} // namespace Dunmere
