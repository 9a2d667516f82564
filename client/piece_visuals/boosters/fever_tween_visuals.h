#pragma once

#include "client/board_view/visuals/visuals.h"
#include "client/common.h"

namespace Dunmere {

// When its piece stops spinning, the piece circles out of its place and back in. Nothing else concerns it.
class FeverTweenVisuals : public Visuals {
public:
    Task CoStoppedSpinning() override;

private:
    float m_spinStopDelay = 0; // in seconds

    BOOST_DESCRIBE_CLASS(FeverTweenVisuals, (Visuals), (), (), (m_spinStopDelay))
};

} // namespace Dunmere
