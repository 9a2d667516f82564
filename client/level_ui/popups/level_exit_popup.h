#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "client/level/data/difficulty_content.h"

#include <functional>
#include <memory>

namespace Dunmere {

class ILevelFlow;

// Asks whether the player wants to leave the level, which stands still meanwhile.
class LevelExitPopup : public Kesmar::UI::Popup {
public:
    void OnAwake() override;
    void Setup(std::shared_ptr<ILevelFlow> levelFlow, std::function<void()> onQuit);
    void Quit();
    void Continue();

private:
    Ref<DifficultyContent> m_difficultyContent;
    std::shared_ptr<ILevelFlow> m_levelFlow;
    std::function<void()> m_onQuit;

    BOOST_DESCRIBE_CLASS(LevelExitPopup, (Kesmar::UI::Popup), (Quit, Continue), (), (m_difficultyContent))
};

// The level stands still until the player goes on, or gives up.
class PausePopup : public Kesmar::UI::Popup {
public:
    void OnStart() override;
    void EndGame();
    void Continue();

private:
    BOOST_DESCRIBE_CLASS(PausePopup, (Kesmar::UI::Popup), (EndGame, Continue), (), ())
};

} // namespace Dunmere
