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

// Asks whether the player wants to leave the level. It stops the level's clock, and only going on starts that again.
class LevelExitPopup : public Kesmar::UI::Popup {
public:
    using Action = std::function<void()>;
    using LevelFlow = std::shared_ptr<ILevelFlow>;
    using Objectives = GenericList<ObjectiveStatus>;

    struct ObjectLinks {
        Ref<ObjectiveItemBlueprints> objectiveBlueprints;
        Ref<Engine::UiRect> itemsParent;
    };

    void OnAwake() override;
    void Setup(const LevelFlow& levelFlow, const Objectives& objectives, Action onQuit);
    bool WillLoseLife() const;
    void Continue() { m_continueBtn->click.fire(); } // for the cross and the back key

protected:
    virtual void InitItems(const Objectives& status);
    virtual void SetQuitButton(const LevelFlow& levelFlow, Action onQuit);
    static void SetButton(Ref<Engine::Button> button, Action action);
    void Quit(const LevelFlow& levelFlow, const Action& onQuit);

    Ref<Engine::Button> m_quitBtn;
    Ref<Highfold::Events::EventController> m_eventController;

private:
    static constexpr const char* TUTORIAL_LOCK = "LevelExitPopup";

    static bool TryLeave(Ref<Popup> popup, const LevelFlow& levelFlow, const Action& onQuit);
    void SetContinueButton(const LevelFlow& levelFlow);
    void SetColor();

    ObjectLinks m_objectLinks;
    Ref<Engine::Button> m_continueBtn;
    Ref<DifficultyContent> m_difficultyContent;
    std::vector<Ref<Kesmar::UI::LocalizedSdfText>> m_texts; // in the colour of the difficulty
    Ref<Engine::Image> m_background, m_frameContent, m_border, m_header;

    BOOST_DESCRIBE_CLASS(LevelExitPopup, (Kesmar::UI::Popup), (Continue), (m_quitBtn, m_eventController),
                         (m_objectLinks, m_continueBtn, m_difficultyContent, m_texts, m_background, m_frameContent,
                          m_border, m_header))
};
BOOST_DESCRIBE_STRUCT(LevelExitPopup::ObjectLinks, (), (objectiveBlueprints, itemsParent))

// The same question once more, with the tokens of a live event that leaving would forfeit.
class LevelExitEventPopup : public LevelExitPopup {
protected:
    void InitItems(const Objectives&) override;
    void SetQuitButton(const LevelFlow& levelFlow, Action onQuit) override;

private:
    Ref<Engine::Image> m_token;
    Ref<Engine::SdfText> m_tokenCount;
    Ref<Kesmar::UI::LocalizedSdfText> m_goalsLeftText;
    Highfold::Events::SinglePlayerEventPtr m_currentEvent;

    BOOST_DESCRIBE_CLASS(LevelExitEventPopup, (LevelExitPopup), (), (), (m_token, m_tokenCount, m_goalsLeftText))
};

// And a last time, when those tokens would reach the event's next reward.
class LevelExitEventRewardPopup : public LevelExitPopup {
protected:
    void InitItems(const Objectives&) override;
    void SetQuitButton(const LevelFlow& levelFlow, Action onQuit) override;

private:
    Ref<Highfold::Events::EventProgressBar> m_progressBar;
    Ref<Kesmar::UI::LocalizedSdfText> m_goalsLeftText;

    BOOST_DESCRIBE_CLASS(LevelExitEventRewardPopup, (LevelExitPopup), (), (), (m_progressBar, m_goalsLeftText))
};

} // namespace Dunmere
