/*
 * Plays levels with a bot, replays input logs, and prints the difficulty curve for an order of
 * levels. ReadOptions gathers the files, and one Player handles them in turn, with shared rules
 * and running totals of time and moves. Play sends an order file to PrintCurve, and logs and
 * levels through Run, which times and reports each play. A failure while playing concerns that
 * file alone, whereas one in the options or the rules read at the start ends the program.
 */
#include "base/fields.h"
#include "base/function_ref.h"
#include "base/text.h"
#include "core/board/config/level_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/board/runtime/debug_util.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/meta_game_logger.h"
#include "core/rules/bot/level_play.h"
#include "core/rules/bot/tessik_session.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/score_control.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <stdexcept>

using namespace Core::GameShared;
namespace fs = std::filesystem;

namespace {

constexpr const char* Help = R"(Plays levels without a screen.

    simulate [options] PATH...

A path is a level, an input log or a folder of them. For each play it prints the level, the seed, the result, the moves
made, the score and the hash of the last state.

For content/levels/order.json it prints the curve instead: a line for each level, with how often the bot wins it.

    --bot NAME       who plays: greedy (default) or random
    --seed N         seed of the first play of a level (default 1); each further play takes the next number
    --plays N        plays of each level (default 1, for the curve 200)
    --failures N     play as someone who has lost the level N times, and whom the dynamic tuner helps
    --board          print the board before every move and at the end
    --hashes         print the hash of the state after every phase of the engine
    --log FOLDER     write an input log of every play
    --rules FOLDER   the rules for levels, and for logs without rules (default content/configuration)
    --version

A log that was written here knows the state after every phase. Its replay fails when it comes to another one.
A file that fails is named; the others are played all the same, and the program ends with 1.
)";

struct Options {
    std::string bot = "greedy";
    std::string log;
    std::string rules = "content/configuration";
    int32_t seed = 1;
    // Zero lets the kind of file decide: one play for a level and 200 for each level of the curve.
    int32_t plays = 0; // the default
    int32_t failures = 0;
    bool board = false;
    bool hashes = false;
    std::vector<fs::path> files;
};

// Goes by the name alone; what the file holds is not looked at.
bool IsOrder(const fs::path& file) { return file.filename() == "order.json"; }

// Searches folders with all that lies below them, but leaves out order.json, so the curve is
// printed just when that file is named itself. A path that does not exist is added like a file,
// and fails by name when its turn comes.
void AddFiles(const fs::path& path, std::vector<fs::path>& files) {
    if (!fs::is_directory(path)) return files.push_back(path);
    for (const fs::path& file : fs::recursive_directory_iterator(path))
        if (file.extension() == ".json" && !IsOrder(file)) files.push_back(file);
}

Options ReadOptions(int count, char** arguments) {
    Options options;
    // The tables point into options, so a new option needs a field and an entry here, and the loop
    // stays as it is.
    const std::map<std::string, bool*> flags = {{"--board", &options.board}, {"--hashes", &options.hashes}};
    const std::map<std::string, int32_t*> numbers = {
        {"--seed", &options.seed}, {"--plays", &options.plays}, {"--failures", &options.failures}};
    const std::map<std::string, std::string*> texts = {
        {"--bot", &options.bot}, {"--log", &options.log}, {"--rules", &options.rules}};
    for (int i = 1; i < count; ++i) {
        const std::string option = arguments[i];
        // Only looked at here; the branches that use the value step over it with ++i. After the
        // last argument it is empty.
        const std::string value = i + 1 < count ? arguments[i + 1] : "";
        if (flags.contains(option)) {
            *flags.at(option) = true;
        } else if (numbers.contains(option)) {
            const auto number = Base::toNumber<int32_t>(value);
            if (!number) throw std::runtime_error(option + " needs a number");
            // A seed may be below zero, but a number of plays or failures may not.
            if (*number < 0 && option != "--seed") throw std::runtime_error(option + " cannot be negative");
            *numbers.at(option) = *number;
            ++i;
        } else if (texts.contains(option)) {
            if (value.empty()) throw std::runtime_error(option + " needs a value");
            *texts.at(option) = value;
            ++i;
        } else if (option.starts_with("-")) {
            throw std::runtime_error("There is no option " + option);
        } else {
            AddFiles(option, options.files);
        }
    }
    // Also the result of folders that hold no .json file.
    if (options.files.empty()) throw std::runtime_error("There is nothing to play");
    std::sort(options.files.begin(), options.files.end());
    return options;
}

std::string ReadFile(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    // On Linux a folder can be opened like a file and fails only when it is read, so it is asked
    // for separately.
    if (!file || fs::is_directory(path)) throw std::runtime_error("cannot be read");
    return {std::istreambuf_iterator<char>(file), {}};
}

