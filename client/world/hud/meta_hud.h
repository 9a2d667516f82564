#pragma once

#include "client/framework/signals/game_events.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/story/journal/journal_button.h"
#include "client/world/hud/main_hud.h"
#include "client/world/hud/play_button.h"
#include "client/world/world_scene.h"

namespace Highfold {

// The HUD of the world.
// TODO(first version): only the bars, the play button and the journal.
class MetaHUD : public MainHud {
public:
    static void SetBlockQuit(bool) {}

    void OnAwake() override {
        MainHud::OnAwake();
        Coin()->InitBar([this] { ShopRequest(nullptr); });
        Energy()->InitBar(OutOfEnergyPopup::ShowUnlessOpen);
        m_playButton->InitBar([] { Dunmere::WorldScene::Instance()->PlayNextLevel(); });
        Signals::Register<Dunmere::GameEvents::WorldSceneReady, &MetaHUD::WorldSceneReady>(this);
    }

    Ref<Highfold::JournalButton> JournalButton() const { return m_journalButton; }
    void WorldSceneReady() { SetHud(true, true); }
    void SetPlayButtonVisible(bool visible) { m_playButton->ShowBar(visible, nullptr, true); }
    void SetDefaultState() {}
    void SetEndOfContent(bool) {}
    void SetShowOutOfStarsToolTip(bool) {}
    void SetShowPlayMoreEoC(bool) {}
    void UpdateHelpDeskNotification() {}

private:
    Ref<PlayButton> m_playButton;
    Ref<Highfold::JournalButton> m_journalButton;

    BOOST_DESCRIBE_CLASS(MetaHUD, (MainHud), (), (), (m_playButton, m_journalButton))
};

} // namespace Highfold
