#pragma once

#include "client/framework/localization/localized_text.h"
#include "client/services/events/event_controller.h"
#include "engine/interface/image.h"

namespace Highfold::Events {

// Tells at the first attempt at a level how many more tokens a win brings now. It comes once, when the banner of the
// objectives or the level's tutorial has gone, and stays for some seconds.
class EventToast : public Engine::Component {
public:
    void wake() override;
    void destroyed() override;

private:
    void RaiseEventLevelReady();
    bool CheckForEvents();
    void BannerRemoved();
    void ShowToast();
    Engine::Routine HideToast();
    void StopListening();

    Ref<EventController> m_eventController;
    std::vector<Ref<Engine::Sprite>> m_tags; // normal, hard, extreme
    Ref<Engine::Image> m_tag, m_token;
    Ref<Engine::SdfText> m_tagValue;
    Ref<Kesmar::UI::LocalizedSdfText> m_toast;
    SinglePlayerEventPtr m_spe;

    BOOST_DESCRIBE_CLASS(EventToast, (Engine::Component), (), (),
                         (m_eventController, m_tags, m_tag, m_tagValue, m_token, m_toast))
};

} // namespace Highfold::Events
