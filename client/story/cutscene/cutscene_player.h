#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"

namespace Highfold {

// The world's side of a cutscene: it has the HUD over it, and tells the world when an action has ended.
// TODO(first version): there is no HUD, so nothing is skipped; and no tutorial interrupts an action.
class CutscenePlayer : public Kesmar::Behaviour {
public:
    void OnAwake() override;

    void SetHudVisible(bool /*visible*/) {}
    void Begin() { m_skipped = false; }
    void HandleEndOfAction();

private:
    bool m_skipped = false;

    BOOST_DESCRIBE_CLASS(CutscenePlayer, (Kesmar::Behaviour), (), (), ())
};

} // namespace Highfold
