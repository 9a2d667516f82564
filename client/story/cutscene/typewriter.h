#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "engine/objects/event.h"
#include "engine/text/text.h"

namespace Dunmere {

// Reveals the text on its object letter by letter, once, when it starts.
class Typewriter : public Kesmar::Behaviour {
public:
    using FinishedDelegate = Engine::Event<>::Listener;

    Engine::Event<> OnFinished;

    void OnAwake() override { m_label = get<Engine::TextGraphic>(); }
    void OnStart() override;

    bool IsAnimating() const { return m_isAnimating; } // also before it has started
    Task CoRevealCharacters();
    void Skip(); // tells `OnFinished` even when the reveal is over already

private:
    void Finish();

    float m_speed = 1;
    Ref<Engine::TextGraphic> m_label;
    bool m_isAnimating = true;
    Running m_animCo;
    Tween m_tween;

    BOOST_DESCRIBE_CLASS(Typewriter, (Kesmar::Behaviour), (Skip), (), (m_speed, m_isAnimating))
};

} // namespace Dunmere
