/*
 * Completes a content folder and fills the folder for the server, or prints the build settings for
 * one start of the game. main reads the words as options of a start before it knows which of the
 * two is wanted, and then chooses by the first word and their number. Packing runs inside an app
 * without a window, since it uses the game's own code.
 */
#include "base/text.h"
#include "client/data/shipping/shipment.h"
#include "client/type_table.h"
#include "engine/app/app.h"

#include <cstdio>
#include <exception>
#include <optional>
#include <string>
#include <vector>

using Dunmere::Shipment;

constexpr const char* Help = R"(Completes the build's copy of the content, and writes what the server delivers.

    pack_content CONTENT DELIVERED
    pack_content --settings CONTENT [--cheats] [--branch NAME] [--commit ID] [--automate RUN] [--speed INDEX]

CONTENT gets the build settings of a player's game, the hashes of configuration and level packs, and a bundle for each
folder in its bundles/. The folder DELIVERED gets every file that the game may ask the server for.

--settings prints the build settings of a complete CONTENT as one start of the game wants them, and changes nothing.
)";

// Begins at the third word, after --settings and CONTENT. With just two words the loop does not
// run and the defaults come back, which is why main may call this for packing too.
static std::optional<Shipment::Start> ReadStart(const std::vector<std::string>& words) {
    Shipment::Start start;
    for (size_t i = 2; i < words.size(); ++i) {
        const bool hasValue = i + 1 < words.size();
        if (words[i] == "--cheats") {
            start.cheats = true;
        } else if (words[i] == "--branch" && hasValue) {
            start.branch = words[++i];
        } else if (words[i] == "--commit" && hasValue) {
            start.commitShort = words[++i];
        } else if (words[i] == "--automate" && hasValue) {
            start.automation = words[++i];
        } else if (words[i] == "--speed" && hasValue && Base::toNumber<int>(words[i + 1])) {
            start.automationSpeedIndex = *Base::toNumber<int>(words[++i]);
        } else {
            // An option without its value ends here as well, and so does --speed with something
            // that is no number. main then prints the help.
            return std::nullopt;
        }
    }
    return start;
}

static void Pack(const std::string& content, const std::string& delivered) {
    // The configuration is put together by the game's own code, so its signature is the one that the game finds.
    const Engine::App app({.types = clientTypes, .content = content, .data = content + "/../pack_content_data"});
    // Declared after the app, so it is destroyed before it.
    const Shipment shipment;
    shipment.Ship();
    shipment.Deliver(delivered);
}

int main(int count, char** arguments) {
    const std::vector<std::string> words(arguments + 1, arguments + count);
    const auto start = ReadStart(words);
    try {
        // This has to be asked before the number of words: "--settings content" has two words too,
        // and would otherwise be packed as a folder named --settings. Wrong options need a third
        // word, so they cannot slip into packing either.
        if (words.size() >= 2 && words[0] == "--settings" && start) {
            std::puts(Shipment::SettingsOf(words[1], *start).c_str());
        } else if (words.size() == 2) {
            Pack(words[0], words[1]);
        } else {
            std::puts(Help);
            return 1;
        }
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
