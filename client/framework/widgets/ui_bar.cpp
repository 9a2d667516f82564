/*
 * Runs a HUD element that slides in and out by clips, and whose button can be lent to somebody
 * else for a while. ShowBar starts a clip and a routine, Move, that waits for the end and then
 * settles the state; each state passes through SetState, which tells listeners. SetBar replaces
 * the button's action and Reset brings back the one given to InitBar. Hit effects come from a pool
 * and go back when the bar is disabled.
 */
#include "client/framework/widgets/ui_bar.h"

#include "client/framework/components/scene_object_pool.h"
#include "engine/drawing/scene/renderer.h"
#include "engine/interface/canvas.h"
#include "engine/motion/clip_player.h"

void UIBar::SetState(BarState state) {
    // Stored before the event, so that a listener that asks the bar sees the new state. Setting
    // the same state again fires too.
    m_state = state;
    RaiseBarState.fire(state);
}

// The button

void UIBar::ListenTo(Base::Callback<void()> onPress) {
    if (!m_button) return;
    m_button->click.removeAll();
    m_button->click.add(std::move(onPress));
}

void UIBar::RunDefaultAction() {
    // Looked up at the press, so the listener need not change when the action does.
    if (m_defaultAction) m_defaultAction();
}

void UIBar::ShowPlus(bool show) {
    if (m_plusBtn) m_plusBtn->setActive(show);
}

void UIBar::SetBar(bool raise, Action onPress) {
    SetCanvas(raise);
    // An empty action becomes an empty callback. Wrapped as it is, it would be an empty
    // std::function, which throws when called.
    ListenTo(onPress ? Base::Callback<void()>(std::move(onPress)) : Base::Callback<void()>());
    ShowPlus(!raise);
}

void UIBar::InitBar(Action onPress) {
    m_defaultAction = std::move(onPress);
    ListenTo(Base::Callback<void()>::of<&UIBar::RunDefaultAction>(this));
    ShowPlus(true);
}

void UIBar::Reset() {
    ListenTo(Base::Callback<void()>::of<&UIBar::RunDefaultAction>(this));
    ShowPlus(true);
    SetCanvas(false);
}

void UIBar::SetCanvas(bool raise) {
    const auto canvas = get<Engine::Canvas>();
    // Only the own sorting depends on raise; the order and the layer are written either way.
    canvas->setOwnSorting(raise);
    canvas->setSortingOrder(50);
    canvas->setSortingLayer("Popup");
}

// Moving

void UIBar::ShowBar(bool show, Action onComplete, bool force, bool) {
    const auto complete = [&] {
        if (onComplete) onComplete();
    };
    if (!object()->isActive()) {
        if (!force) {
            // An inactive bar that is not forced does not move, but the caller still gets its
            // completion at once.
            SetState(BarState::Inactive);
            return complete();
        }
        object()->setActive(true);
    }
    const BarState end = show ? BarState::IdleShow : BarState::IdleHide;
    if (m_state == end) return complete();

    const auto player = get<Engine::ClipPlayer>();
    const std::string& clip = show ? m_showAnimName : m_hideAnimName;
    if (!player || !player->has(clip)) return;
    // Must be read before the new clip plays and the state changes, since it depends on the old
    // state and the old clip.
    const float progress = ProgressOnTheWay(show);
    player->play(clip);
    player->state(clip)->setNormalisedTime(progress);
    SetState(show ? BarState::MoveShow : BarState::MoveHide);
    // Showing undoes an earlier SetBar: the default action and the plus return and the bar is
    // lowered.
    if (show) Reset();
    Engine::start(this, Move(end, std::move(onComplete)));
}

// How far it has come that way already: one that moves goes on from where it is.
float UIBar::ProgressOnTheWay(bool show) const {
    if (m_state != BarState::MoveShow && m_state != BarState::MoveHide) return 0;
    const bool shows = m_state == BarState::MoveShow;
    const float progress = get<Engine::ClipPlayer>()->state(shows ? m_showAnimName : m_hideAnimName)->normalisedTime();
    // Turning round mirrors the progress: a bar that is 0.3 of the way out begins to come in at
    // 0.7.
    return shows == show ? progress : 1 - progress;
}

// After a turn, the routines of both directions wait for the same player. Only one whose direction
// matches the state settles it, but each calls its onComplete, which therefore tells that the
// movement is over and not that `end` was reached.
Engine::Routine UIBar::Move(BarState end, Action onComplete) {
    const auto player = get<Engine::ClipPlayer>();
    while (player->isPlaying()) co_yield Engine::NextFrame();
    // It may have turned round on the way, and then another move tells of its end.
    if (m_state == (end == BarState::IdleShow ? BarState::MoveShow : BarState::MoveHide)) SetState(end);
    if (onComplete) onComplete();
}

// What flies into it

void UIBar::SpawnHitParticles(const std::string& sortingLayer) {
    if (m_hitFx) m_hitFxInstances.push_back(SpawnHitEffect(m_hitFx, TweenTarget(), sortingLayer));
}

Engine::Ref<Engine::SceneObject> UIBar::SpawnHitEffect(Engine::Ref<Engine::SceneObject> blueprint,
                                                       Engine::Ref<Engine::Transform> target,
                                                       const std::string& sortingLayer) {
    const auto effect = Kesmar::SceneObjectPool::New(blueprint);
    effect->transform()->setParent(target);
    // Place and scale are set after the parent, so that nothing from an earlier use or from the
    // change of parent remains.
    effect->transform()->setLocalPosition({});
    effect->transform()->setLocalScale(blueprint->transform()->localScale());
    if (!sortingLayer.empty()) {
        for (const auto& renderer : effect->getAllInChildren<Engine::Renderer>()) {
            renderer->setSortingLayer(sortingLayer);
        }
    }
    return effect;
}

void UIBar::disable() {
    // The list is emptied before the first effect goes back, so a call that leads here again finds
    // nothing to return twice.
    for (const auto& effect : std::exchange(m_hitFxInstances, {})) {
        if (effect) Kesmar::SceneObjectPool::Dispose(effect);
    }
}
