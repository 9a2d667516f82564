#pragma once

#include "client/services/events/event_badge.h"
#include "client/services/events/event_interfaces.h"
#include "engine/interface/ui_rect.h"

namespace Highfold::Events {

// The badges of a scene. It counts their time down, and drops those whose event has stopped running.
class EventViewLogic {
public:
    using OnCleaning = std::function<void(const std::string& eventId)>;

    explicit EventViewLogic(IEventView& view) : m_eventView(view) {}

    void ShowBadgeMeta(const std::vector<EventBadgeInfo>& infos); // one badge an event, however often it is told
    void UpdateBadges(const OnCleaning& onCleaning);
    void AddBadge(Ref<IEventBadge> badge) { m_badges.push_back(badge); }
    void RemoveBadge(Ref<IEventBadge> badge) { std::erase(m_badges, badge); }

private:
    IEventView& m_eventView;
    std::vector<Ref<IEventBadge>> m_badges;
};

// The live events' presence in a scene. It announces itself to the controller when it wakes.
class EventView : public Engine::Component, public IEventView {
public:
    void ShowBadgeMeta(const std::vector<EventBadgeInfo>&) override {}
    Ref<IEventBadge> CreateBadge() override { return nullptr; }
    void SetBadgePopup(Ref<IEventBadge> badge) override { m_logic.AddBadge(badge); }
    void RemoveBadgePopup(Ref<IEventBadge> badge) override { m_logic.RemoveBadge(badge); }

    void OnRaiseDestroy() { RaiseDestroy.fire(); }
    void OnRaiseEventCleaning(const std::string& eventId);

    void wake() override;
    void update() override;
    void destroyed() override { OnRaiseDestroy(); }

protected:
    EventViewLogic m_logic{*this};

private:
    BOOST_DESCRIBE_CLASS(EventView, (Engine::Component), (OnRaiseDestroy), (), ())
};

// In a level, where only popups bring badges.
class GameEventView : public EventView {
    BOOST_DESCRIBE_CLASS(GameEventView, (EventView), (), (), ())
};

// In the world, where each running event has a badge in the HUD.
class MetaEventView : public EventView {
public:
    void ShowBadgeMeta(const std::vector<EventBadgeInfo>& infos) override { m_logic.ShowBadgeMeta(infos); }
    Ref<IEventBadge> CreateBadge() override;

private:
    Ref<Engine::UiRect> m_badgeContainer;
    Ref<EventBadge> m_badgeBlueprint;

    BOOST_DESCRIBE_CLASS(MetaEventView, (EventView), (), (), (m_badgeContainer, m_badgeBlueprint))
};

} // namespace Highfold::Events
