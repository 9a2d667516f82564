/*
 * Plays levels with a bot, or replays input logs, and prints a line for each play. ReadOptions
 * collects the files, and a single Player takes them one after another, holding the rules, the bot
 * and the totals of time and moves that they share. Play tells logs from levels, and Run carries
 * out each play, whichever it came from. The first error ends the whole program, so files after it
 * are not played.
 */
#include "base/fields.h"
#include "base/text.h"
#include "core/board/grid.h"
#include "core/board/grid_control.h"
#include "core/board/level_configuration.h"
#include "core/meta/master_configuration.h"
#include "core/rules/gamelogic.h"
#include "core/rules/level_play.h"
#include "core/rules/score_control.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

using namespace Core::GameShared;
namespace fs = std::filesystem;

namespace {

constexpr const char* Help = R"(Plays levels without a screen.

    play [options] PATH...

A path is a level, an input log or a folder of them. For each play it prints the level, the seed, the result, the moves
made, the score and the hash of the last state.

    --bot NAME       who plays: greedy (default) or random
    --seed N         seed of the first play (default 1); each further play takes the next number
    --plays N        plays of each level (default 1)
    --board          print the board before every move and at the end
    --hashes         print the hash of the state after every phase of the engine
    --log FOLDER     write an input log of every play
    --rules FOLDER   the rules of levels, and of logs that have none (default content/configuration)
    --version

A log that was written here knows the state after every phase. Its replay fails when a state is another one.
)";

// The defaults are also stated in the help text, so the two have to change together.
struct Options {
    std::string bot = "greedy";
    int32_t seed = 1;
    int32_t plays = 1;
    bool board = false;
    bool hashes = false;
    fs::path logs;
    fs::path rules = "content/configuration";
    std::vector<fs::path> files;
};

std::string ReadFile(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("cannot be read");
    return {std::istreambuf_iterator<char>(file), {}};
}

// Puts the path before the message, because main knows no file name yet while the rules are read.
template<class T> T ReadRules(const fs::path& folder, const char* name) {
    try {
        return Base::fromJson<T>(ReadFile(folder / name));
    } catch (const std::exception& error) {
        throw std::runtime_error((folder / name).string() + ": " + error.what());
    }
}

Options ReadOptions(int count, char** arguments) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string option = arguments[i];
        // Moves i on to the value, so that the loop does not read it as an option of its own. It
        // may therefore be called just once for an option.
        const auto value = [&]() -> std::string {
            if (i + 1 == count) throw std::runtime_error(option + " needs a value");
            return arguments[++i];
        };
        const auto number = [&] {
            const auto read = Base::toNumber<int32_t>(value());
            if (!read) throw std::runtime_error(option + " needs a number");
            return *read;
        };
        // Known options are compared first, so that a dash at the start of anything else means an
        // unknown one. A folder gives its own .json files, without those in folders below; a file
        // named by itself is taken whatever its extension.
        if (option == "--bot")
            options.bot = value();
        else if (option == "--seed")
            options.seed = number();
        else if (option == "--plays")
            options.plays = number();
        else if (option == "--board")
            options.board = true;
        else if (option == "--hashes")
            options.hashes = true;
        else if (option == "--log")
            options.logs = value();
        else if (option == "--rules")
            options.rules = value();
        else if (option.starts_with("-"))
            throw std::runtime_error("unknown option " + option);
        else if (!fs::is_directory(option))
            options.files.push_back(option);
        else
            for (const fs::path& file : fs::directory_iterator(option))
                if (file.extension() == ".json") options.files.push_back(file);
    }
    // Sorts files named on the command line along with those from folders, so the order of the
    // arguments does not matter.
    std::sort(options.files.begin(), options.files.end());
    return options;
}

class Player {
public:
    // Reads the rules and the bot once for all files. Both are needed even when there are only
    // logs to replay, and a missing one throws before the first play.
    explicit Player(const Options& options) : m_options(options) {
        auto rules = std::make_shared<MasterConfiguration>();
        rules->staticConfig = ReadRules<StaticConfiguration>(options.rules, "static.json");
        rules->economyConfig = ReadRules<EconomyConfiguration>(options.rules, "economy.json");
        m_rules = rules;
        const auto bots = ReadRules<GenericList<Tessik::BehaviourConfig>>(options.rules, "bots.json");
        // The index is negative when no bot has the name.
        const int32_t index = bots.FindIndex([&](const auto& bot) { return bot.name == options.bot; });
        if (index < 0) throw std::runtime_error("there is no bot " + options.bot);
        m_bot = bots[index];
    }

