/*
 * Puts the player's level number on badges and labels and renews it by signals. Until the content
 * ends this is the current level number; after that it is a separate progress plus one. The badge
 * settles on a game state when it wakes, whereas the label asks for the state at each update. A
 * third component follows the popups and lifts its canvas while the one that starts a level is
 * topmost.
 */
#include "client/level_ui/hud/level_number_badge.h"

#include "client/data/player.h"
#include "client/framework/localization/localized_text.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/kesmar_events.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "client/online/startup/player_login_system.h"

namespace Dunmere {

using Kesmar::UI::Localizer;

int LevelNumberBadge::CurrentNumber() { return NumberIn(Player::Instance()->GetMetaGame()->GameState()); }

int LevelNumberBadge::NumberIn(GameState state) {
    const auto player = Player::Instance();
    // The progress after the end of the content is counted from 0, so 0 shows as level 1 and 4 as
    // level 5.
    return state == GameState::EndGame ? player->LocalData().endOfLevelContentProgress + 1
                                       : player->CurrentLevelNumber();
}

void LevelNumberBadge::OnAwake() {
    UIView::OnAwake();
    // Read once: later updates choose the number by the state in which the badge woke, even if the
    // game has moved on since.
    m_currentState = Player::Instance()->GetMetaGame()->GameState();
    UpdateValue();
    if (GameScene::Instance()) return; // a level keeps its number when it is won
    Signals::Register<GameEvents::ProgressIncreased, &LevelNumberBadge::UpdateValue>(this);
    Signals::Register<GameEvents::QuestsUpdated, &LevelNumberBadge::UpdateValue>(this);
}

void LevelNumberBadge::UpdateValue() {
    SetText(std::to_string(NumberIn(m_currentState)));
    if (m_currentState == GameState::EndGame) SetTagContent("level", "END_OF_CONTENT/title");
}

void LevelNumberLabel::OnAwake() {
    // The first fill is left to the end of the login instead of being done here.
    PlayerLoginSystem::WhenFinished(Base::Callback<void()>::of<&LevelNumberLabel::UpdateValue>(this));
    Signals::Register<GameEvents::ProgressIncreased, &LevelNumberLabel::UpdateValue>(this);
    Signals::Register<GameEvents::QuestsUpdated, &LevelNumberLabel::UpdateValue>(this);
}

void LevelNumberLabel::UpdateValue() {
    if (!get<Engine::SdfText>()) return; // its popup has closed in this frame
    const auto player = Player::Instance();
    if (m_localizationArgumentName.empty()) {
        get<Engine::SdfText>()->setText(std::to_string(player->CurrentLevelNumber()));
        return;
    }
    const auto localized = get<Kesmar::UI::LocalizedSdfText>();
    if (player->GetMetaGame()->GameState() == GameState::Normal) {
        localized->SetArgument(m_localizationArgumentName, player->CurrentLevelNumber());
        return;
    }
    // Every state but `Normal` ends here. The whole text is written directly instead of through
    // the argument, with the title in smaller type above the level; a progress of 4 gives level 5.
    const std::string level =
        Localizer::Localize("LEVEL_START_FLOW/level", {{"number", player->LocalData().endOfLevelContentProgress + 1}});
    get<Engine::SdfText>()->setText("<size=60%>" + Localizer::Localize("END_OF_CONTENT/title") + "\n</size>" + level);
}

void ScreenTopLevelNumberBadge::OnAwake() {
    Signals::Register<Kesmar::KesmarEvents::PopupOpened, &ScreenTopLevelNumberBadge::PopupsChanged>(this);
    Signals::Register<Kesmar::KesmarEvents::PopupClosed, &ScreenTopLevelNumberBadge::PopupsChanged>(this);
}

void ScreenTopLevelNumberBadge::PopupsChanged(Ref<Kesmar::UI::Popup>) {
    // Judged by the topmost popup, not by the one that the signal names, so a popup opened over
    // the start popup lowers the badge and its closing lifts it again. The result is kept because
    // `OnEnable` applies it anew.
    m_overrideSorting = bool(Engine::as<LevelStartPopup>(Kesmar::UI::PopupHost::TopmostPopup()));
    m_canvas->setOwnSorting(m_overrideSorting);
}

} // namespace Dunmere
