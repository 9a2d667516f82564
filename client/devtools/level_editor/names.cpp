/*
 * Turns identifiers from the code into labels that a designer can read. Names of tiles, layers and
 * boosters go through InWords, which splits them at their capitals; booster ids first lose the
 * beginning they have in common, and a tile's levels are joined into one line.
 */
#include "client/devtools/level_editor/names.h"

#include "base/fields.h"
#include "base/text.h"

namespace Dunmere::LevelEditor {

static bool IsSmallLetter(char character) { return character >= 'a' && character <= 'z'; }

// The second number of "2x3".
static bool IsSize(std::string_view name, std::size_t at) { return name[at - 1] == 'x' && name[at] <= '9'; }

std::string InWords(std::string_view name) {
    std::string words = Base::upper(name.substr(0, 1));
    for (std::size_t i = 1; i < name.size(); ++i) {
        // A word begins where a small letter is followed by something else, so "Size2x3" becomes
        // "Size 2x3": the 2 splits, the 3 after an x does not.
        const bool beginsWord = !IsSmallLetter(name[i]) && IsSmallLetter(name[i - 1]) && !IsSize(name, i);
        if (beginsWord) words += ' ';
        // A capital with no small letter after it keeps its case: "MaxHP" becomes "Max HP".
        const bool isAcronym = i + 1 == name.size() || !IsSmallLetter(name[i + 1]);
        words += beginsWord && !isAcronym ? Base::lower(name.substr(i, 1)) : name.substr(i, 1);
    }
    return words;
}

static std::string_view OwnPartOf(std::string_view boosterId) {
    constexpr std::string_view Common = "PreGameBooster";
    return boosterId.starts_with(Common) ? boosterId.substr(Common.size()) : boosterId;
}

std::string BoosterName(std::string_view id) { return InWords(OwnPartOf(id)); }

std::string BoosterInitials(std::string_view id) {
    std::string initials(OwnPartOf(id));
    // Digits stay along with the capitals.
    std::erase_if(initials, IsSmallLetter);
    return initials;
}

std::string TileName(const CompositeGroupedTileType& tile) {
    std::string name;
    for (const GroupedTileType& level : tile.tiles) {
        name += (name.empty() ? "" : " + ") + InWords(Base::enumName(level.type));
        if (level.group != MatchGroup::None) name += " " + Base::lower(Base::enumName(level.group));
        if (level.hp > 1) name += " " + std::to_string(level.hp) + " hp";
    }
    return name;
}

std::string LayerName(LayerType layer) {
    return layer == LayerType::Reference ? "Layer reference" : InWords(Base::enumName(layer));
}

} // namespace Dunmere::LevelEditor
