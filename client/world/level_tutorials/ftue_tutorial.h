#pragma once

#include "client/common.h"
#include "client/world/level_tutorials/tutorial.h"
#include "core/meta/config/client_configuration.h"
#include "engine/content/asset.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Kesmar::UI {
class Popup;
}

namespace Dunmere {

class FTUE;

// A lesson: steps that are shown one after the other. Each may bring a panel, point at something, pause the level or
// force a button, and then waits for what closes it. Its name is what the player's data remembers.
class FTUETutorial : public Engine::DataAsset {
public:
    using Item = ClientConfiguration::Tutorial::Item;
    using ItemShown = std::function<void(const Item&)>;
    using FTUEStep = Core::GameShared::FTUEStep;
    using IndicationTarget = ClientConfiguration::IndicationTarget;

    int Version() const { return m_version; }
    bool IsOptionalForAnalytics() const { return m_isOptionalForAnalytics; }
    bool AlwaysShow() const { return m_alwaysShow; }
    bool IsSkippable() const { return m_isSkippable; }
    FTUEStep OnCloseStepToTrigger() const { return m_onCloseStepToTrigger; }
    const GenericList<Item>& TutorialItems() const;
    void Load(ClientConfiguration::Tutorial tutorial); // delivered steps, in place of its own

    // However the task ends, it gives back all that its step has taken. `waitHide`: each panel has gone before the
    // next step begins.
    Task CoShow(Ref<FTUE> ftue, bool waitHide, ItemShown onTutorialItemShown);
    bool IsBlocking() const { return m_isBlocking; }         // a step is open, and does not wait for the player to play
    bool ShowsTitle() const { return m_showsTitle; }         // a card before the lesson proper
    bool HasRunToItsEnd() const { return m_hasRunToItsEnd; } // when it was shown last; else a step has failed

    static bool IsCharacterBlueprint(ClientConfiguration::FTUEBlueprint blueprint);

private:
    // Who has spoken last, and where.
    struct Stage {
        std::string character, location;
        bool IsKeptBy(const Item& item) const;
        void Enter(const Item& item);
    };
    class OpenStep;

    void ForceAction(Ref<FTUE> ftue, const Item& item);
    static Ref<Tutorial> MakePanel(Ref<FTUE> ftue, const Item& item);
    static Running HidePanel(Ref<FTUE> ftue, Ref<Tutorial> panel, const Item& item, const Item* next,
                             const Stage& stage);
    static Tutorial::HideType ChooseHide(Ref<FTUE> ftue, const Item& item, const Item* next, const Stage& stage);

    std::function<bool()> BeginWait(const Item& item, Ref<Tutorial> panel, bool beganDuringPlay);
    void EndWait();
    void SceneChanged() { m_waitingForSceneChange = false; }
    void SceneStarted();
    void WaitForGameAction();
    void PopupOpenedOrClosed(Ref<Kesmar::UI::Popup> popup);

    void PointAt(Ref<FTUE> ftue, IndicationTarget target);
    void Indicate(Ref<Engine::Component> anchor, Ref<Engine::UiRect> blueprint, bool fillParent, float scaleValue);
    void StopIndicate(Ref<FTUE> ftue);

    // Set by the file
    int m_version = 1;
    bool m_isOptionalForAnalytics = false;
    bool m_alwaysShow = false; // it is never marked as shown
    bool m_isSkippable = false;
    FTUEStep m_onCloseStepToTrigger = FTUEStep::None;
    GenericList<Item> m_tutorialItems;

    std::optional<ClientConfiguration::Tutorial> m_updatedTutorial;
    bool m_waitingForPopup = false, m_waitingForGameAction = false, m_waitingForAction = false;
    bool m_waitingForSceneChange = false, m_waitingForSceneStart = false;
    bool m_isBlocking = false;
    bool m_showsTitle = false;
    bool m_hasRunToItsEnd = false;
    std::vector<Ref<Engine::SceneObject>> m_indicators;

    BOOST_DESCRIBE_CLASS(FTUETutorial, (Engine::DataAsset), (), (),
                         (m_version, m_isOptionalForAnalytics, m_alwaysShow, m_isSkippable, m_onCloseStepToTrigger,
                          m_tutorialItems))
};

} // namespace Dunmere
