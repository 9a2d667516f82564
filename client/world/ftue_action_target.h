#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "core/meta/config/client_configuration.h"

namespace Dunmere {

// Marks a button with the action that a tutorial may force.
// TODO(first version): nothing is forced yet, so it only remembers the action.
class FTUEActionTarget : public Kesmar::Behaviour {
public:
    using UIAction = Core::GameShared::UIAction;

    UIAction Action() const { return m_action; }
    void SetAction(UIAction action) { m_action = action; }

private:
    UIAction m_action = UIAction::None;

    BOOST_DESCRIBE_CLASS(FTUEActionTarget, (Kesmar::Behaviour), (), (), (m_action))
};

} // namespace Dunmere
