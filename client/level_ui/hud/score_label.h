#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/level/level_end_reason.h"
#include "engine/objects/event.h"
#include "engine/text/text.h"

namespace Dunmere {

class GameStateManager;

// The score, as far as the board has shown it: points count when they rise from their pieces.
class ScoreLabel : public Kesmar::Behaviour {
public:
    Engine::Event<std::int64_t> OnScoreUpdated; // with the total

    void OnStart() override;

    std::int64_t Score() const { return m_score; }
    void AddScore(std::int64_t scoreAdded);

private:
    void GamelogicInitialized(Ref<GameStateManager>);
    void Show(std::int64_t total);

    LevelType m_levelType = LevelType::None; // it shows only in normal levels
    Ref<Engine::SdfText> m_label;
    std::int64_t m_score = 0;

    BOOST_DESCRIBE_CLASS(ScoreLabel, (Kesmar::Behaviour), (), (), (m_levelType))
};

} // namespace Dunmere
