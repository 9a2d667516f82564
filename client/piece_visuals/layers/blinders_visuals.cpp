/*
 * Turns one cell of a blind along its chain, shows its tail and plays its fold. Most changes go
 * through UpdateVisuals, which the layer view and neighbouring cells call again whenever the chain
 * changes, and which starts CoFold once a fold is requested. CoFold waits for the next cell, plays
 * the clip, sets m_hasFolded and then refreshes the previous cell, so the fold travels towards the
 * root. Dispose undoes what a life has changed, so that the object can be used again.
 */
#include "client/piece_visuals/layers/blinders_visuals.h"

#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/piece_visuals/animation/animation_extensions.h"
#include "engine/log/log.h"

namespace Dunmere {

using Core::GameShared::Blinders;

void BlindersVisuals::OnAwake() {
    SpriteVisuals::OnAwake();
    m_initialAngles = m_pivot->localAngles();
}

void BlindersVisuals::PostInit(MatchGroup group) {
    SpriteVisuals::PostInit(group);
    // UpdateVisuals uses the view without a check, so it must not be reached without one.
    if (!BlinderView()) return Engine::Log::error("Blinders visual is unable to access blinders layer view.", this);
    UpdateVisuals();
}

void BlindersVisuals::Dispose(bool immediate) {
    // UpdateVisuals starts a fold only while this is empty.
    m_coroutine = nullptr;
    m_hasFolded = false;
    m_pivot->setLocalAngles(m_initialAngles);
    SetMasked(false);
    if (m_animator) {
        Skip(*m_animator);
        PlayFolding(); // for its first pose
        // The sample puts the first pose on the slats at once; stopping alone would leave them as
        // the last clip had them.
        m_animator->sample();
        m_animator->stop();
    }
    SpriteVisuals::Dispose(immediate);
}

// Only the sound. The fold itself starts in UpdateVisuals.
Task BlindersVisuals::CoCollected() {
    AudioWrappers::Core::AudioWrapper::Post("sfx/gameplay/policetape_shrink");
    co_return;
}

void BlindersVisuals::UpdateVisuals() {
    const auto view = BlinderView();
    if (view->GetBlinderLength() > 1) {
        const bool isInverted = view->IsRoot() ? ComputeRootInvertDirection(view->Direction())
                                               : view->DirectionSign() == Blinders::DirectionSign::Minus;
        // Unturned is up, so -90 points right. Inverted, that becomes 90, which is left, and 0
        // becomes 180, which is down.
        const float angle = view->Direction() == Blinders::Direction::Horizontal ? -90 : 0;
        m_pivot->setAngles({0, 0, isInverted ? angle + 180 : angle});
    }
    m_tail->setActive(view->IsTail());
    if (view->FoldRequested() && !m_coroutine) m_coroutine = Kesmar::RunCoroutine(object(), CoFold());
}

void BlindersVisuals::UpdateAdjacentRootVisuals() {
    for (const int sign : {+1, -1}) {
        if (const auto neighbour = BlinderView()->ViewFromSign(sign)) neighbour->UpdateBlinderVisuals();
    }
}

bool BlindersVisuals::ComputeRootInvertDirection(Blinders::Direction direction) const {
    const auto hangs = [&](int side, Blinders::DirectionSign sign) {
        const auto neighbour = BlinderView()->ViewFromSign(side);
        return neighbour && neighbour->Direction() == direction && neighbour->DirectionSign() == sign;
    };
    // With a chain on both sides the root points to the plus side, the same one that NextView
    // prefers.
    return hangs(-1, Blinders::DirectionSign::Minus) && !hangs(+1, Blinders::DirectionSign::Plus);
}

Task BlindersVisuals::CoFold() {
    // A chain is collected within one frame. A neighbour that stays then is none that the rules have attached, as in a
    // level whose blinders point the wrong way, and to wait for it would stop the board.
    if (!BlinderView()->ShouldFold()) co_yield nullptr;
    while (BlinderView()->IsNextFolding()) co_yield nullptr;
    m_tail->setActive(true);
    SetMasked(true);
    PlayFolding();
    co_yield Co::Wait(m_animator);
    // This must be set before the previous cell is refreshed, or that cell would not yet find its
    // end free and would not show its tail.
    m_hasFolded = true;
    m_tail->setActive(false);
    m_mask->object()->setActive(false); // or the slats of a neighbour would show in it
    if (const auto previous = BlinderView()->PreviousView()) previous->UpdateBlinderVisuals();
}

void BlindersVisuals::SetMasked(bool masked) {
    MainRenderer()->onlyInMasks = masked;
    m_mask->object()->setActive(masked);
}

void BlindersVisuals::PlayAtRest(const Clip& clip) {
    // A clip that is playing is not cut off, the fold included, and a folded cell does not get its
    // slats back.
    if (m_animator && clip && !m_animator->isPlaying() && !m_hasFolded) m_animator->play(clip->name());
}

void BlindersVisuals::PlayFolding() {
    if (m_animator && m_animations.folding) m_animator->play(m_animations.folding->name());
}

} // namespace Dunmere
