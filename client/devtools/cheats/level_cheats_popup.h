#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "engine/interface/text_input.h"

namespace Dunmere {

// Wins, loses or deals anew the level that runs. The level stands still while it is open.
class LevelCheatsPopup : public Kesmar::UI::Popup {
public:
    void Win();
    void Lose();
    void SetSeed();

    void OnAwake() override;
    void OnDestroy() override;
    void SetContent(std::optional<Kesmar::ContentTable> content) override;

private:
    void UpdateSeedText();
    void SceneWillChange(const Engine::Class&) { Close(); } // popups outlast scenes, but this one needs its level

    Ref<Engine::TextInput> m_seedInput;

    BOOST_DESCRIBE_CLASS(LevelCheatsPopup, (Kesmar::UI::Popup), (Win, Lose, SetSeed), (), (m_seedInput))
};

} // namespace Dunmere