// Adds the path to the message, because main names just the file being played, and not the rules
// or the level of a curve that failed.
template<class T> T ReadRules(const fs::path& path) {
    try {
        return Base::fromJson<T>(ReadFile(path));
    } catch (const std::exception& error) {
        throw std::runtime_error(path.string() + ": " + error.what());
    }
}

class Player {
public:
    explicit Player(const Options& options) : m_options(options) {
        auto rules = std::make_shared<MasterConfiguration>();
        rules->staticConfig = ReadRules<StaticConfiguration>(m_options.rules / fs::path("static.json"));
        rules->economyConfig = ReadRules<EconomyConfiguration>(m_options.rules / fs::path("economy.json"));
        // client.json is read just for --failures, so a rules folder without it still serves for
        // plain plays.
        if (m_options.failures > 0)
            rules->clientConfig = ReadRules<ClientConfiguration>(m_options.rules / fs::path("client.json"));
        m_rules = rules;
    }

    void Play(const fs::path& file) {
        // Comes first, because an order is a list of names and neither a log nor a level.
        if (IsOrder(file)) return PrintCurve(file);
        const std::string name = file.stem().string();
        const std::string text = ReadFile(file);
        if (Base::JsonDocument(text).root()["inputs"]) {
            InputLog log = InputLog::FromJson(text);
            if (!log.levelConfig) throw std::runtime_error("the log has no level");
            // The rules inside a log win over those of --rules. Logs written by Write have none
            // and get the ones from here.
            if (!log.masterConfig) log.masterConfig = m_rules;
            // A replay passes through Run like a bot's play, so it is timed and reported the same
            // way. It takes the seed from the log and needs no bots.json.
            Run(name, std::move(log), [](LevelPlay& play) { play.Replay(); });
            return;
        }

        const auto level = std::make_shared<const LevelConfiguration>(Base::fromJson<LevelConfiguration>(text));
        const Tessik::BehaviourConfig bot = FindBot();
        const int32_t plays = std::max(m_options.plays, 1);
        int32_t won = 0;
        // Starts the seconds anew for each level, so that the average below covers its plays
        // alone. m_time and m_moves run on over all files.
        m_timing = {};
        for (int32_t i = 0; i < plays; ++i)
            won += Run(name, Begin(level, i), [&](LevelPlay& play) { play.RunBot(bot); });
        if (plays > 1)
            std::printf("%s: %d of %d won, %d s a play on a screen\n", name.c_str(), won, plays,
                        m_timing.SecondsElapsed() / plays);
    }

    void PrintCost() const {
        if (m_moves > 0) std::printf("%.0f us a move\n", m_time.count() / m_moves);
    }

private:
    // Makes the log with which a play begins: level, rules and seed, and no inputs yet. The seed
    // counts up with the play, so --seed 5 gives 5, 6 and 7 for plays 0, 1 and 2.
    InputLog Begin(const std::shared_ptr<const LevelConfiguration>& level, int32_t play) const {
        InputLog log{.levelName = level->name, .levelConfig = level, .masterConfig = m_rules};
        log.sessionConfig.randomSeed = m_options.seed + play;
        // Without failures the tuner's state stays unset.
        if (m_options.failures > 0)
            log.sessionConfig.dynamicTunerState = DynamicTunerState{.failures = m_options.failures};
        return log;
    }

    // Plays by itself and not through Run, so single plays are neither printed nor logged, and
    // their time and moves do not enter PrintCost.
    void PrintCurve(const fs::path& order) {
        const Tessik::BehaviourConfig bot = FindBot();
        const int32_t plays = m_options.plays > 0 ? m_options.plays : 200;
        // The widths are those of the rows below and have to change with them; "won" spans the
        // number, the space and the percent sign.
        std::printf("%3s  %-34s %-7s %5s %5s %7s %5s\n", "", "level", "label", "moves", "spare", "seconds", "won");
        int32_t number = 0;
        for (const std::string& name : Base::fromJson<std::vector<std::string>>(ReadFile(order))) {
            // Names in the order are paths from the folder above the one that holds order.json.
            const auto level = std::make_shared<const LevelConfiguration>(
                ReadRules<LevelConfiguration>(order.parent_path() / ".." / name));
            int32_t won = 0, spareMoves = 0;
            m_timing = {};
            for (int32_t i = 0; i < plays; ++i) {
                LevelPlay play(Begin(level, i), &m_timing);
                play.RunBot(bot);
                // A lost play counts in the percentage, but adds nothing to the spare moves.
                if (!play.Engine().IsLevelCompleted()) continue;
                ++won;
                spareMoves += level->turns - play.Engine().MovesMade();
            }
            const auto label = LevelDifficultyLabel(level->difficultyLabel);
            const std::string labelName(label == LevelDifficultyLabel::None ? "" : Base::enumName(label));
            // The bar has 25 marks for a level that is won every time. With 50 of 200 plays won,
            // the row shows 25 % and 25 * 50 / 200 = 6 marks. Spare moves are averaged over the
            // won plays: 120 in those 50 give 2.4. The max keeps a level without a win from
            // dividing by zero.
            std::printf("%3d  %-34s %-7s %5d %5.1f %7d %3d %% %s\n", ++number, name.c_str(), labelName.c_str(),
                        level->turns, double(spareMoves) / std::max(won, 1), m_timing.SecondsElapsed() / plays,
                        100 * won / plays, std::string(std::size_t(25 * won / plays), '#').c_str());
        }
    }

