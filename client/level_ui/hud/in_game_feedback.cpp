/*
 * Stays inactive until the engine reports that the grid was cleared or reshuffled, then switches
 * its object on with the text configured for that event.
 */
#include "client/level_ui/hud/in_game_feedback.h"

#include "client/framework/signals/ingame_events.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "core/rules/gamelogic.h"

#include <algorithm>

void InGameFeedback::Init() {
    Signals::Register<Dunmere::GameEvents::Ingame::GamelogicInitialized, &InGameFeedback::GamelogicInitialized>(this);
    const auto manager = Dunmere::GameScene::Instance()->GameStateManager();
    if (manager->Initialized()) GamelogicInitialized(manager); // the scene's root has started before
    object()->setActive(false);
}

// A level that begins anew has a new engine.
void InGameFeedback::GamelogicInitialized(Ref<Dunmere::GameStateManager> manager) {
    // Letting go of the old subscriptions first also keeps a second call for the same engine from
    // subscribing twice.
    m_subscriptions.clear();
    for (const auto type : {EventManager::EventType::GridCleared, EventManager::EventType::GridReshuffled}) {
        m_subscriptions.push_back(manager->Gamelogic()->EventManager().Subscribe(type, this));
    }
}

void InGameFeedback::OnEvent(const EventManager::Event& event) {
    const auto feedback = std::ranges::find(m_feedbacks, event.Type, &FeedbackData::m_type);
    // An event type without an entry changes nothing, and of two entries for one type the first
    // wins.
    if (feedback == m_feedbacks.end()) return;
    object()->setActive(true);
    m_text->setText(feedback->m_key.Value);
}
