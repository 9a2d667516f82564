#pragma once

#include "client/board_view/visuals/visuals.h"

namespace Dunmere {

// The animated look of a booster. It has no animations yet.
class BoosterAnimationVisuals : public Visuals {
public:
    virtual void CreatedByLightningCombo() {} // it is one of many that come at once

private:
    BOOST_DESCRIBE_CLASS(BoosterAnimationVisuals, (Visuals), (), (), ())
};

} // namespace Dunmere
