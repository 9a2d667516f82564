#pragma once

#include "client/framework/views/spinner_popup.h"

namespace Dunmere {

// The loading screen.
// TODO(first version): nobody shows it.
class SceneLoadSpinnerPopup : public SpinnerPopup {
    BOOST_DESCRIBE_CLASS(SceneLoadSpinnerPopup, (SpinnerPopup), (), (), ())
};

} // namespace Dunmere
