#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "core/rules/input_log.h"

#include <string>

namespace Dunmere {

// Has the level on the screen play an input log that is given as text.
class InputRunner : public Kesmar::Behaviour {
public:
    using InputLog = Core::GameShared::InputLog;

    std::string inputJson; // JSON, or that in Base64

    static InputLog Read(const std::string& text); // throws when it is no log
    void Run();
    void Print(); // the log of the level so far

private:
    BOOST_DESCRIBE_CLASS(InputRunner, (Kesmar::Behaviour), (inputJson, Run, Print), (), ())
};

} // namespace Dunmere
