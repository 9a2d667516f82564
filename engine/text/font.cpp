/*
 * Finds font files by name and opens each one when it is first needed. A name is looked up in the
 * shipped folder, then among the fonts of the device. `face()` does this once for a font and
 * remembers a failure as well. `ofSystem()` picks a device font that exists and gives it
 * fallbacks, and without one it hands out the standard font.
 */
#include "engine/text/font.h"

#include "engine/content/assets.h"
#include "engine/content/files.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/text/glyphs.h"

#include <filesystem>
#include <stdexcept>

namespace Engine {

namespace fs = std::filesystem;

// Both are defined here because the header only declares FontFace, and the unique_ptr to it needs
// the whole class.
Font::Font() = default;
Font::~Font() = default;

// A font file that is shipped, or one of the device. Empty when there is none of that name.
static std::string findFile(const std::string& name) {
    if (const std::string shipped = Folders::content() + "/text/" + name; Files::exists(shipped)) return shipped;
    // The folders are walked once, at the first search that gets here, so a font installed later
    // is not seen.
    static const std::vector<fs::path> installed = [] {
        std::vector<fs::path> files;
        for (const char* folder : {"/system/fonts", "/usr/share/fonts"}) {
            std::error_code error;
            // A missing folder sets the error at once and adds nothing. An error on the way ends
            // the walk of that folder but keeps the files found before it.
            for (fs::recursive_directory_iterator i(folder, error), end; !error && i != end; i.increment(error)) {
                files.push_back(i->path());
            }
        }
        return files;
    }();
    for (const fs::path& file : installed) {
        if (file.filename() == name) return file;
    }
    return {};
}

FontFace* Font::face() const {
    if (!m_isOpened) {
        // Set before the attempt, so that a file that fails is neither opened nor logged again.
        m_isOpened = true;
        const std::string path = findFile(m_file);
        try {
            if (path.empty()) throw std::runtime_error("there is no such file");
            m_face = std::make_unique<FontFace>(path);
        } catch (const std::runtime_error& reason) {
            Log::error("The font " + name() + " cannot be read from " + m_file + ": " + reason.what());
        }
    }
    return m_face.get();
}

Ref<Font> Font::standard() {
    struct Standard {
        Ref<Font> font = Assets::get<Font>("/text/standard");
    };
    static PerRun<Standard> standard; // every text asks for it
    return standard->font;
}

Ref<Font> Font::ofSystem() {
    static PerRun<Ref<Font>> font;
    if (*font) return *font;
    const auto open = [](std::initializer_list<const char*> files) -> Ref<Font> {
        for (const char* file : files) {
            if (findFile(file).empty()) continue;
            const auto font = makeAsset<Font>("sans-serif");
            font->m_file = file;
            return font;
        }
        return nullptr;
    };
    *font = open({"Roboto-Regular.ttf", "NotoSans-Regular.ttf", "DejaVuSans.ttf", "LiberationSans-Regular.ttf"});
    // The standard font gets no fallbacks here, because that would change it for everyone who uses
    // it.
    if (!*font) return *font = standard();
    std::vector<Ref<Font>> others;
    if (const auto asian = open({"NotoSansCJK-Regular.ttc", "DroidSansFallback.ttf"})) others.push_back(asian);
    if (const auto shipped = standard()) others.push_back(shipped);
    (*font)->setFallbacks(std::move(others));
    return *font;
}

} // namespace Engine
