#pragma once

#include "client/framework/components/behaviour.h"

// The button that leads to the next level.
// TODO(first version): the world shows none yet, because it goes on by itself.
class PlayButton : public Kesmar::Behaviour {
public:
    void ShowTutorial(bool /*show*/) {}

private:
    BOOST_DESCRIBE_CLASS(PlayButton, (Kesmar::Behaviour), (), (), ())
};
