#pragma once

#include "core/rules/bot/level_analyzer_inventory.h"
#include "core/rules/bot/tessik.h"
#include "core/rules/input_log.h"

#include <cstdint>
#include <functional>
#include <memory>

namespace Core::GameShared {

class Gamelogic;
class IConsumableActionHandler;
class IGridActionHandler;

// One play of a level without a screen, by the test bot or from a log.
//
//     LevelPlay play({.sessionConfig = {.randomSeed = 7}, .levelConfig = level, .masterConfig = rules});
//     play.RunBot(behaviour);
//     bool won = play.Engine().IsLevelCompleted();
//     std::string log = play.Log().ToJson();
class LevelPlay final : private Tessik::IEventHandler {
public:
    // The log gives the level, the rules and the session. The handlers must outlive the play.
    explicit LevelPlay(InputLog log, IGridActionHandler* gridActionHandler = nullptr,
                       IConsumableActionHandler* consumableActionHandler = nullptr);
    ~LevelPlay() override;

    // The bot plays until the level is over and it may buy no more moves.
    void RunBot(const Tessik::BehaviourConfig& behaviour);
    // Gives one command and lets the board settle.
    void RunCommand(const std::shared_ptr<const CommandInput>& command);
    // Runs the inputs of the log. Throws when the log has hashes and the states are others.
    void Replay();

    Gamelogic& Engine() { return *m_gamelogic; }
    // With every command that was given and the state after every phase.
    const InputLog& Log() const { return m_log; }

    std::function<void()> onRest; // before every move, and at the end

private:
    bool Step();
    void OnBeforeTessikCommandRun(const std::shared_ptr<const CommandInput>& input) override;
    void OnTessikCommandRun(const std::shared_ptr<const CommandInput>&, int32_t, int32_t) override {}

    InputLog m_log;
    LevelAnalyzerMetaGameInventory m_inventory;
    std::unique_ptr<Gamelogic> m_gamelogic;
};

} // namespace Core::GameShared
