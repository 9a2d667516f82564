#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "client/level/data/difficulty_content.h"
#include "client/level/level_end_reason.h"

#include <functional>
#include <memory>

namespace Dunmere {

class ILevelFlow;
class SceneView;

// The last thing before a level: from the world, again after a loss, or the next one after a win. For now it offers no
// boosters, and from the world it starts the level by itself.
class LevelStartPopup : public Kesmar::UI::Popup {
public:
    using LevelFlow = std::shared_ptr<ILevelFlow>;

    bool PlayPress = false; // the player goes on to the level

    void SetupLevelStart(Ref<SceneView> sceneView, LevelFlow levelFlow);
    void SetupRetry(Ref<SceneView> sceneView, LevelFlow levelFlow, LevelEndReason reason, std::function<void()> onQuit);
    void SetupNext(Ref<SceneView> sceneView, const ILevelFlow& wonFlow, LevelEndReason reason,
                   std::function<void()> onQuit);

    void PlayButtonPressed();
    void PlayLevel();
    void Quit(); // the close button

private:
    void Init();

    Ref<DifficultyContent> m_difficultyContent;
    LevelFlow m_levelFlow;
    LevelEndReason m_reason = LevelEndReason::None;
    std::function<void()> m_onQuit;

    BOOST_DESCRIBE_CLASS(LevelStartPopup, (Kesmar::UI::Popup), (PlayButtonPressed, Quit), (), (m_difficultyContent))
};

} // namespace Dunmere
