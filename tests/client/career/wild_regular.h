#pragma once

#include "client/career/regular.h"
#include "client/support/test_server.h"
#include "client/support/wild_player.h"
#include "engine/device/network.h"

#include <optional>

namespace Dunmere {

// A regular whose fingers run wild for a while, on whatever shows: two at once, double presses, the back key, lost
// focus, long absences, and starts of the program, while the server comes and goes. Calm again, he looks for the way
// out.
class WildRegular : public Regular {
public:
    WildRegular(GameOptions options, unsigned seed);
    ~WildRegular() override;

    void runWild(int antics);
    void comeToWorld(); // with the back key and the buttons that he sees
    void startLevel();
    void expectServerAgrees();

    void restart(Ending ending, double secondsLater = 3 * 3600) override;

protected:
    void follow() override;
    void answer(Ref<Kesmar::UI::Popup> popup) override;
    void actOnBoard() override;
    void actInWorld() override;

private:
    void act();
    void actInLevel();
    void leaveForAWhile();
    void changeLine();
    void healLine();
    Vector2 anyTarget();

    TestServer& m_server;
    std::optional<WildPlayer> m_fingers;
    Engine::Reachability m_reachability;
    bool m_wantsLevel = false;
    int m_looks = 0;
};

} // namespace Dunmere
