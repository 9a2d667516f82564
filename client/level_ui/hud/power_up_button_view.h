#pragma once

#include "client/common.h"
#include "client/data/configuration/difficulty_content.h"
#include "client/framework/signals/tutorial_events.h"
#include "client/framework/views/ui_view.h"
#include "core/board/config/power_up_config.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"

namespace Dunmere {

namespace Data {
class PowerUpData;
}
class FTUEActionTarget;
class GameScene;
class GameStateManager;

// The button of one power-up. Pressed, it aims: the next touch of the board uses the power-up, another press puts it
// away. Without stock it opens the offer. It is locked until the player has come far enough, unless the level gives
// the power-up for free.
class PowerUpButtonView : public Kesmar::UI::UIView {
public:
    static Core::GameShared::UIAction ActionOf(PowerUpType type); // by which a tutorial forces its button

    void SetPowerUp(const PowerUpConfig& config, Ref<GameScene> gameScene);
    void Clicked();
    void SetSelected(bool selected);
    void Purchased(const SoftIAP& iap);

    void UpdateAmount();
    bool SetInteractable(); // looks at the lock anew, and says whether it is locked
    void EnableButton() { SetInteractable(); }
    void DisableButton();
    void UpdateInteractability(); // no touch reaches it while the board moves or another move is forced

private:
    void Listen();
    void OfferMore();
    void TellWhenItOpens();
    bool IsForced() const;
    bool IsLocked() const;
    int UnlockLevel() const;

    void GamelogicInitialized(Ref<GameStateManager>);
    void OtherSelected(PowerUpType type);
    void Tapped(PowerUpType type, int, int) { Used(type); }
    void Swapped(PowerUpType type, int, int, int, int) { Used(type); }
    void Used(PowerUpType type);
    void RunActionsEnded();
    void OutOfMoves(int) { DisableButton(); }
    void TutorialItemShown(const GameEvents::Tutorial::TutorialItem& item);

    Ref<Engine::SceneObject> m_purchaseFx, m_lockTooltip;
    Ref<DifficultyContent> m_difficultyContent;
    Ref<Engine::Image> m_background;
    Ref<Engine::SceneObject> m_freeBanner;

    Ref<GameScene> m_gameScene;
    Ref<GameStateManager> m_gameStateManager;
    PowerUpConfig m_config;
    Ref<Data::PowerUpData> m_data;
    Ref<Engine::Canvas> m_canvas; // lifts it above the dimmed interface
    Ref<Engine::Raycaster> m_raycaster;
    Ref<FTUEActionTarget> m_ftueActionTarget;
    std::int64_t m_amount = 0;
    bool m_isFree = false;
    bool m_isSelected = false;
    Ref<Engine::SceneObject> m_shownTooltip;
    bool m_showFreeBanner = false; // a tutorial has asked for it

    BOOST_DESCRIBE_CLASS(PowerUpButtonView, (Kesmar::UI::UIView), (Clicked), (),
                         (m_purchaseFx, m_lockTooltip, m_difficultyContent, m_background, m_freeBanner))
};

} // namespace Dunmere
