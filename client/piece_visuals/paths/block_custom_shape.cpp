/*
 * Animates a sign made of cells. Each cell joins its controller's list in Init and takes the
 * controller's shared material, so one write to that material changes the light of the whole sign.
 * A hit plays a cell's light clip; completion plays a clip on the sign and on the cells in the
 * list, then waits for those cells before HasCompleted turns true. The waits ask the clip players
 * for a clip by name, so the names used here have to match the clips in the templates.
 */
#include "client/piece_visuals/paths/block_custom_shape.h"

#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"

#include <utility>

namespace {
constexpr const char* lampLightClip = "VisualsBillboard_light";
constexpr const char* lampCompleteClip = "VisualsBillboard_complete";
constexpr const char* signCompleteClip = "VisualsBillboardsController_complete";
} // namespace

// A cell

void BlockCustomShapeTileView::Init() {
    // A CoLightUp that is still waiting would otherwise set m_isLighted and start the lit idle
    // clip on a cell that has just been reset.
    Kesmar::StopAllCoroutines(object());
    if (const auto controller = getInParents<BlockCustomShapeTilesViewController>()) {
        controller->Views().push_back(this);
        // The controller makes this copy in OnAwake, which therefore has to run before the Init of
        // its cells.
        m_baseRenderer->setSharedMaterial(controller->BaseMaterial());
    }
    m_lampRoot->setAngles({});
    m_animation->play("VisualsBillboard_idle");
    m_isLighted = false;
}

Running BlockCustomShapeTileView::OnHit() {
    // The second test covers the time between a hit and the end of the light clip, while
    // m_isLighted is still false.
    if (m_isLighted || !IsNotLightingUp()) return nullptr;
    m_animation->play(lampLightClip);
    return RunGameGridCoroutine(object(), CoLightUp());
}

Task BlockCustomShapeTileView::CoLightUp() {
    co_yield Co::WaitUntil([this] { return IsNotLightingUp(); });
    // AnimateComplete may have set the flag during the wait. The complete clip is then playing,
    // and the lit idle clip must not replace it.
    if (!std::exchange(m_isLighted, true)) AnimateIdle();
}

void BlockCustomShapeTileView::AnimateIdle() { m_animation->play("VisualsBillboard_lightedIdle"); }

Running BlockCustomShapeTileView::AnimateComplete() {
    m_animation->play(lampCompleteClip);
    m_isLighted = true;
    return RunGameGridCoroutine(object(), CoComplete());
}

Task BlockCustomShapeTileView::CoComplete() {
    co_yield Co::WaitUntil([this] { return IsNotCompleting(); });
}

bool BlockCustomShapeTileView::IsNotLightingUp() const { return !m_animation->isPlaying(lampLightClip); }
bool BlockCustomShapeTileView::IsNotCompleting() const { return !m_animation->isPlaying(lampCompleteClip); }

void BlockCustomShapeTileView::SetSortingLayer(const std::string& layer) {
    for (const auto& renderer : getAllInChildren<Engine::Renderer>(Engine::See::All)) renderer->setSortingLayer(layer);
}

void BlockCustomShapeTileView::SetSortingOrder(int order) {
    for (const auto& renderer : getAllInChildren<Engine::Renderer>(Engine::See::All)) renderer->setSortingOrder(order);
}

// The sign

void BlockCustomShapeTilesViewController::OnAwake() {
    RegisterUpdate();
    // The light is animated on a copy, so the material from the template keeps its own values.
    // OnDestroy destroys the copy.
    if (m_mat) m_baseMaterial = m_mat->copy();
}

void BlockCustomShapeTilesViewController::OnDestroy() {
    if (m_baseMaterial) Engine::destroy(m_baseMaterial);
    Behaviour::OnDestroy();
}

void BlockCustomShapeTilesViewController::OnEnable() {
    if (!m_animation) m_animation = get<Engine::ClipPlayer>();
    m_isCompleting = m_hasCompleted = false;
    SetMatValues();
}

void BlockCustomShapeTilesViewController::SetMatValues() {
    if (!m_baseMaterial) return;
    static const Engine::Property intensity("_NeonInt"), spotIntensity("_NeonSpotInt"), speed("_NeonSpeed");
    m_baseMaterial->set(intensity, m_neonIntensity);
    m_baseMaterial->set(spotIntensity, m_neonSpotIntensity);
    m_baseMaterial->set(speed, m_neonGlareSpeed);
}

// The hit that completes the sign may be shown after the completion has begun.
void BlockCustomShapeTilesViewController::OnHit() {
    if (!m_animation || !m_baseMaterial || m_animation->isPlaying(signCompleteClip)) return;
    m_animation->play("VisualsBillboardsController_onhit");
}

Running BlockCustomShapeTilesViewController::OnComplete() {
    m_isCompleting = true;
    if (m_animation && m_baseMaterial) m_animation->play(signCompleteClip);
    Kesmar::CoroutineList cells;
    for (const auto& view : m_views) cells.push_back(view->AnimateComplete());
    // A hit clip can be cut off at any brightness, so the light is put back to 1 and 1.2 here.
    m_neonIntensity = NEON_INTENSITY;
    m_neonSpotIntensity = NEON_SPOT_INTENSITY;
    SetMatValues();
    return RunGameGridCoroutine(object(), CoComplete(std::move(cells)));
}

Task BlockCustomShapeTilesViewController::CoComplete(Kesmar::CoroutineList cells) {
    co_yield Co::Wait(cells);
    m_hasCompleted = true;
}
