#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/framework/localization/localized_text.h"
#include "client/piece_visuals/effects/combo_visual_data.h"
#include "core/board/runtime/game_random.h"
#include "core/rules/game_event_manager.h"
#include "engine/loop/routine.h"

#include <map>
#include <string>
#include <vector>

namespace Dunmere {
class GameStateManager;
}

// The praise for one length of chain. It shows for a while and switches itself off.
class MatchableComboVisual : public Engine::Component {
public:
    void Show(const std::string& localizedText); // the key of the text; nothing happens while it shows

private:
    Engine::Routine HideLater();

    float m_effectDuration = 2;
    Ref<Kesmar::UI::LocalizedSdfText> m_comboText;

    BOOST_DESCRIBE_CLASS(MatchableComboVisual, (Engine::Component), (), (), (m_effectDuration, m_comboText))
};

// Counts the matches and boosters of one move, and praises a long chain at its end.
class ComboVisuals : public Kesmar::Behaviour, public Core::GameShared::GameEventManager::IEventListener {
public:
    using EventManager = Core::GameShared::GameEventManager;

    void OnAwake() override;
    void OnStart() override;
    void OnDestroy() override;
    void OnEvent(const EventManager::Event& event) override;

private:
    void GamelogicInitialized(Ref<Dunmere::GameStateManager> manager);
    void EndOfTutorial();
    void ShowComboVisuals(int counter);

    Ref<Engine::Transform> m_comboParent;
    Ref<Highfold::ComboVisualData> m_comboDetails;

    Ref<Dunmere::GameStateManager> m_manager;
    std::vector<EventManager::Subscription> m_subscriptions; // the engine can outlive the scene
    std::map<int, Ref<Engine::SceneObject>> m_comboPool;     // by the length of the chain
    int m_minComboCount = 0, m_maxComboCount = 0;
    Core::GameShared::GameRandom m_random{0};
    bool m_endTutorial = false; // nothing is praised before
    int m_comboCount = 0;

    BOOST_DESCRIBE_CLASS(ComboVisuals, (Kesmar::Behaviour), (), (), (m_comboParent, m_comboDetails))
};
