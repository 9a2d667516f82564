#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "client/framework/views/ui_view.h"
#include "core/meta/config/story_content.h"
#include "engine/interface/image.h"
#include "engine/motion/clip_player.h"

#include <optional>

namespace Dunmere {

class QuestView;

// Pulses on the entry of a new quest, until its clip ends or a popup opens. It is pooled.
class NewQuestIndication : public Kesmar::UI::UIView {
public:
    Ref<QuestView> IndicatedView() const { return m_indicatedView; } // none while it is in the pool

    void Indicate(Ref<QuestView> view);
    void Dispose();

    void OnAwake() override;

private:
    void PopupOpened(Ref<Kesmar::UI::Popup> popup);
    Task CoIndicate();

    Ref<Engine::ClipPlayer> m_animator;
    Ref<QuestView> m_indicatedView;

    BOOST_DESCRIBE_CLASS(NewQuestIndication, (Kesmar::UI::UIView), (), (), (m_animator))
};

// The entry of a quest: its icon, its title, and how far a grind quest has got.
class QuestView : public Kesmar::UI::UIView {
public:
    struct Animations {
        Ref<Engine::Clip> appear;
    };

    const std::optional<Quest>& GetQuest() const { return m_quest; }
    int Id() const { return m_quest ? m_quest->id : 0; }

    void SetQuest(const Quest& quest, bool isHotspotQuest);
    void UpdateGrindProgress();
    void QuestsUpdated();
    void Clicked();
    void IndicateNewQuest(); // not while a hint arrow asks for the player's eyes
    Running Appear();

    void OnStart() override;

private:
    Task CoAppear();

    Ref<Engine::Image> m_image;
    Ref<NewQuestIndication> m_newQuestIndication; // a template
    Ref<Engine::ClipPlayer> m_animator;
    Animations m_animations;

    std::optional<Quest> m_quest;
    Ref<NewQuestIndication> m_indication;

    BOOST_DESCRIBE_CLASS(QuestView, (Kesmar::UI::UIView), (Clicked), (),
                         (m_image, m_newQuestIndication, m_animator, m_animations))
};
BOOST_DESCRIBE_STRUCT(QuestView::Animations, (), (appear))

} // namespace Dunmere
