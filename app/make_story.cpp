/*
 * Makes the files of the story from all its screenplays, or brings the translation of a single one
 * up to date. In the full run the screenplays are parsed and joined with their translations,
 * turned into a map from file name to text, and written by Replace. The whole map is made before
 * Replace touches the disk, so a screenplay with an error leaves the earlier files in place.
 */
#include "app/story_maker/story_files.h"
#include "app/story_maker/translation.h"
#include "base/disk.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <set>

namespace fs = std::filesystem;
using namespace StoryMaker;

constexpr const char* Help = R"(Makes the assets, scenes, timelines and texts of the story from its screenplays.

    make_story SOURCE BUILT
    make_story SCREENPLAY

SOURCE is the folder content/, BUILT the build's copy of it. With a SCREENPLAY alone, its German file is brought up to
date, or begun. docs/story.md says what the two may hold.
)";

static std::string Read(const fs::path& file) {
    const auto text = Base::Disk::read(file);
    if (!text) throw std::runtime_error("Cannot read " + file.string());
    return *text;
}

static void Write(const fs::path& file, const std::string& text) {
    fs::create_directories(file.parent_path());
    // The flush is part of the test: a short text would otherwise still sit in the buffer, and a
    // full disk would go unnoticed.
    if (!(std::ofstream(file) << text << std::flush)) throw std::runtime_error("Cannot write " + file.string());
}

static fs::path TranslationOf(const fs::path& screenplay) {
    // For example, story/intro.play has its translation in story/de/intro.txt.
    return screenplay.parent_path() / "de" / screenplay.filename().replace_extension(".txt");
}

static std::vector<Screenplay> ReadScreenplays(const fs::path& folder) {
    // A folder is listed in no certain order. The set sorts the paths, so the plays come in the
    // same order on each run.
    const std::set<fs::path> files(fs::directory_iterator(folder), {});
    std::vector<Screenplay> plays;
    for (const fs::path& file : files) {
        if (file.extension() != ".play") continue;
        plays.push_back(Screenplay::Parse(file, Read(file)));
        const fs::path translation = TranslationOf(file);
        // A screenplay without its translation file stops the whole run here, because Read throws.
        Translate(plays.back(), translation, Read(translation));
    }
    return plays;
}

static void UpdateTranslation(const fs::path& screenplay) {
    const fs::path file = TranslationOf(screenplay);
    const std::string before = fs::exists(file) ? Read(file) : "";
    // The old translation has been read above, since Write empties the file as it opens it.
    Write(file, UpdatedTranslation(Screenplay::Parse(screenplay, Read(screenplay)), file, before));
}

// The list of what was made lets the next run remove it.
static void Replace(const std::string& built, const std::map<std::string, std::string>& files) {
    // The list lies beside the folder and not in it. Names are appended to built without a
    // separator, so each has to bring its own leading slash.
    const std::string listFile = built + "/../story_files.txt";
    std::ifstream before(listFile);
    for (std::string file; std::getline(before, file);) fs::remove(built + file);

    std::ofstream list(listFile);
    for (const auto& [file, text] : files) {
        // A name is listed before its file is written, so that a file left incomplete by a failed
        // Write is still removed by the next run.
        list << file << '\n';
        Write(built + file, text);
    }
}

int main(int count, char** arguments) {
    if (count != 2 && count != 3) {
        std::puts(Help);
        return 1;
    }
    try {
        const fs::path source = arguments[1];
        if (count == 2) {
            UpdateTranslation(source);
            return 0;
        }
        Replace(arguments[2], MakeStoryFiles(ReadScreenplays(source / "story"), Stock(source)));
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
