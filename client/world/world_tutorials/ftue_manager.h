#pragma once

#include "client/framework/components/landing_loop.h"
#include "client/world/world_tutorials/ab_test_tutorial.h"
#include "client/world/world_tutorials/ghost_face_controller.h"

#include <string>
#include <vector>

namespace Kesmar::UI {
class Popup;
}

namespace Highfold::FTUE {

// The layer on which the guide shows the way through the world, and the tutorials of the player's group. They have
// nothing to do with the lessons in levels, which `Dunmere::FTUE` runs.
class FTUEManager : public Engine::Component, public IFTUEManager, public ILandingItem {
public:
    void wake() override; // chooses the group

    Ref<IGhostFace> GhostFace() const override { return m_ghostFace; }
    Ref<Engine::UiRect> GhostPositionLeft() const override { return m_ghostPositionLeft; }
    Ref<Engine::UiRect> GhostPositionRight() const override { return m_ghostPositionRight; }
    void SetOverlay(bool active, bool transparent) override;
    Ref<Engine::Canvas> Canvas() const override { return m_canvas; }

    // At most one tutorial a landing, and nothing after it.
    void Init() override {}
    bool RequireSequence() const override;
    Engine::Routine LandingSequence() override;
    bool IsBlocking() const override { return m_blocking; }

    void InitFTUEManager(int currentLevel); // starts a tutorial without a landing

    // Null when there is none, and once the first level is won.
    const CutsceneTutorialTrigger* FindCutsceneTutorialTrigger(const std::string& dialogueName, int lineNumber) const;
    const CutsceneTutorialTrigger* FindCutsceneTutorialTriggerById(const std::string& triggerId) const;
    bool IsCutsceneTutorialTrigger(const std::string& dialogueName, int lineNumber) const {
        return FindCutsceneTutorialTrigger(dialogueName, lineNumber) != nullptr;
    }

private:
    Ref<FTUETutorial> FindTutorial(int level) const;
    Engine::Routine FadeOverlay(bool active);
    void SetOverlayAlpha(float alpha);

    AbTestTutorialList m_abTutorials;
    Ref<GhostFaceController> m_ghostFace;
    Ref<Engine::SceneObject> m_overlay;
    Ref<Engine::UiRect> m_ghostPositionLeft, m_ghostPositionRight;
    Ref<Engine::Canvas> m_canvas;

    std::vector<Ref<FTUETutorial>> m_tutorials;
    std::vector<CutsceneTutorialTrigger> m_cutsceneTutorialTriggers;
    Engine::Routine m_sequence; // of the tutorial that a landing has started
    Engine::Routine m_overlayFade;
    bool m_blocking = false;

    BOOST_DESCRIBE_CLASS(FTUEManager, (Engine::Component), (), (),
                         (m_abTutorials, m_ghostFace, m_overlay, m_ghostPositionLeft, m_ghostPositionRight, m_canvas))
};

// The manager of the world, where it is a landing item.
class FTUE_MetaManager : public FTUEManager {
    BOOST_DESCRIBE_CLASS(FTUE_MetaManager, (FTUEManager), (), (), ())
};

// The manager of a level. Its tutorials begin with the popup of the win.
class FTUE_LevelManager : public FTUEManager {
public:
    void start() override;

private:
    void PopupOpened(Ref<Kesmar::UI::Popup> popup);

    BOOST_DESCRIBE_CLASS(FTUE_LevelManager, (FTUEManager), (), (), ())
};

} // namespace Highfold::FTUE
