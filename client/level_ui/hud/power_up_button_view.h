#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/level/data/difficulty_content.h"
#include "core/board/config/power_up_config.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/text/text.h"

namespace Dunmere {

namespace Data {
class PowerUpData;
}
class GameScene;
class GameStateManager;

// Aims a power-up: pressed once, the next touch of the board uses it; pressed again, nothing happens. For now it sells
// none and is never locked.
class PowerUpButtonView : public Kesmar::Behaviour {
public:
    void SetPowerUp(const PowerUpConfig& config, Ref<GameScene> gameScene);
    void Clicked();
    void SetSelected(bool selected);
    void UpdateAmount();

private:
    void OtherSelected(PowerUpType type);
    void Tapped(PowerUpType type, int, int) { Used(type); }
    void Swapped(PowerUpType type, int, int, int, int) { Used(type); }
    void Used(PowerUpType type);
    void GamelogicInitialized(Ref<GameStateManager>) { UpdateAmount(); }

    Ref<Engine::Canvas> m_canvas; // lifts it above the dimmed interface
    Ref<Engine::Image> m_background, m_icon;
    Ref<DifficultyContent> m_difficultyContent;
    Ref<Engine::SdfText> m_amountLabel;

    PowerUpConfig m_config;
    Ref<GameScene> m_gameScene;
    Ref<Data::PowerUpData> m_data;
    std::int64_t m_amount = 0;
    bool m_isSelected = false;

    BOOST_DESCRIBE_CLASS(PowerUpButtonView, (Kesmar::Behaviour), (Clicked), (),
                         (m_canvas, m_background, m_icon, m_difficultyContent, m_amountLabel))
};

} // namespace Dunmere
