/*
 * Shows one piece of a shortening path, as two lines or as one of three shapes, and animates how
 * it fades, folds and glows. Init chooses what is visible from the neighbouring cells and, for
 * shapes, fetches a cached material by the id of the piece. Glow and amplitude are written to that
 * material, so pieces with the same id show them together. DisappearOut ends by giving the object
 * back to the pool, so Init also has to clear what an earlier use left behind.
 */
#include "client/piece_visuals/paths/shrinking_tile_path_view.h"

#include "client/framework/components/scene_object_pool.h"
#include "client/framework/graphics/shared_material_cache.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/paths/tile_path_visuals.h"
#include "engine/drawing/scene/sprite_renderer.h"

#include <algorithm>
#include <utility>

namespace Dunmere {

static void SetLineAlpha(const Engine::Transform& line, float alpha) {
    for (const auto& renderer : line.getAll<Engine::SpriteRenderer>()) renderer->colour.a = alpha;
}

static Tween FadeLine(Ref<Engine::Transform> line, float duration) {
    return Tween::value(line, 1, 0, duration)
        .ease(Ease::InOutSine)
        .on(GameTimeManager::GameGridClock())
        .onUpdate([line](float alpha) { SetLineAlpha(*line, alpha); });
}

static void SetShapeMaterial(const Engine::SceneObject& shape, const Ref<Engine::Material>& material) {
    for (const auto& renderer : shape.getAllInChildren<Engine::Renderer>()) renderer->setSharedMaterial(material);
}

void ShrinkingTilePathView::Init(int id, Point thisPoint, Point prevPoint, Point nextPoint,
                                 const TilePathViewConfig& config) {
    TilePathView::Init(id, thisPoint, prevPoint, nextPoint, config);
    // This tween is bound to the whole object, so the cancelling of the single parts below does
    // not reach it.
    m_glowTween.cancel();
    m_isGlowing = false;
    m_glow = 0;

    // GetEndPieceRotation is meant for a piece that points up. Adding 90 gives the plain angle of
    // the way: 0 for a neighbour at x + 1, 90 for one at y + 1.
    const auto angleTo = [&](Point other) { return TilePathVisuals::GetEndPieceRotation(thisPoint, other) + 90; };
    const auto show = [&](const Shape& part, bool isShown, float angle) {
        // A tween left from an earlier use could still hide the part at its end.
        Engine::Tweens::cancelAll(part);
        part->setActive(isShown);
        if (config.ShouldRotatePathViews()) part->transform()->setLocalAngles({0, 0, angle});
    };
    if (IsLine()) {
        for (const auto& [line, neighbour] : {std::pair(m_inLine, prevPoint), std::pair(m_outLine, nextPoint)}) {
            // A neighbour equal to the cell itself means that there is none on that side, as with
            // the piece in the tile's own cell, which has no line leading in.
            show(line->object(), neighbour != thisPoint, angleTo(neighbour));
            SetLineAlpha(*line, 1);
        }
        return;
    }
    if (!m_normalMaterial) return;

    m_normalMaterialInstance = SharedCopy(m_normalMaterial, "Normal");
    // The cached material may still carry values from an earlier animation.
    m_normalMaterialInstance->set("_Amplitude", 0.f);
    m_normalMaterialInstance->set("_Shine", 0.f);
    const Point in = prevPoint - thisPoint, out = nextPoint - thisPoint;
    // The cross product tells the direction of the turn. Entered from below, in is (0, -1): going
    // on to (1, 0) gives 1, to (-1, 0) gives -1, and straight on to (0, 1) gives 0. Without a
    // previous cell, in is (0, 0), which counts as straight.
    const int turn = in.x * out.y - in.y * out.x;
    const auto showShape = [&](const Shape& shape, bool isShown, float offset) {
        if (!shape) return;
        show(shape, isShown, angleTo(nextPoint) + offset);
        SetNormalMaterial(shape);
    };
    // The offsets make each shape unturned when it is entered from below: straight on 90 - 90, to
    // the right 0 + 0, to the left 180 + 180, a full turn.
    showShape(m_straight, turn == 0, -90);
    showShape(m_curveClockwise, turn > 0, 0);
    showShape(m_curveCounterClockwise, turn < 0, 180);
}

ShrinkingTilePathView::Material ShrinkingTilePathView::SharedCopy(const Material& source, const char* purpose) const {
    return Kesmar::SharedMaterialCache::Instance()->Get(source, "TilePathView-" + std::to_string(Id()) + "-" + purpose);
}

void ShrinkingTilePathView::SetNormalMaterial(Shape root) const { SetShapeMaterial(*root, m_normalMaterialInstance); }

// Shrinking

void ShrinkingTilePathView::DisappearOut(float duration) {
    const auto giveBack = [piece = object()] { Kesmar::SceneObjectPool::Dispose(piece); };
    if (IsLine()) {
        // Only the half towards the tile fades here, hence half the time. If the piece was next to
        // the end before, DisappearIn has already faded the other half.
        m_outLine->object()->setActive(false);
        FadeLine(m_inLine, duration / 2).onEnd(giveBack);
        return;
    }
    m_glowTween.cancel(); // the glow is that of the pieces that stay
    for (const Shape& shape : {m_straight, m_curveClockwise, m_curveCounterClockwise}) {
        if (shape && shape->isActiveSelf()) AnimateDisappearingMaterial(shape, duration);
    }
    // Serves as a plain timer: the piece goes back after the full duration, even if its shape was
    // hidden at once.
    Tween::value(object(), 0, 1, duration).on(GameTimeManager::GameGridClock()).onEnd(giveBack);
}

void ShrinkingTilePathView::DisappearIn(float duration) {
    if (IsLine()) FadeLine(m_outLine, duration / 2);
}

void ShrinkingTilePathView::AnimateDisappearingMaterial(Shape root, float duration) {
    // The material of the whole path gets the same movement, so the pieces that stay move along
    // with the one that goes.
    if (m_normalMaterialInstance) AnimateAmplitude(root, m_normalMaterialInstance, duration);
    if (!m_disappearMaterial) return root->setActive(false);

    constexpr float whole = 1.1f, gone = 0.001f;
    const Material material = SharedCopy(m_disappearMaterial, "Disappear");
    material->set("_Folding", whole);
    material->set("_Shine", 1.f);
    // From here on the shape no longer uses the path's material, so the folding does not touch the
    // other pieces.
    SetShapeMaterial(*root, material);
    AnimateAmplitude(root, material, duration);
    Tween::value(root, whole, gone, duration)
        .on(GameTimeManager::GameGridClock())
        .onUpdate([material](float folding) { material->set("_Folding", folding); })
        .onEnd([root] { root->setActive(false); });
}

void ShrinkingTilePathView::AnimateAmplitude(Shape root, Material material, float duration) const {
    const float most = m_shaderMaxAmplitude;
    material->set("_Amplitude", 0.f);
    // Doubling and capping gives a plateau. With a maximum of 0.02, the amplitude is full once the
    // value reaches 0.01, stays so up to the turning point, and drops only when the value is below
    // 0.01 again.
    Tween::value(root, 0, most, duration)
        .ease(Ease::OutCubic)
        .pingPong(2)
        .on(GameTimeManager::GameGridClock())
        .onUpdate([material, most](float value) { material->set("_Amplitude", std::min(2 * value, most)); });
}

// Glowing

void ShrinkingTilePathView::StartGlow(float duration) {
    if (!std::exchange(m_isGlowing, true)) FadeGlow(m_shaderMaxGlow, duration);
}

void ShrinkingTilePathView::StopGlow(float duration) {
    if (std::exchange(m_isGlowing, false)) FadeGlow(0, duration);
}

void ShrinkingTilePathView::FadeGlow(float glow, float duration) {
    if (!m_normalMaterialInstance) return;
    m_glowTween.cancel();
    // Starts from the glow shown last, so a fade that is reversed at 0.4 goes on from 0.4 without
    // a jump.
    m_glowTween = Tween::value(object(), m_glow, glow, duration)
                      .ease(Ease::OutSine)
                      .on(GameTimeManager::GameGridClock())
                      .onUpdate([this](float value) {
                          m_glow = value;
                          m_normalMaterialInstance->set("_Shine", value);
                      });
}

} // namespace Dunmere
