#pragma once

namespace Core::GameShared {

class Cell;

// Two cells with their tiles exchanged for as long as this lives, to see what a move would do. Cells and tiles agree
// meanwhile, but no event is fired, no component is told and the tiles keep their movement records.
class TrialSwap {
public:
    TrialSwap(Cell& first, Cell& second) : m_first(first), m_second(second) { Exchange(); }
    ~TrialSwap() { Exchange(); }
    TrialSwap(const TrialSwap&) = delete;
    TrialSwap& operator=(const TrialSwap&) = delete;

private:
    void Exchange();

    Cell& m_first;
    Cell& m_second;
};

} // namespace Core::GameShared
