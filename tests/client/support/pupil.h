#pragma once

#include "client/support/level_app.h"

namespace Dunmere {

// Does with a finger what the lesson on the screen asks for, if it is ready: taps a card away, gives the first answer,
// or presses the button under the hand. Moves on the board are left to the caller. Fails for a card without a text, and
// for one that lies on what is lifted or pointed at.
bool followLesson(LevelApp& app);

void untilTurnByLessons(LevelApp& app); // follows them until the board is the player's, or the level is over

} // namespace Dunmere
