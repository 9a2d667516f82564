#pragma once

#include <vector>

namespace Engine {

// Shares out the room of large square pages among small pictures.
class Atlas {
public:
    static constexpr int Side = 2048, Largest = 514; // 512 with an edge

    struct Slot {
        int page = -1;
        int x = 0, y = 0, width = 0, height = 0;
    };
    Slot take(int width, int height); // on a new page when all others are full
    void giveBack(const Slot& slot);

private:
    std::vector<Slot> m_free; // none overlaps another
    std::vector<int> m_taken; // slots, by page
};

} // namespace Engine
