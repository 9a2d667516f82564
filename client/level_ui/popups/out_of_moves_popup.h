#pragma once

#include "client/common.h"
#include "client/data/configuration/difficulty_content.h"
#include "client/framework/views/popup.h"
#include "client/level_ui/hud/objective_item_blueprints.h"
#include "client/level_ui/popups/character_expression.h"
#include "client/level_ui/popups/out_of_moves_logic.h"
#include "client/services/events/event_controller.h"
#include "client/services/events/event_progress_bar.h"
#include "core/meta/rewards/purchases.h"

#include <functional>
#include <memory>

namespace Dunmere {

class ILevelFlow;

// Offers more moves when there are none left, and shows how far the objectives have come. Every way out of it either
// buys them or gives the level up.
// Content: "levelFlow", "product", "objectives"; "OnPurchase" gets the popup and answers by `OnPurchased`; "OnGiveUp".
class OutOfMovesPopup : public Kesmar::UI::Popup, public IOutOfMove {
public:
    using Objectives = GenericList<ObjectiveStatus>;

    void OnAwake() override;
    void OnStart() override;
    void SetContent(std::optional<Kesmar::ContentTable> content) override;
    void Close() override;

    void Purchase();
    void OnPurchased(bool success, const std::function<void()>& onComplete) override;
    const SoftIAP* Product() const override { return m_product.get(); }
    Ref<Highfold::LevelEnd::IOutOfMovesButtons> ActionButtons() const override { return m_actionButtons; }

    virtual void GiveUp(); // during a live event it first tells what that costs
    void GiveUpSession();
    void SetupAnimation(float elapsedTime);

protected:
    bool TakesPresses() const;
    Kesmar::ContentTable Offer() const; // the content for a popup that takes its place

    Ref<Highfold::Events::EventController> m_eventController;

private:
    static constexpr const char* TUTORIAL_LOCK = "OutOfMovesPopup";
    static constexpr const char* WAITING_ANIMATION = "Idle 5 d";

    void InitItems(const Objectives& status);
    void ShowDifficulty();
    bool RequestPurchase();
    Engine::Routine CheerAndGoOn(std::function<void()> onComplete);
    void GoOn();

    Ref<ObjectiveItemBlueprints> m_objectiveBlueprints;
    Ref<Engine::UiRect> m_itemsParent; // none in a popup without objectives
    Ref<DifficultyContent> m_difficultyContent;
    Ref<Engine::Image> m_background, m_box, m_border, m_header;
    Ref<Kesmar::UI::LocalizedSdfText> m_title;
    Ref<CharacterExpression> m_expression;

    OutOfMovesLogic m_logic{*this};
    Ref<Highfold::LevelEnd::IOutOfMovesButtons> m_actionButtons;
    std::shared_ptr<ILevelFlow> m_levelFlow;
    std::shared_ptr<SoftIAP> m_product;
    Kesmar::Value m_onGiveup, m_onPurchase;
    bool m_hasPurchased = false;

    BOOST_DESCRIBE_CLASS(OutOfMovesPopup, (Kesmar::UI::Popup), (Purchase, GiveUp), (m_eventController),
                         (m_objectiveBlueprints, m_itemsParent, m_difficultyContent, m_background, m_box, m_border,
                          m_header, m_title, m_expression))
};

// The same offer once more, with the tokens of a live event that giving up would forfeit.
class LossAversionPopup : public OutOfMovesPopup {
public:
    void Init(Ref<Kesmar::UI::PopupHost> host, Kesmar::ContentTable content) override;
    void GiveUp() override;

private:
    void InitEventLoss();

    Ref<Engine::Image> m_token;
    Ref<Engine::SdfText> m_tokenCount;
    Ref<Kesmar::UI::LocalizedSdfText> m_goalsLeftText;
    Highfold::Events::SinglePlayerEventPtr m_currentEvent;

    BOOST_DESCRIBE_CLASS(LossAversionPopup, (OutOfMovesPopup), (), (), (m_token, m_tokenCount, m_goalsLeftText))
};

// And a last time, when those tokens would reach the event's next reward.
class LossAversionRewardPopup : public OutOfMovesPopup {
public:
    void Init(Ref<Kesmar::UI::PopupHost> host, Kesmar::ContentTable content) override;
    void GiveUp() override { GiveUpSession(); }

private:
    void InitEventLoss();

    Ref<Highfold::Events::EventProgressBar> m_progressBar;
    Ref<Kesmar::UI::LocalizedSdfText> m_goalsLeftText;

    BOOST_DESCRIBE_CLASS(LossAversionRewardPopup, (OutOfMovesPopup), (), (), (m_progressBar, m_goalsLeftText))
};

} // namespace Dunmere
