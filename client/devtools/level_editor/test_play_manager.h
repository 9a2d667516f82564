#pragma once

#include "client/level/level_state_manager.h"

#include <string>

namespace Dunmere::LevelEditor {

// Plays the level of the editor. The meta game hears nothing of it, and every end leads to another try or back to the
// editor.
class TestPlayManager : public LevelStateManager {
public:
    bool IsLevelEditor() const override { return true; }

    void Init() override;
    void LogLevelSummary() override {}
    void OutOfMoves() override;
    void ExitLevel() override;
    void ReturnToMap(std::shared_ptr<WorldSceneData>) override; // to the editor

protected:
    void LevelCompleted() override;

private:
    void OfferRetry(const std::string& title);
    void KeepPlayedBoard() const;

    bool m_isOver = false;

    BOOST_DESCRIBE_CLASS(TestPlayManager, (LevelStateManager), (), (), ())
};

} // namespace Dunmere::LevelEditor
