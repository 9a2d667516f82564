/*
 * Switches a list of scene objects on and off together and sets the opacity of the whole group.
 * The play button for the end of the content has a rule of its own.
 */
#include "client/world/hud_controller.h"

#include "client/data/player.h"
#include "engine/interface/canvas.h"

#include <stdexcept>

namespace Dunmere {

void HUDController::SetHUDVisible(bool visible) {
    for (const auto& item : m_items) item->setActive(visible);
    if (!m_eocPlayButton) return;
    // Hiding reaches this button in every state, showing only in EndGame; otherwise it stays as it
    // is.
    if (!visible || Player::Instance()->GetMetaGame()->GameState() == GameState::EndGame) {
        m_eocPlayButton->setActive(visible);
    }
}

void HUDController::SetHUDAlpha(float alpha) { get<Engine::CanvasGroup>()->alpha = alpha; }

void HUDController::FadeOutHUD() { throw std::logic_error("HUDController.FadeOutHUD is not implemented"); }
void HUDController::FadeInHUD() { throw std::logic_error("HUDController.FadeInHUD is not implemented"); }
void HUDController::RestoreHUD() { throw std::logic_error("HUDController.RestoreHUD is not implemented"); }

} // namespace Dunmere
