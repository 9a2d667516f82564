#pragma once

#include "client/common.h"
#include "client/data/configuration/difficulty_content.h"
#include "client/framework/localization/localized_text.h"
#include "client/framework/views/popup.h"
#include "client/level_ui/hud/objective_item_blueprints.h"
#include "client/services/events/event_controller.h"
#include "client/services/events/event_progress_bar.h"

#include <functional>
#include <memory>
#include <vector>

namespace Dunmere {

class ILevelFlow;

// Asks whether the player wants to leave the level, once: during a live event, a popup derived from it names what that
// loses. It stops the level's clock, and only going on starts that again.
class LevelExitPopup : public Kesmar::UI::Popup {
public:
    using Action = std::function<void()>;
    using LevelFlow = std::shared_ptr<ILevelFlow>;
    using Objectives = GenericList<ObjectiveStatus>;

    struct ObjectLinks {
        Ref<ObjectiveItemBlueprints> objectiveBlueprints;
        Ref<Engine::UiRect> itemsParent;
    };

    static Ref<LevelExitPopup> Show(); // the one that names most

    void OnAwake() override;
    void Setup(const LevelFlow& levelFlow, const Objectives& objectives, Action onQuit);
    bool WillLoseLife() const;
    void Continue() { m_continueBtn->click.fire(); } // for the cross and the back key

protected:
    virtual void InitItems(const Objectives& status);

private:
    static constexpr const char* TUTORIAL_LOCK = "LevelExitPopup";

    static void SetButton(Ref<Engine::Button> button, Action action);
    void SetQuitButton(const LevelFlow& levelFlow, Action onQuit);
    void SetContinueButton(const LevelFlow& levelFlow);
    void SetColor();

    ObjectLinks m_objectLinks;
    Ref<Engine::Button> m_quitBtn, m_continueBtn;
    Ref<DifficultyContent> m_difficultyContent;
    std::vector<Ref<Kesmar::UI::LocalizedSdfText>> m_texts; // in the colour of the difficulty
    Ref<Engine::Image> m_background, m_frameContent, m_border, m_header;

    BOOST_DESCRIBE_CLASS(LevelExitPopup, (Kesmar::UI::Popup), (Continue), (),
                         (m_objectLinks, m_quitBtn, m_continueBtn, m_difficultyContent, m_texts, m_background,
                          m_frameContent, m_border, m_header))
};
BOOST_DESCRIBE_STRUCT(LevelExitPopup::ObjectLinks, (), (objectiveBlueprints, itemsParent))

// With the tokens of a live event that leaving would forfeit.
class LevelExitEventPopup : public LevelExitPopup {
protected:
    void InitItems(const Objectives&) override;

private:
    Ref<Highfold::Events::EventController> m_eventController;
    Ref<Engine::Image> m_token;
    Ref<Engine::SdfText> m_tokenCount;
    Ref<Kesmar::UI::LocalizedSdfText> m_goalsLeftText;

    BOOST_DESCRIBE_CLASS(LevelExitEventPopup, (LevelExitPopup), (), (),
                         (m_eventController, m_token, m_tokenCount, m_goalsLeftText))
};

// With the event's next reward, which those tokens would reach.
class LevelExitEventRewardPopup : public LevelExitPopup {
protected:
    void InitItems(const Objectives&) override;

private:
    Ref<Highfold::Events::EventController> m_eventController;
    Ref<Highfold::Events::EventProgressBar> m_progressBar;
    Ref<Kesmar::UI::LocalizedSdfText> m_goalsLeftText;

    BOOST_DESCRIBE_CLASS(LevelExitEventRewardPopup, (LevelExitPopup), (), (),
                         (m_eventController, m_progressBar, m_goalsLeftText))
};

} // namespace Dunmere
