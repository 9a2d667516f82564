/*
 * Shows praises one after another. Praiser::CoShow waits until m_isPraising is clear, then holds
 * it through a Turn, whose destructor removes the praise and lets the next one in. The animation
 * runs as a coroutine on the praise's own object, where root and graphics are tweened side by side
 * on the UI clock.
 */
#include "client/level_ui/hud/praiser.h"

#include "client/framework/support/transform_extensions.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "engine/drawing/scene/camera.h"
#include "engine/interface/canvas.h"
#include "engine/interface/graphic.h"

#include <algorithm>

namespace Dunmere {

// The fades last as long as the scaling beside them, so only the scaling is waited for. With
// seconds = 2 the whole takes 0.5 + 2 + 0.3 = 2.8 seconds.
Task Praise::CoShow(float seconds) {
    m_root->setLocalScale({});
    Fade(0, m_fadeAmount, 0.5f, Ease::OutSine);
    const Tween grow = Tween::scale(m_root, {1, 1, 1}, 0.5f).ease(Ease::OutBack).on(GameTimeManager::GameUIClock());
    co_yield Co::Wait(grow);
    co_yield Co::Wait(seconds);
    Fade(m_fadeAmount, 0, 0.3f, Ease::InCubic);
    const Tween shrink = Tween::scale(m_root, {}, 0.3f).ease(Ease::InCubic).on(GameTimeManager::GameUIClock());
    co_yield Co::Wait(shrink);
}

void Praise::Fade(float from, float to, float seconds, Ease ease) const {
    for (const auto& element : m_fadeElements) {
        for (const auto& graphic : element->getAllInChildren<Engine::Graphic>()) {
            // The starting alpha is set at once, so the tween does not begin from whatever the
            // template or an earlier fade left.
            graphic->setColour(graphic->colour().withAlpha(from));
            Tween::alpha(graphic, to, seconds).ease(ease).on(GameTimeManager::GameUIClock());
        }
    }
}

void Praiser::OnAwake() {
    SingletonBehaviour::OnAwake();
    get<Engine::Canvas>()->setCamera(Engine::Camera::main());
}

namespace {

// Keeps the others waiting, and goes with the praise however that ends.
class Turn {
public:
    Turn(bool& isPraising, Praiser::PraiseType& current, Praiser::PraiseType type)
        : m_isPraising(isPraising), m_current(current) {
        m_isPraising = true;
        m_current = type;
    }
    // A copy would clear the flag a second time and let the next praise in too early.
    Turn(const Turn&) = delete;
    ~Turn() {
        if (praise) Engine::destroy(praise->object());
        m_current = Praiser::PraiseType::None;
        m_isPraising = false;
    }
    Ref<Praise> praise;

private:
    // These refer to the Praiser's own fields, so a Turn must not outlive it.
    bool& m_isPraising;
    Praiser::PraiseType& m_current;
};

} // namespace

Task Praiser::CoShow(PraiseType type, float seconds) {
    while (m_isPraising) co_yield nullptr;
    // Nothing yields between the wait and the Turn, so of several waiting coroutines only one gets
    // through.
    const auto config = std::find_if(m_praiseConfigs.begin(), m_praiseConfigs.end(),
                                     [type](const PraiseConfig& config) { return config.type == type; });
    if (config == m_praiseConfigs.end()) co_return;

    Turn turn(m_isPraising, m_currentPraiseType, type);
    turn.praise = Engine::instantiate(config->blueprint, transform());
    // Sets m_isCompleted, which only SetIsCompleted can clear again; a caller that watches it must
    // do so before the next praise.
    turn.praise->PraiseCompleted.add(Base::Callback<void()>::of<&Praiser::OnPraiseCompleted>(this));
    Kesmar::SetUIParent(Engine::as<Engine::UiRect>(turn.praise->transform()), Engine::as<Engine::UiRect>(transform()),
                        true);
    turn.praise->transform()->setLocalPosition({});
    co_yield Co::WaitOrContinue(RunGameUICoroutine(turn.praise->object(), turn.praise->CoShow(seconds)));
}

} // namespace Dunmere
