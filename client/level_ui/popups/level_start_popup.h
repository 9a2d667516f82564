#pragma once

#include "client/common.h"
#include "client/data/configuration/difficulty_content.h"
#include "client/framework/localization/localized_text.h"
#include "client/framework/views/popup.h"
#include "client/level/level_end_reason.h"
#include "client/level_ui/inventory/pre_game_booster_view.h"
#include "client/level_ui/popups/character_expression.h"
#include "client/services/events/event_badge.h"
#include "client/services/events/event_controller.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Highfold {
class IMainHUD;
}

namespace Dunmere {

class ILevelFlow;

// The last thing before a level: its objectives, the boosters to take along, and the play button. It is shown without
// content and then set up in one of three ways: from the world, again after a loss, or for the next level after a win.
class LevelStartPopup : public Kesmar::UI::Popup {
public:
    using Action = std::function<void()>;
    using LevelFlow = std::shared_ptr<ILevelFlow>;

    struct ObjectLinks {
        Ref<PreGameBoosterView> preGameBoosterBlueprint;
        Ref<Engine::UiRect> preGameBoosterParent;
    };
    // Tells what a difficult level pays.
    struct DifficultyTag {
        Ref<Engine::SceneObject> tag;
        Ref<Engine::SdfText> coinAmount, token;
    };

    bool PlayPress = false; // the flow has taken the player into the level

    void SetupLevelStart(Ref<ISceneView> sceneView, Ref<Highfold::IMainHUD> mainHud, LevelFlow levelFlow);
    // `onQuit` runs after the close button has closed it.
    void SetupRetry(Ref<ISceneView> sceneView, LevelFlow levelFlow, LevelEndReason reason, Action onQuit);
    void SetupNext(Ref<ISceneView> sceneView, LevelEndReason reason, Action onQuit);

    void PlayButtonPressed();
    void PlayLevel(); // if the player can pay its fee
    void CheatComplete();

    bool WillLoseLife() const;
    void DisableBadgeAnimation() { m_badge->DisableBadgeAnimation(); }
    static GenericList<ObjectiveStatus> GetObjectiveStatus(const LevelConfiguration& levelConfig);

    // For tutorials
    Ref<Engine::UiRect> PlayButtonTransform() const { return m_btnTxt->get<Engine::UiRect>(); }
    void RemoveCloseButton() { CloseButton()->object()->setActive(false); }

    using Popup::Init;
    Task CoAppear() override;
    void Close() override;
    void OnDisappeared() override;

private:
    bool IsRetry() const { return m_reason == LevelEndReason::Failed || m_reason == LevelEndReason::Exited; }
    void SetQuitAction(Action onQuit);

    void Init(Ref<ISceneView> sceneView);
    void CreatePreGameBoosters(Ref<ISceneView> sceneView);
    void ShowObjectives();
    void ShowDifficulty(bool hasEvent);
    void ShowDifficultyTag(bool isExtreme, bool hasEvent);
    Task CoShowTutorial(std::string levelName, Action callback);

    Engine::Routine CheerAndPlay();
    void EnterLevel();
    GenericList<PreGameBooster> SelectedBoosters() const;

    ObjectLinks m_objectLinks;
    Ref<Kesmar::UI::LocalizedSdfText> m_btnTxt, m_text;
    std::string m_retryKey;
    std::vector<DifficultyTag> m_diffTag; // hard, extreme
    Ref<Engine::Image> m_frameBox, m_frameContent, m_topHeader, m_border, m_arrowShape;
    Ref<DifficultyContent> m_difficultyContent;
    Ref<Highfold::Events::EventController> m_controller;
    Ref<Highfold::Events::EventBadge> m_badge;
    Ref<CharacterExpression> m_expression;

    Ref<Highfold::IMainHUD> m_mainHud;
    LevelFlow m_levelFlow;
    std::vector<Ref<PreGameBoosterView>> m_preGameBoosterViews;
    LevelEndReason m_reason = LevelEndReason::None;
    Engine::Routine m_cheering;
    bool m_hasCharacterLeft = false; // she does not come back to cheer for a second press

    BOOST_DESCRIBE_CLASS(LevelStartPopup, (Kesmar::UI::Popup), (PlayButtonPressed, CheatComplete), (),
                         (m_objectLinks, m_btnTxt, m_text, m_retryKey, m_diffTag, m_frameBox, m_frameContent,
                          m_topHeader, m_border, m_arrowShape, m_difficultyContent, m_controller, m_badge,
                          m_expression))
};
BOOST_DESCRIBE_STRUCT(LevelStartPopup::ObjectLinks, (), (preGameBoosterBlueprint, preGameBoosterParent))
BOOST_DESCRIBE_STRUCT(LevelStartPopup::DifficultyTag, (), (tag, coinAmount, token))

} // namespace Dunmere
