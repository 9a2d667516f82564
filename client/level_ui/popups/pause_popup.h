#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"

namespace Dunmere {

// The level stands still until the player goes on, or gives up.
// Content: "OnGiveUp"; "endGameVisible" shows its button.
class PausePopup : public Kesmar::UI::Popup {
public:
    void OnAwake() override;
    void OnStart() override;
    void EndGame(); // the clock stays paused
    void Continue();

private:
    static constexpr const char* TUTORIAL_LOCK = "PausePopup";

    void SceneWillChange(const Engine::Class&);

    BOOST_DESCRIBE_CLASS(PausePopup, (Kesmar::UI::Popup), (EndGame, Continue), (), ())
};

} // namespace Dunmere
