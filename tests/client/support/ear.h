#pragma once

namespace Dunmere {

// Hears the music of the game's mixer. Fails where two pieces play together for longer than one takes to give way to
// the other, and where a level stays without any.
class Ear {
public:
    void listen(); // a few times a second; after a break it begins anew

private:
    double m_listened = 0;
    double m_lastOnePiece = 0, m_lastMusic = 0; // when there was no more than one, and when there was any
};

} // namespace Dunmere
