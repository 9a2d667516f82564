/*
 * Plays one level without a player, driven by a bot, by single commands or by a recorded log. All
 * three advance the game through Step until it rests, and Step adds a state hash for each phase on
 * the way. Inputs are logged with the step count at which they came, so a replay can repeat the
 * play and compare its hashes with the recorded ones.
 */
#include "core/rules/bot/level_play.h"

#include "core/board/config/level_configuration.h"
#include "core/meta/config/master_configuration.h"
#include "core/rules/gamelogic.h"

#include <algorithm>
#include <utility>

namespace Core::GameShared {

namespace {

// Ends a bot's play that would otherwise go on; a purchase of moves uses up a turn as well.
constexpr int32_t MaxTurns = 200;

const LuckConfiguration& LuckOf(const MasterConfiguration& rules) {
    const auto* luck = rules.GetLuckConfiguration(MasterConfiguration::LevelType::Tournament, "tournamentDefault");
    if (!luck) throw Exception("The rules have no luck configuration");
    return *luck;
}

} // namespace

// The log has to be the first of these members to be initialised, because the inventory and the
// game logic are built from its contents and keep using its configuration.
LevelPlay::LevelPlay(InputLog log, IGridActionHandler* gridActionHandler,
                     IConsumableActionHandler* consumableActionHandler)
    : m_log(std::move(log)), m_inventory(m_log.masterConfig->economyConfig),
      m_gamelogic(Gamelogic::Create(m_log.masterConfig->staticConfig, m_log.masterConfig->economyConfig,
                                    LuckOf(*m_log.masterConfig), &m_log.masterConfig->clientConfig.core,
                                    m_log.sessionConfig, *m_log.levelConfig, gridActionHandler, consumableActionHandler,
                                    &m_inventory)) {}

LevelPlay::~LevelPlay() = default;

void LevelPlay::RunBot(const Tessik::BehaviourConfig& behaviour) {
    Tessik bot(behaviour.configuration, behaviour, m_log.sessionConfig.randomSeed);
    bot.Init(m_gamelogic.get());
    bot.SetFollowForcedMoves(true);
    bot.eventHandler = this;
    // The board must come to rest before the bot chooses its first move.
    while (!Step()) {
    }
    for (int32_t turn = 0; turn < MaxTurns; ++turn) {
        if (!bot.IsDone())
            bot.Step();
        else if (!m_gamelogic->IsLevelCompleted() && bot.CanMakeMove())
            bot.RunCommand(std::make_shared<const MovesPurchasedCommand>());
        else
            return;
        while (!Step()) {
        }
    }
}

// The input is logged before it runs, so that its step count is the one at which the command was
// given.
void LevelPlay::RunCommand(const std::shared_ptr<const CommandInput>& command) {
    OnBeforeTessikCommandRun(command);
    m_gamelogic->RunCommand(command);
    while (!Step()) {
    }
}

void LevelPlay::Replay() {
    // Takes the recorded hashes out and leaves the list empty, so that Step fills it with those of
    // this run alone.
    const GenericList<int32_t> expected = std::exchange(m_log.hashes, {});
    m_log.Replay(*m_gamelogic, [&] { return Step(); });
    if (expected.IsEmpty() || expected == m_log.hashes) return;
    // Both ends are given because the runs may differ in length. If five hashes were recorded and
    // the replay stops after three equal ones, the difference is reported in phase 4.
    const auto difference = std::mismatch(expected.begin(), expected.end(), m_log.hashes.begin(), m_log.hashes.end());
    throw Exception("The replay differs from the recorded play in phase " +
                    std::to_string(difference.first - expected.begin() + 1));
}

// True means that the board is at rest; that last step adds no hash, so the number of hashes is
// the number of unfinished steps.
bool LevelPlay::Step() {
    if (m_gamelogic->Step()) {
        if (onRest) onRest();
        return true;
    }
    m_log.hashes.Add(m_gamelogic->GetCurrentStateHash());
    return false;
}

void LevelPlay::OnBeforeTessikCommandRun(const std::shared_ptr<const CommandInput>& input) {
    m_log.inputs.Add({input, m_gamelogic->StepCount()});
}

} // namespace Core::GameShared
