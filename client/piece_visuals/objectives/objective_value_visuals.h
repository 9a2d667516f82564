#pragma once

#include "client/board_view/visuals/visuals.h"
#include "client/common.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/interface/canvas.h"
#include "engine/motion/tween.h"
#include "engine/text/text.h"

#include <limits>
#include <string>
#include <utility>
#include <vector>

namespace Dunmere {

class TileView;

// Shows that a tile counts more than once: a duplicate of its look pops out beside it, and from 3 on a number says how
// often. When the tile is collected it counts 1, and the duplicate becomes a second piece that counts the rest.
class ObjectiveValueVisuals : public Visuals {
public:
    void OnAwake() override;
    void OnLateUpdate() override;
    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void PostInit(MatchGroup group) override;
    void Dispose(bool immediate) override;
    void SetVisible(bool visible) override;
    void SetObjectiveValue(int value) override;
    void SetSortingLayer(const std::string& layer) override;
    void SetSortingOrder(int order) override;
    Task CoStartGlow() override;
    Task CoStopGlow() override;
    Task CoMatched(int indexInMatch) override;
    Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup) override;
    Task CoCollected() override;
    Task CoActivated(BoosterCombinations combination, bool willActivateAgain) override;
    Task CoSuggest(std::optional<Point> target) override;
    Task CoReplaced() override;
    Task CoDetected() override;
    void StopSuggest() override;

    // The tile has a new look, made of that blueprint. To be told before the old one goes.
    void ReplaceSource(Ref<Visuals> source, Ref<Visuals> blueprint);

private:
    Ref<TileView> Tile() const;
    bool FindSource();
    void CreateDuplicate();
    void DisposeDuplicate();
    void ShowDuplicate();
    void HideDuplicate();
    void Pose();
    Running RunOnDuplicate(Task hook) const;
    Ref<TileView> CreateSecondPiece(int value) const;
    Task CoCollectAfter(float seconds);

    // Set by the template
    Ref<Engine::SdfText> m_label;            // on a canvas of its own
    Ref<Engine::Transform> m_doublerAnchor1; // the pose of the tile's own look
    Ref<Engine::Transform> m_doublerAnchor2; // that of the duplicate, whose tweens move it
    float m_appearTweenSpeed = 1;            // progress a second
    float m_disappearTweenSpeed = 1;
    float m_appearExaggeration = 0;
    float m_idleSpeed = 1; // radians a second
    float m_idleAmount = 0;
    Engine::Colour m_duplicateColor{0.8f, 0.8f, 0.8f, 1};

    Ref<Engine::Canvas> m_renderer; // of the label
    int m_sortingOrderOffset = 0;
    Vector3 m_anchorPosition, m_anchorScale; // of the second anchor, as the template has it

    int m_value = std::numeric_limits<int>::min();
    Ref<Visuals> m_sourceVisuals;
    Ref<Visuals> m_sourceBlueprint;
    Ref<Visuals> m_duplicateVisuals;
    std::vector<std::pair<Ref<Engine::SpriteRenderer>, Engine::Colour>> m_duplicateRenderers; // with their own colours
    bool m_isDuplicateVisible = false;
    bool m_shouldDuplicateBeVisible = false;
    Tween m_tween;
    float m_tweenProgress = 0; // 0: hidden, 1: shown
    float m_tweenProgressWithOvershoot = 0;

    BOOST_DESCRIBE_CLASS(ObjectiveValueVisuals, (Visuals), (), (),
                         (m_label, m_doublerAnchor1, m_doublerAnchor2, m_appearTweenSpeed, m_disappearTweenSpeed,
                          m_appearExaggeration, m_idleSpeed, m_idleAmount, m_duplicateColor))
};

} // namespace Dunmere
