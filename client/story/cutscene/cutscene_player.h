#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"

namespace Highfold {

class CutsceneHud;

// The world's side of a cutscene: it has the HUD over it, and tells the world whether an action that has ended was
// watched, or interrupted by a tutorial.
class CutscenePlayer : public Kesmar::Behaviour {
public:
    void OnAwake() override;

    Ref<CutsceneHud> Hud() const { return m_hud; }
    void SetHudVisible(bool visible);
    void Begin() { m_skipped = false; }
    void HandleSkip();
    void HandleEndOfAction();

private:
    Ref<CutsceneHud> m_hud;
    bool m_skipped = false;

    BOOST_DESCRIBE_CLASS(CutscenePlayer, (Kesmar::Behaviour), (), (), (m_hud))
};

} // namespace Highfold
