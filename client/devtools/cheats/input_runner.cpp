/*
 * Turns pasted text into an input log and hands it to the state manager of the level on the
 * screen, or has that manager print the inputs made so far.
 */
#include "client/devtools/cheats/input_runner.h"

#include "base/pack/crypto.h"
#include "client/framework/platform/build_info.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "engine/log/log.h"

namespace Dunmere {

InputRunner::InputLog InputRunner::Read(const std::string& text) {
    constexpr std::string_view Blanks = " \t\r\n";
    const size_t first = text.find_first_not_of(Blanks);
    if (first != std::string::npos && text[first] == '{') return InputLog::FromJson(text);

    // Base64 has no brace, so a text that begins with one was taken as JSON above. Blanks go
    // first, as a pasted code may be broken over several lines.
    std::string code = text;
    std::erase_if(code, [&](char c) { return Blanks.find(c) != std::string_view::npos; });
    const std::string json = Base::Pack::fromBase64(code);
    Engine::Log::info(json);
    return InputLog::FromJson(json);
}

void InputRunner::Run() {
    if (BuildInfo::HasCheats("InputRunner")) GameScene::Instance()->GameStateManager()->Run(Read(inputJson));
}

void InputRunner::Print() { GameScene::Instance()->GameStateManager()->PrintInputs(false); }

} // namespace Dunmere
