#pragma once

#include "client/devtools/cheats/cheat.h"

namespace Dunmere {

// P holds the frames, and Backspace loads the scene anew. In a level O pauses the board, and the keypad sets the speed.
class DebugHotkeys : public Cheat {
public:
    void OnStart() override { RegisterUpdate(); }
    void OnUpdate() override;

private:
    BOOST_DESCRIBE_CLASS(DebugHotkeys, (Cheat), (), (), ())
};

} // namespace Dunmere
