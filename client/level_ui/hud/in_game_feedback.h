#pragma once

#include "client/common.h"
#include "client/framework/localization/localization_key.h"
#include "client/framework/localization/localized_text.h"
#include "core/rules/game_event_manager.h"

#include <vector>

namespace Dunmere {
class GameStateManager;
}

// A line below the board that explains why it was cleared or shuffled. The clip on its object hides it again.
class InGameFeedback : public Engine::Component, public Core::GameShared::GameEventManager::IEventListener {
public:
    using EventManager = Core::GameShared::GameEventManager;
    struct FeedbackData {
        EventManager::EventType m_type{};
        LocalizationKey m_key;
    };

    void Init();
    void OnEvent(const EventManager::Event& event) override;
    void destroyed() override { m_subscriptions.clear(); }

private:
    void GamelogicInitialized(Ref<Dunmere::GameStateManager> manager);

    std::vector<FeedbackData> m_feedbacks;
    Ref<Kesmar::UI::LocalizedSdfText> m_text;
    std::vector<EventManager::Subscription> m_subscriptions; // the engine can outlive the scene

    BOOST_DESCRIBE_CLASS(InGameFeedback, (Engine::Component), (), (), (m_feedbacks, m_text))
};
BOOST_DESCRIBE_STRUCT(InGameFeedback::FeedbackData, (), (m_type, m_key))
