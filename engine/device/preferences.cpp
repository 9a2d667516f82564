/*
 * Keeps numbers and texts by key in memory and writes them together to one JSON file. Reading
 * looks only in memory, setting and removing mark a change, and `save` writes when there is one.
 * Both setters remove the key first, so that it does not stand in both maps.
 */
#include "engine/device/preferences.h"

#include "base/fields.h"
#include "engine/content/files.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"

#include <map>

namespace Engine {

namespace {

struct Stored {
    std::map<std::string, int, std::less<>> numbers;
    std::map<std::string, std::string, std::less<>> texts;
};
BOOST_DESCRIBE_STRUCT(Stored, (), (numbers, texts))

struct Loaded : Stored {
    bool isChanged = false;

    Loaded() {
        const auto file = Files::read(path());
        // The maps are assigned only after the whole text is parsed, so a damaged file leaves them
        // empty, not half filled.
        if (file) guarded([&] { static_cast<Stored&>(*this) = Base::fromJson<Stored>(*file); });
    }
    static std::string path() { return Folders::data() + "/preferences.json"; }
};
PerRun<Loaded> loaded;

template<class Map> auto* find(Map& map, std::string_view key) {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

} // namespace

int Preferences::number(std::string_view key, int otherwise) {
    const int* value = find(loaded->numbers, key);
    return value ? *value : otherwise;
}
std::string Preferences::text(std::string_view key, std::string_view otherwise) {
    const std::string* value = find(loaded->texts, key);
    return value ? *value : std::string(otherwise);
}

void Preferences::set(std::string_view key, int value) {
    // `emplace` would keep an old number. A text goes too: after `set("k", "a")` and `set("k",
    // 3)`, `text("k", "b")` gives "b".
    remove(key);
    loaded->numbers.emplace(key, value);
}
void Preferences::set(std::string_view key, std::string_view value) {
    remove(key);
    loaded->texts.emplace(key, value);
}

bool Preferences::has(std::string_view key) { return find(loaded->numbers, key) || find(loaded->texts, key); }

void Preferences::remove(std::string_view key) {
    // Marked even when the key is absent.
    loaded->isChanged = true;
    std::erase_if(loaded->numbers, [key](const auto& entry) { return entry.first == key; });
    std::erase_if(loaded->texts, [key](const auto& entry) { return entry.first == key; });
}
void Preferences::removeAll() {
    loaded->isChanged = true;
    loaded->numbers.clear();
    loaded->texts.clear();
}

void Preferences::save() {
    if (!loaded->isChanged) return;
    // Only the `Stored` part is written. A failed write leaves the mark set, so the next `save`
    // tries again.
    loaded->isChanged = !Files::write(Loaded::path(), Base::toJson(static_cast<const Stored&>(*loaded)));
    if (loaded->isChanged) Log::error("The preferences cannot be written to " + Loaded::path());
}

} // namespace Engine
