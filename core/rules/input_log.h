#pragma once

#include "base/describe.h"
#include "base/function_ref.h"
#include "core/board/config/session_configuration.h"
#include "core/board/runtime/generic_list.h"
#include "core/rules/command_input.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace Base {
class Record;
}

namespace Core::GameShared {

struct LevelConfiguration;
struct MasterConfiguration;

// What one play of a level was made of. The engine is deterministic, so this is enough to play it again exactly.
struct InputLog {
    struct Input {
        std::shared_ptr<const CommandInput> command;
        int32_t step = 0; // steps since the engine last rested, 0 for a command given at rest
    };

    std::string levelName;
    SessionConfiguration sessionConfig;
    // Short logs lack these two and are played on the level and with the rules at hand.
    std::shared_ptr<const LevelConfiguration> levelConfig;
    std::shared_ptr<const MasterConfiguration> masterConfig;
    GenericList<Input> inputs;
    // The state after every phase of the engine, if someone wrote it down. It shows whether a replay is the same play.
    GenericList<int32_t> hashes;

    // Logs come from outside: throws when the text is no log or its level cannot be loaded.
    static InputLog FromJson(std::string_view text);
    std::string ToJson() const;

    // Gives a new engine the commands, each at its step, and steps it to its last rest. `step` steps the engine and
    // answers whether it rests.
    void Replay(Gamelogic& gamelogic, Base::FunctionRef<bool()> step) const;

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(InputLog::Input, (), (command, step))
BOOST_DESCRIBE_STRUCT(InputLog, (), (levelName, sessionConfig, levelConfig, masterConfig, inputs, hashes))

} // namespace Core::GameShared

extern template const Base::Record& Base::recordOf<Core::GameShared::InputLog>();
