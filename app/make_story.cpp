#include "app/story_maker/story_files.h"
#include "base/disk.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <set>

namespace fs = std::filesystem;
using namespace StoryMaker;

constexpr const char* Help = R"(Makes the assets, scenes, timelines and texts of the story from its screenplays.

    make_story SOURCE BUILT

SOURCE is the folder content/, BUILT the build's copy of it. docs/story.md says what a screenplay may hold.
)";

static std::vector<Screenplay> ReadScreenplays(const fs::path& folder) {
    const std::set<fs::path> files(fs::directory_iterator(folder), {});
    std::vector<Screenplay> plays;
    for (const fs::path& file : files) {
        if (file.extension() != ".play") continue;
        const auto text = Base::Disk::read(file);
        if (!text) throw std::runtime_error("Cannot read " + file.string());
        plays.push_back(Screenplay::Parse(file, *text));
    }
    return plays;
}

// The list of what was made lets the next run remove it.
static void Replace(const std::string& built, const std::map<std::string, std::string>& files) {
    const std::string listFile = built + "/../story_files.txt";
    std::ifstream before(listFile);
    for (std::string file; std::getline(before, file);) fs::remove(built + file);

    std::ofstream list(listFile);
    for (const auto& [file, text] : files) {
        list << file << '\n';
        fs::create_directories(fs::path(built + file).parent_path());
        if (!(std::ofstream(built + file) << text << std::flush))
            throw std::runtime_error("Cannot write " + built + file);
    }
}

int main(int count, char** arguments) {
    if (count != 3) {
        std::puts(Help);
        return 1;
    }
    try {
        const fs::path source = arguments[1];
        Replace(arguments[2], MakeStoryFiles(ReadScreenplays(source / "story"), Stock(source)));
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
