#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "core/meta/config/story_content.h"
#include "engine/content/asset.h"
#include "engine/drawing/assets/sprite.h"
#include "engine/interface/ui_rect.h"
#include "engine/objects/event.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Dunmere {

class QuestGroupFlow;

// The icons of hotspots.
class QuestHotspotSprites : public Engine::DataAsset {
public:
    struct Item {
        Core::GameShared::QuestHotspotIcon type{};
        Ref<Engine::Sprite> sprite;
    };

    Ref<Engine::Sprite> GetSprite(Core::GameShared::QuestHotspotIcon type) const; // or none

private:
    std::vector<Item> m_sprites;

    BOOST_DESCRIBE_CLASS(QuestHotspotSprites, (Engine::DataAsset), (), (), (m_sprites))
};
BOOST_DESCRIBE_STRUCT(QuestHotspotSprites::Item, (), (type, sprite))

// The marker of a quest or of a sub-task on the background of a location. Its tags follow the state of the quest.
// Each level won for a group lets the player claim one of its sub-tasks, by a tap on the hotspot.
class QuestHotspot : public Kesmar::UI::UIView {
public:
    Engine::Event<const Quest&> OnQuestSelected;

    const std::optional<Quest>& GetQuest() const { return m_quest; }
    bool ShowCleared() const { return m_showCleared && IsSubTask(); }
    bool DestroyOnDisappear() const { return m_destroyOnDisappear; }
    void SetDestroyOnDisappear(bool destroy) { m_destroyOnDisappear = destroy; }

    void SetQuest(const Quest* quest, int order, bool instant); // none hides it
    void UpdateState();
    void QuestsUpdated();
    void QuestGroupFlowResumed(QuestGroupFlow& flow);
    void Appear() { object()->setActive(true); }
    void Disappear(); // by its tags: the object stays
    void WaitQuestCompletedPopup(const std::function<void()>& callback) { callback(); }
    void Clicked();

    // This kind of hotspot points at nothing and has no effects.
    void SetTargetPosition(Vector2) {}
    void SetContentRect(Ref<Engine::UiRect>) {}
    void SetCompletionFxOverride(const std::string&) {}
    void Pulse() {}
    void StopPulse() {}

private:
    bool IsSubTask() const { return m_quest && m_quest->parentGroup > 0; }
    bool ReadQuestState(bool isCompleted); // false when the quest or its group is over
    void ShowQuest(bool isCompleted);
    Task CoClaimSubTask();

    bool m_showCleared = false; // a completed sub-task stays, ticked off
    Ref<QuestHotspotSprites> m_questHotspotSprites;

    std::optional<Quest> m_quest;
    bool m_tagsReloaded = false;
    bool m_isCompleted = false, m_isInteractable = false, m_shouldHideHotspots = false;
    bool m_destroyOnDisappear = true;

    BOOST_DESCRIBE_CLASS(QuestHotspot, (Kesmar::UI::UIView), (Clicked), (), (m_showCleared, m_questHotspotSprites))
};

} // namespace Dunmere
