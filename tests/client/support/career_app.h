#pragma once

#include "client/common.h"
#include "client/framework/views/popup_host.h"
#include "client/level_ui/popups/level_completed_popup.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "client/level_ui/popups/out_of_moves_popup.h"
#include "client/services/events/event_controller.h"
#include "client/services/events/single_player_event.h"
#include "client/support/world_app.h"

#include <memory>
#include <stdexcept>

namespace Dunmere {

// Plays from one level to the next as a player does: by the hints of the engine and the buttons of the popups. It
// begins in the world.
class CareerApp : public WorldApp {
public:
    // What winning a level would bring in a live event. The number says how often a player who gives up is asked again.
    enum class Stake { Nothing = 0, Tokens = 1, Reward = 2 };

    using WorldApp::WorldApp;

    static MasterConfiguration& config();
    static void standBefore(int levelNumber);
    static void standBefore(const std::string& level); // of content/levels/
    void startWinStreak(int wins);                     // each is a step

    // One that the player has joined, with 3 tokens a level and 10 a tier. None for nothing.
    static std::shared_ptr<Highfold::Events::SinglePlayerEvent> startEvent(Stake stake);
    static Ref<Highfold::Events::EventController> events();

    template<class T> Ref<T> waitFor() { // until it has sprung open
        for (int frame = 0; frame < 60 * 30 && !Kesmar::UI::PopupHost::Get<T>(); ++frame) step();
        const auto popup = Kesmar::UI::PopupHost::Get<T>();
        if (!popup) throw std::runtime_error("No popup comes: " + std::string(Base::typeName<T>()));
        untilSceneStands(*this); // it may have opened behind the loading screen
        run(0.5f);
        return popup;
    }
    void answer(std::string_view path);         // taps that in the topmost popup, and waits for the next one to open
    void tapTwiceAtOnce(std::string_view path); // both in one frame

    Ref<LevelStartPopup> openStartPopup();
    void untilLevel(); // from the world too
    void play();       // in the start popup that is about to come
    void makeMove();
    void pressPause();
    void leave(); // without a second try
    Ref<LevelCompletedPopup> win();
    Ref<OutOfMovesPopup> useUpMoves();
};

} // namespace Dunmere
