#include "client/data/shipping/shipment.h"
#include "client/type_table.h"
#include "engine/app/app.h"

#include <cstdio>
#include <exception>
#include <string>

constexpr const char* Help = R"(Completes the build's copy of the content, and writes what the server delivers.

    pack_content CONTENT DELIVERED [--cheats]

CONTENT gets the build settings, the hashes of configuration and level packs, and a bundle for each folder in its
bundles/. The folder DELIVERED gets every file that the game may ask the server for.
)";

int main(int count, char** arguments) {
    const bool cheats = count == 4 && std::string(arguments[3]) == "--cheats";
    if (count != 3 && !cheats) {
        std::puts(Help);
        return 1;
    }
    try {
        // The configuration is put together by the game's own code, so its signature is the one that the game finds.
        const std::string content = arguments[1];
        const Engine::App app({.types = clientTypes, .content = content, .data = content + "/../pack_content_data"});
        const Dunmere::Shipment shipment;
        shipment.Ship({.cheats = cheats});
        shipment.Deliver(arguments[2]);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
