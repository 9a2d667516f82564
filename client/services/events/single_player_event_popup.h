#pragma once

#include "client/framework/localization/localized_text.h"
#include "client/framework/views/popup.h"
#include "client/services/events/event_interfaces.h"
#include "client/services/events/event_progress_bar.h"

namespace Highfold::Events {

// A popup about an event of the kind T. It is the controller's current popup until it closes.
template<class T> class EventPopup : public Kesmar::UI::Popup, public IEventPopup {
public:
    using Popup::Init;
    void Init(std::shared_ptr<IEvent> event, Ref<IEventController> controller) override {
        m_event = std::move(event);
        m_eventCtrl = controller;
    }
    void Close() override {
        Popup::Close();
        ClosePopup();
    }
    void ClosePopup() override {
        if (m_eventCtrl) m_eventCtrl->SetCurrentPopup(nullptr);
    }

protected:
    std::shared_ptr<T> Event() const { return std::dynamic_pointer_cast<T>(m_event); }
    Ref<IEventSkin> Skin() const { return m_eventCtrl->GetSkinForEvent(*m_event); }

    Ref<IEventController> m_eventCtrl;

private:
    std::shared_ptr<IEvent> m_event;

    BOOST_DESCRIBE_CLASS(EventPopup, (Kesmar::UI::Popup), (), (), ())
};

// Presents an event in its skin: the time that is left, the grand prize, the way to the next reward, and a button that
// leads to the next level.
class SinglePlayerEventPopup : public EventPopup<ISinglePlayerEvent> {
public:
    using EventPopup::Init;
    void Init(std::shared_ptr<IEvent> event, Ref<IEventController> controller) override;
    void ShowNewTooltip() override { m_newEventTooltip->setActive(true); }
    void OnUpdate() override;

    Engine::Routine Sequence(); // lets the bar catch up from the score that was shown last

private:
    static constexpr const char* m_progressKey = "SinglePlayerTierEventProgressShown";

    void SetTitleBanner(const IEventSkin& skin);
    void SetText(const std::string& text) { m_infoTxt->setText(text); }
    void SetGuidance(std::string text, int span);
    void SetPlayButton();
    void SetMascot(const IEventSkin& skin);
    void SetPrize(const IEventSkin& skin);
    void SetTimer();
    void SetInfo();
    void SetPopupBackground(Ref<Engine::Sprite> sprite) { m_popupBg->setSprite(sprite); }

    void PressPlay();
    void ShowInfo();
    void HideInfo() { m_infoPanel->setActive(false); }

    std::int64_t EventEndTimestamp() const { return Event()->End(); }
    int LastShownScore() const; // one for all events
    void SetLastShownScore(int score);

    Ref<EventProgressBar> m_progressBar;
    Ref<Engine::Image> m_popupBg, m_background, m_banner, m_mascot, m_grandPrizeBanner;
    std::vector<Ref<Engine::Image>> m_tokens;
    Ref<Engine::SdfText> m_title, m_timer, m_infoTxt, m_mainGuidanceTxt, m_prizeTxt;
    Ref<Engine::Button> m_playButton, m_info, m_infoPanelBtn;
    Ref<Engine::SceneObject> m_newEventTooltip, m_infoPanel;
    Ref<Kesmar::UI::LocalizedSdfText> m_guidanceText, m_tip; // on the info panel

    int m_lastShown = 0;
    float m_time = 0; // since the timer was written

    BOOST_DESCRIBE_CLASS(SinglePlayerEventPopup, (EventPopup<ISinglePlayerEvent>), (), (),
                         (m_progressBar, m_timer, m_background, m_banner, m_title, m_playButton, m_infoTxt,
                          m_mainGuidanceTxt, m_mascot, m_prizeTxt, m_newEventTooltip, m_popupBg, m_grandPrizeBanner,
                          m_info, m_infoPanel, m_infoPanelBtn, m_guidanceText, m_tip, m_tokens))
};

} // namespace Highfold::Events
