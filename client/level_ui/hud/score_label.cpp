/*
 * Keeps the running score and its text in step: the start of a level sets both to zero, a positive
 * gain is added on top, and listeners are told the new total.
 */
#include "client/level_ui/hud/score_label.h"

#include "client/framework/localization/formatting.h"
#include "client/framework/signals/ingame_events.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"

namespace Dunmere {

void ScoreLabel::OnStart() {
    m_label = get<Engine::SdfText>();
    Signals::Register<GameEvents::Ingame::GamelogicInitialized, &ScoreLabel::GamelogicInitialized>(this);
    const auto scene = GameScene::Instance(); // whose root has started before, and built the engine
    // The signal may have fired before this label registered for it, so a level that is already
    // set up is handled here.
    if (scene && scene->GameStateManager()->Initialized()) GamelogicInitialized(scene->GameStateManager());
}

void ScoreLabel::GamelogicInitialized(Ref<GameStateManager>) {
    object()->setActive(m_levelType == LevelType::Normal);
    Show(0);
}

void ScoreLabel::AddScore(std::int64_t scoreAdded) {
    if (scoreAdded > 0) Show(m_score + scoreAdded);
}

void ScoreLabel::Show(std::int64_t total) {
    m_label->setText(Kesmar::Formatting::FormatScore(total));
    m_score = total;
    OnScoreUpdated.fire(total);
}

} // namespace Dunmere
