#pragma once

#include "client/framework/components/behaviour.h"

namespace Dunmere {

// Lifts what a tutorial points at above the darkened rest of the screen.
// TODO(first version): nothing is lifted yet.
class FTUEHighlighter : public Kesmar::Behaviour {
public:
    bool IsHighlighted() const { return m_isHighlighted; } // then its sorting is the tutorial's

private:
    bool m_isHighlighted = false;

    BOOST_DESCRIBE_CLASS(FTUEHighlighter, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
