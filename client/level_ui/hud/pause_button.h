#pragma once

#include "client/framework/components/behaviour.h"

namespace Dunmere {

// Pauses the level. It cannot be pressed once the level is won or the moves are used up.
class PauseButton : public Kesmar::Behaviour {
public:
    void OnStart() override;
    void Clicked();

private:
    void LevelWillBeCompleted() { SetInteractable(false); }
    void OutOfMoves(int) { SetInteractable(false); }
    void MovesPurchased();
    void SetInteractable(bool value);

    BOOST_DESCRIBE_CLASS(PauseButton, (Kesmar::Behaviour), (Clicked), (), ())
};

} // namespace Dunmere
