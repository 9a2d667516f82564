#pragma once

#include "client/framework/components/behaviour.h"

namespace Dunmere {

// The score. It is not shown yet.
class ScoreLabel : public Kesmar::Behaviour {
public:
    void AddScore(std::int64_t) {}

private:
    BOOST_DESCRIBE_CLASS(ScoreLabel, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
