/*
 * Reads a recorded play from JSON, writes it back and feeds its commands to an engine again.
 * FromJson rejects logs that Replay could not use, and Replay relies on those checks. The last
 * function tells the JSON reader which kind of command an input holds.
 */
#include "core/rules/input_log.h"

#include "base/fields.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/power_up_config.h"
#include "core/meta/config/master_configuration.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

namespace {

constexpr size_t MaxLogBytes = 16u << 20;

} // namespace

InputLog InputLog::FromJson(std::string_view text) {
    // Checked before parsing, so an oversized text costs no parsing work.
    if (text.size() > MaxLogBytes) throw Exception("The input log is larger than 16 MB");
    const Base::JsonDocument document(text);
    for (const char* name : {"sessionConfig", "inputs"})
        if (!document.root()[name]) throw Exception("The input log has no " + std::string(name));

    InputLog log;
    const auto take = [&](const char* name, auto& member) {
        // A missing entry leaves the member at its default.
        if (const Base::JsonView value = document.root()[name]) Base::read(member, value);
    };
    take("levelName", log.levelName);
    take("sessionConfig", log.sessionConfig);
    take("levelConfig", log.levelConfig);
    take("masterConfig", log.masterConfig);
    if (document.root()["inputs"].isList()) take("inputs", log.inputs);
    take("hashes", log.hashes);
    // Replay dereferences every command without a check of its own.
    for (const Input& input : log.inputs)
        if (!input.command) throw Exception("The input log has an input without a command");
    if (log.levelConfig)
        if (const auto fault = log.levelConfig->CheckStructure()) throw Exception(*fault);
    return log;
}

std::string InputLog::ToJson() const { return Base::toJson(*this); }

void InputLog::Replay(Gamelogic& gamelogic, Base::FunctionRef<bool()> step) const {
    // Steps at least once, even if the engine already rests.
    const auto stepToRest = [&] {
        while (!step()) {
        }
    };
    for (const Input& input : inputs) {
        // Moves are bought between turns, whatever the log says.
        if (input.step <= 0 || input.command->command == GameCommand::MovesPurchased)
            stepToRest();
        else
            while (gamelogic.StepCount() != input.step)
                if (step())
                    throw Exception("The engine rests before step " + std::to_string(input.step) + " of the input log");
        gamelogic.RunCommand(input.command);
    }
    // Plays out what the last command set off.
    stepToRest();
}

// These three may be absent from the text, which FromJson accepts.
void InputLog::describe(Base::Record& record) { record.leftOutAtDefault({"levelConfig", "masterConfig", "hashes"}); }

} // namespace Core::GameShared

int Base::Choice<Core::GameShared::CommandInput>::index(JsonView content) {
    using Core::GameShared::GameCommand;
    GameCommand kind = GameCommand::Spin;
    if (const JsonView name = content["command"]) read(kind, name);
    // Checked before the subtraction below, so that only input commands yield an index.
    if (kind < GameCommand::Move || kind > GameCommand::MovesAcquiredFromAd) {
        const std::string_view name = enumName(kind);
        throw Core::GameShared::Exception("Invalid input command: " +
                                          (name.empty() ? std::to_string(int(kind)) : std::string(name)));
    }
    // The index is the enum value less one, so value 3 gives 2. The order of the alternatives must
    // follow the enum.
    return int(kind) - 1;
}

template const Base::Record& Base::recordOf<Core::GameShared::InputLog>();
