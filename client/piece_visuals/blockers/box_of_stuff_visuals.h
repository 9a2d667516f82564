#pragma once

#include "client/board_view/visuals/visuals.h"
#include "client/common.h"
#include "client/piece_visuals/effects/piece_effects.h"
#include "engine/drawing/scene/renderer.h"
#include "engine/motion/clip_player.h"

#include <optional>
#include <string>
#include <vector>

namespace Dunmere {

class GridView;
class HudObjectiveItem;

// A box with one item in it for each hit point. A hit takes an item out, which flies to the objective of the box and
// counts there; the box itself does not count. Subclasses say which items there are, and which one a hit takes.
class BoxOfStuffVisualsBase : public Visuals {
public:
    using SceneObject = Ref<Engine::SceneObject>;

    enum class ItemTweenType : int { None = 0, RadialSlideOut = 1 }; // what an item does before it flies
    BOOST_DESCRIBE_NESTED_ENUM(ItemTweenType, None, RadialSlideOut)

    // Each begins in the pose of rest.
    struct Animations {
        Ref<Engine::Clip> damaged, collected, preCollect;
    };

    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void PostInit(MatchGroup group) override;
    void Dispose(bool immediate) override;
    void SetVisible(bool visible) override;
    void SetHitPoints(int hitPointsLeft) override { m_hitPointsLeft = hitPointsLeft; }
    void SetSortingLayer(const std::string& layer) override;
    void SetSortingOrder(int order) override;
    Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup) override;
    Task CoActivated(BoosterCombinations combination, bool willActivateAgain) override;
    Task CoCollected() override;

protected:
    virtual void ApplySkin(MatchGroup group) = 0;

    SceneObject PutItemIn(SceneObject blueprint, std::size_t index); // a pooled copy, at the anchor of that number
    void ReturnItem(SceneObject item, bool immediate);               // to its pool
    void SendItemToHud(SceneObject item);
    void ShowHit(int hitPointsLeft, MatchGroup damageGroup);         // before the new hit points are stored
    static bool SetSkeletonSkin(SceneObject item, MatchGroup group); // false for an item without a skeleton
    static void SetSpriteSkin(SceneObject item, MatchGroup group);

private:
    // The box goes soon after its last hit and may then be another piece, so a flight knows nothing of it.
    static Task CoTweenItemToHud(SceneObject item, Ref<GridView> board, Ref<HudObjectiveItem> counter,
                                 ItemTweenType tweenType);
    static Task CoRadialSlideOut(SceneObject item);
    void CreateFx(const Effects& effects, bool useCache, std::optional<Vector3> position = {});
    void Animate(Ref<Engine::Clip> clip);
    void SortItemRenderer(Engine::Renderer& renderer) const;
    void TimeScaleChanged(float timeScale, bool isPaused);

    // Set by the template
    std::vector<Ref<Engine::Transform>> m_itemAnchors; // further items stand in the middle
    ItemTweenType m_itemTweenType = ItemTweenType::None;
    Effects m_hitFx;
    std::vector<HPHitFx> m_hpHitFx; // in place of those, by the hit points before the hit
    Effects m_itemCollectedFx;
    Effects m_collectFx;
    Effects m_activationFx;
    std::string m_damagedAudioEvent, m_collectedAudioEvent, m_activatedAudioEvent;
    Ref<Engine::ClipPlayer> m_animator;
    Animations m_animations;
    bool m_useParticleCacheForActivationFx = true;
    std::vector<Ref<Engine::Renderer>> m_renderers; // of the box; none: all below

    std::vector<Ref<Engine::Renderer>> m_itemRenderers;
    std::string m_sortingLayer;
    int m_sortingOrder = 0;
    int m_hitPointsLeft = 0;

    BOOST_DESCRIBE_CLASS(BoxOfStuffVisualsBase, (Visuals), (), (),
                         (m_itemAnchors, m_itemTweenType, m_hitFx, m_hpHitFx, m_itemCollectedFx, m_collectFx,
                          m_activationFx, m_damagedAudioEvent, m_collectedAudioEvent, m_activatedAudioEvent, m_animator,
                          m_animations, m_useParticleCacheForActivationFx, m_renderers))
};
BOOST_DESCRIBE_STRUCT(BoxOfStuffVisualsBase::Animations, (), (damaged, collected, preCollect))

// Its items are made of the templates in turn, and a hit takes the last one.
class BoxOfStuffVisuals : public BoxOfStuffVisualsBase {
public:
    void Dispose(bool immediate) override;
    void SetHitPoints(int hitPointsLeft) override;
    Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup) override;

private:
    void ApplySkin(MatchGroup group) override;

    std::vector<SceneObject> m_itemBlueprints;
    std::vector<SceneObject> m_items;

    BOOST_DESCRIBE_CLASS(BoxOfStuffVisuals, (BoxOfStuffVisualsBase), (), (), (m_itemBlueprints))
};

// Its items have the colours that the level gives the tile, and a hit takes the last one of its own colour.
class ColoredBoxOfStuffVisuals : public BoxOfStuffVisualsBase {
public:
    struct ItemBlueprint {
        MatchGroup group{};
        SceneObject blueprint; // with a skeleton that has a skin of the colour's name: "Red"
    };

    void PostInit(MatchGroup group) override;
    void Dispose(bool immediate) override;
    Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup) override;

    void SetItemGroups(const std::vector<MatchGroup>& groups); // on this view only: the rules keep theirs

private:
    struct Item {
        MatchGroup group{};
        SceneObject sceneObject; // none: the colour has no template
    };

    void ApplySkin(MatchGroup group) override;
    void InitHitPoints(int hitPointsLeft);
    SceneObject CreateItem(MatchGroup group);
    void DisposeItems();

    std::vector<ItemBlueprint> m_itemBlueprints;
    std::vector<Item> m_items;

    BOOST_DESCRIBE_CLASS(ColoredBoxOfStuffVisuals, (BoxOfStuffVisualsBase), (), (), (m_itemBlueprints))
};
BOOST_DESCRIBE_STRUCT(ColoredBoxOfStuffVisuals::ItemBlueprint, (), (group, blueprint))

} // namespace Dunmere
