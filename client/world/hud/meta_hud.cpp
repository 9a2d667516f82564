/*
 * Connects the bars and buttons of the world's interface to levels, shop, settings and the
 * question before quitting. OnAwake sets up the handlers and switches all bars off; they appear
 * when WorldSceneReady forces them to. SetContent then decides between the normal play button and
 * the one for the end of content, from the game state and the content table. OnDestroy takes back
 * the back button handler that OnAwake has added.
 */
#include "client/world/hud/meta_hud.h"

#include "client/data/player.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/base_level_flow.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/scenes/scene_manager.h"
#include "client/services/helpdesk/kesmar_help_desk.h"
#include "client/services/helpdesk/quit_game_popup.h"
#include "client/services/helpdesk/settings_popup.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/world_scene.h"

namespace Highfold {

using Kesmar::Managers::InputManager;
using Kesmar::UI::PopupHost;

static bool HaveLevelsEnded() { return Dunmere::Player::Instance()->GetMetaGame()->GameState() == GameState::EndGame; }

void MetaHUD::OnAwake() {
    MainHud::OnAwake();
    // A request without a callback: nothing more happens when the shop closes.
    Coin()->InitBar([this] { ShopRequest(nullptr); });
    Energy()->InitBar(LifeRequest);
    m_playButton->InitBar([] { Dunmere::WorldScene::Instance()->PlayNextLevel(); });
    EndOfContentBar()->InitBar([] { Dunmere::WorldScene::Instance()->PlayEndOfContentLevel(); });
    SetShowOutOfStarsToolTip(false);
    SetShowPlayMoreEoC(false);
    SetTagContent("lostHeartToolTip", false);
    m_playButton->DisabledButton()->click.add(Base::Callback<void()>::of<&MetaHUD::ShowDisabledInfo>(this));
    m_settingsBtn->click.add(Base::Callback<void()>::of<&MetaHUD::SettingPress>(this));
    InputManager::Instance()->AddBackButtonHandler(
        InputManager::BackButtonHandler::of<&MetaHUD::HandleBackButton>(this));
    UpdateHelpDeskNotification();
    // Hidden until the scene is ready. From here only a forced SetHud shows them, or whoever
    // activates their objects.
    for (const auto& bar : RewardItems()) bar->object()->setActive(false);
    Signals::Register<Dunmere::GameEvents::WorldSceneReady, &MetaHUD::WorldSceneReady>(this);
}

void MetaHUD::OnDestroy() {
    BlockQuit = false; // the world may be left before the payment
    // On shutdown the manager may be gone before this view, so it is asked for only while it
    // exists.
    if (InputManager::IsInstantiated()) {
        InputManager::Instance()->RemoveBackButtonHandler(
            InputManager::BackButtonHandler::of<&MetaHUD::HandleBackButton>(this));
    }
    MainHud::OnDestroy();
}

void MetaHUD::SetContent(std::optional<Kesmar::ContentTable> content) {
    MainHud::SetContent(std::move(content));
    SetEndOfLevels(HaveLevelsEnded());
    // A table without this entry counts as not being at the end of content.
    SetEndOfContent(GetContentValue("isEndOfContent", false));
}

void MetaHUD::SetStartHUD() {
    MainHud::SetStartHUD();
    // Not forced, so bars that are switched off stay off.
    SetHud(true, false);
}

void MetaHUD::WorldSceneReady() {
    SetHud(true, true);
    // Whoever closes the window in a level is asked nothing.
    if (Dunmere::BaseLevelFlow::TakeLostEntryFee()) Engine::start(this, TellOfLostHeart());
}

Engine::Routine MetaHUD::TellOfLostHeart() {
    SetTagContent("lostHeartToolTip", true);
    co_yield Engine::Seconds(8);
    SetTagContent("lostHeartToolTip", false);
}

void MetaHUD::SetActiveElementsVisible(bool visible) {
    for (const auto& element : m_activeElements) {
        if (visible && element == m_playButtonEoc && !HaveLevelsEnded()) return;
        element->setActive(visible);
    }
}

// The ways to a level

void MetaHUD::SetPlayButtonVisible(bool visible) {
    // The tooltip waits for the callback of ShowBar. The button is captured by itself, so the
    // callback does not depend on this view.
    m_playButton->ShowBar(
        visible, [button = m_playButton] { button->ShowTooltip(true); }, true);
}

// The button object sits one level below the bar it belongs to, so the bar is looked up on its
// parent.
Ref<PlayButton> MetaHUD::EndOfContentBar() const { return m_playButtonEoc->transform()->parent()->get<PlayButton>(); }

// The two ways to play swap places: at the end of the levels the normal button is shown as
// disabled and the other one comes up.
void MetaHUD::SetEndOfLevels(bool value) {
    m_playButton->ShowDisabled(value);
    m_playButtonEoc->setActive(value);
}

// A press on the disabled button explains itself with the tooltip of the other bar and the hint to
// play more.
void MetaHUD::ShowDisabledInfo() {
    EndOfContentBar()->ShowDisabledTooltip(true);
    SetShowPlayMoreEoC(true);
}

// Popups

// The button comes where that to skip the story has been, and a finger may still be pressing there.
void MetaHUD::SettingPress() {
    // A negative time means that no story has ended. After one that ended at 10, presses are
    // dropped until 11.
    if (m_storyEnd >= 0 && Engine::Time::now() < m_storyEnd + 1) return;
    PopupHost::Show<SettingsPopup>();
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/Select");
}

void MetaHUD::LifeRequest() { OutOfEnergyPopup::ShowUnlessOpen(); }

void MetaHUD::UpdateHelpDeskNotification() {
    if (!m_settingsButtonBlip) return;
    // Off until the answer comes, so an old mark does not linger when the help desk is unavailable
    // or has nothing new.
    m_settingsButtonBlip->setActive(false);
    if (!KesmarHelpDesk::IsHelpDeskAvailable()) return;
    // The answer may come after the view has gone, so the callback holds only the mark and checks
    // it.
    KesmarHelpDesk::Instance()->CheckForNewMessages([blip = m_settingsButtonBlip](bool hasNew) {
        if (blip && hasNew) blip->setActive(true);
    });
}

// Returns true only if it has opened the question. A running tutorial, an open popup or BlockQuit
// keeps it from asking.
bool MetaHUD::OnBackButtonPressed() {
    if (Dunmere::FTUE::IsRunning() || !PopupHost::Empty() || BlockQuit) return false;
    if (Dunmere::SceneManager::Instance()->IsChangingScene()) return false; // the question would outlast the scene
    PopupHost::Show<Dunmere::QuitGamePopup>();
    return true;
}

} // namespace Highfold