    void Play(const fs::path& file) {
        const std::string text = ReadFile(file);
        // An entry "inputs" makes the file a log; without one it is read as a level.
        if (Base::JsonDocument(text).root()["inputs"]) {
            InputLog log = InputLog::FromJson(text);
            // Rules in the log win over those of --rules, which fill in when the log has none, as
            // with logs written by Write.
            if (!log.masterConfig) log.masterConfig = m_rules;
            if (!log.levelConfig) throw std::runtime_error("the log has no level");
            // A log is played once, with its own seed; --seed, --plays and --bot have no effect on
            // it.
            Run(file, std::move(log), true);
            return;
        }
        const auto level = std::make_shared<const LevelConfiguration>(Base::fromJson<LevelConfiguration>(text));
        int32_t won = 0;
        // Each play has its own seed: --seed 5 with --plays 3 gives 5, 6 and 7. The level and the
        // rules are shared by pointer and not read again. Run returns whether the play was won,
        // which counts as 0 or 1.
        for (int32_t i = 0; i < m_options.plays; ++i)
            won += Run(file,
                       {.levelName = level->name,
                        .sessionConfig = {.randomSeed = m_options.seed + i},
                        .levelConfig = level,
                        .masterConfig = m_rules},
                       false);
        if (m_options.plays > 1) std::printf("%s: %d of %d won\n", file.stem().c_str(), won, m_options.plays);
    }

    void PrintCost() const {
        // Without any moves there is nothing to divide by, so nothing is printed.
        if (m_moves > 0) std::printf("%.1f us a move\n", m_time.count() / m_moves);
    }

private:
    bool Run(const fs::path& file, InputLog log, bool isReplay) {
        // Has to be read before the log is moved into the play.
        const int32_t seed = log.sessionConfig.randomSeed;
        LevelPlay play(std::move(log));
        Gamelogic& engine = play.Engine();
        // The callback has to be set before the play begins. It runs inside the timed part, so
        // --board makes the moves look slower.
        if (m_options.board) play.onRest = [&] { std::printf("%s\n", engine.GridControl().Grid().ToString().c_str()); };

        const auto start = std::chrono::steady_clock::now();
        if (isReplay)
            play.Replay();
        else
            play.RunBot(m_bot);
        m_time += std::chrono::steady_clock::now() - start;
        m_moves += engine.MovesMade();

        const bool won = engine.IsLevelCompleted();
        // Hashes are signed numbers, but %x wants unsigned ones: -1 is printed as ffffffff.
        std::printf("%s seed %d: %s, %d moves, score %lld, hash %08x\n", file.stem().c_str(), seed,
                    won ? "won" : "lost", engine.MovesMade(),
                    static_cast<long long>(engine.ScoreControl().TotalScore()),
                    static_cast<unsigned>(engine.GetCurrentStateHash()));
        if (m_options.hashes)
            for (const int32_t hash : play.Log().hashes) std::printf("    %08x\n", static_cast<unsigned>(hash));
        // The seed in the name keeps the plays of one level apart: level7 with seed 3 is written
        // to level7-3.json.
        if (!m_options.logs.empty()) Write(play.Log(), file.stem().string() + "-" + std::to_string(seed) + ".json");
        return won;
    }

    // Without the rules, which would be the larger part of every log.
    void Write(InputLog log, const std::string& name) const {
        // The log is a copy, so the play keeps its rules.
        log.masterConfig = nullptr;
        fs::create_directories(m_options.logs);
        std::ofstream file(m_options.logs / name, std::ios::binary);
        if (!(file << log.ToJson())) throw std::runtime_error("its log cannot be written");
    }

    // Held by reference, so the options have to outlive the player, as they do in main.
    const Options& m_options;
    std::shared_ptr<const MasterConfiguration> m_rules;
    Tessik::BehaviourConfig m_bot;
    // Time and moves add up over all files, for the average in PrintCost.
    std::chrono::duration<double, std::micro> m_time{};
    int64_t m_moves = 0;
};

} // namespace

int main(int count, char** arguments) {
    // A start without arguments shows the help and counts as a success. Both words are recognised
    // in first place alone; further back they are unknown options.
    const std::string first = count > 1 ? arguments[1] : "--help";
    if (first == "--help" || first == "--version") {
        std::puts(first == "--help" ? Help : "Headless player " PROGRAM_VERSION);
        return 0;
    }
    // Stands outside the try block so that the handler can name the file that failed. It stays
    // empty while options and rules are read.
    std::string file;
    try {
        const Options options = ReadOptions(count, arguments);
        Player player(options);
        for (const fs::path& path : options.files) {
            file = path.string() + ": ";
            player.Play(path);
        }
        player.PrintCost();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s%s\n", file.c_str(), error.what());
        return 1;
    }
}
