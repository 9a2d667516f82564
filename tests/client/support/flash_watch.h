#pragma once

#include "client/common.h"
#include "engine/loop/routine.h"
#include "support/drawn.h"

#include <map>
#include <string>
#include <vector>

namespace Dunmere {

// Looks at every frame from here on, and names what shows for one or two of them only, or is gone from its place for so
// long, also if another like it takes that place: a person sees it flash. It needs no graphics. On the board, among
// particles and round a fingertip it is meant.
class FlashWatch {
public:
    FlashWatch();

    std::vector<std::string> flashes;

private:
    struct Sight {
        std::string path;
        Engine::Rect rect;
        int since, last; // frames
        float opacity;   // the highest since then with its middle on the screen
    };
    static constexpr int MostFrames = 2; // what takes longer is no flash

    Engine::Routine watch();
    void look();
    const Sight& predecessorOf(const Sight& sight) const;
    void note(const Sight& sight, const std::string& what, int frames);

    std::map<int, Sight> m_sights; // by the ids of their objects
    int m_frame = 0;
};

} // namespace Dunmere