    // Looked up when a level or a curve is played, and not in the constructor, so that replays do
    // without bots.json.
    Tessik::BehaviourConfig FindBot() const {
        const auto bots = ReadRules<GenericList<Tessik::BehaviourConfig>>(m_options.rules / fs::path("bots.json"));
        const int32_t index = bots.FindIndex([&](const auto& bot) { return bot.name == m_options.bot; });
        if (index < 0) throw std::runtime_error("there is no bot " + m_options.bot);
        return bots[index];
    }

    // Plays one log in the way that run decides, prints its line and returns whether it was won.
    // run is called before this returns, so a reference to the caller's lambda is enough.
    bool Run(const std::string& name, InputLog log, Base::FunctionRef<void(LevelPlay&)> run) {
        LevelPlay play(std::move(log), &m_timing);
        Gamelogic& engine = play.Engine();
        // Has to be set before run is called. Printing the board falls into the measured time.
        if (m_options.board) play.onRest = [&] { std::puts(engine.GridControl().Grid().ToString().c_str()); };
        const auto start = std::chrono::steady_clock::now();
        run(play);
        m_time += std::chrono::steady_clock::now() - start;
        m_moves += engine.MovesMade();

        // Taken from the play, since the log was moved into it.
        const int32_t seed = play.Log().sessionConfig.randomSeed;
        std::printf("%s seed %d: %s, %d moves, score %lld, hash %08x\n", name.c_str(), seed,
                    engine.IsLevelCompleted() ? "won" : "lost", engine.MovesMade(),
                    static_cast<long long>(engine.ScoreControl().TotalScore()), Unsigned(engine.GetCurrentStateHash()));
        if (m_options.hashes)
            for (const int32_t hash : play.Log().hashes) std::printf("    %08x\n", Unsigned(hash));
        // The seed keeps plays of one level apart: level7 with seed 3 goes to level7-3.json.
        if (!m_options.log.empty()) Write(play.Log(), name + "-" + std::to_string(seed) + ".json");
        return engine.IsLevelCompleted();
    }

    // Without the rules, which would be the larger part of every log.
    void Write(InputLog log, const std::string& name) const {
        // The parameter is a copy, so the play's own log keeps its rules.
        log.masterConfig = nullptr;
        fs::create_directories(m_options.log);
        std::ofstream file(m_options.log / fs::path(name), std::ios::binary);
        if (!(file << log.ToJson() << "\n")) throw std::runtime_error("the log cannot be written");
    }

    // For %08x, which takes unsigned numbers: -1 becomes ffffffff.
    static unsigned Unsigned(int32_t hash) { return static_cast<unsigned>(hash); }

    // A reference, so the options must outlive the player.
    const Options& m_options;
    std::shared_ptr<const MasterConfiguration> m_rules;
    // Each LevelPlay gets its address. Play and PrintCurve clear it before a new level, as it
    // would otherwise add up the seconds of all of them.
    TessikSessionGridActionHandler m_timing;
    std::chrono::duration<double, std::micro> m_time{};
    int64_t m_moves = 0;
};

// What the rules report as an error, such as boosters without room, should not pass unseen.
class ErrorLogger final : public MetaGameLogger {
    // Goes to stderr, apart from the results on stdout, and does not change the exit code.
    void LogError(const std::string& text) override { std::fprintf(stderr, "%s\n", text.c_str()); }
};

} // namespace

int main(int count, char** arguments) {
    const std::string first = count > 1 ? arguments[1] : "--help";
    if (first == "--help" || first == "--version") {
        std::puts(first == "--help" ? Help : "Headless player " PROGRAM_VERSION);
        return 0;
    }
    try {
        // Declared before the player, so it is still there for everything that the plays report.
        ErrorLogger logger;
        DebugUtil::SetLogger(&logger);
        const Options options = ReadOptions(count, arguments);
        Player player(options);
        int result = 0;
        for (const fs::path& path : options.files) {
            // The inner try keeps a bad file from stopping the rest: it is named, the result
            // becomes 1, and the next file follows.
            try {
                player.Play(path);
            } catch (const std::exception& error) {
                std::fprintf(stderr, "%s: %s\n", path.c_str(), error.what());
                result = 1;
            }
        }
        // Reached after failed files too, with the moves of the plays that were completed.
        player.PrintCost();
        return result;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
