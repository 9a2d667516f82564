#pragma once

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// What a screenplay says. docs/story.md has its syntax.
namespace StoryMaker {

// Where something is written, for messages.
struct Source {
    std::string file;
    int line = 0;

    [[noreturn]] void Fail(const std::string& reason) const {
        throw std::runtime_error(file + ":" + std::to_string(line) + ": " + reason);
    }
};

// What the player reads.
struct Text {
    std::string english;
    std::string german; // none where only writers read it

    std::size_t Length() const { return std::max(english.size(), german.size()); }
};

// What the journal keeps.
struct Item {
    Source source;
    int id = 0;
    std::string type; // an `ItemType`
    std::string picture;
    Text title, text;
};

// A spoken line.
struct Line {
    Source source;
    std::string who, emotion = "natural";
    Text text;
    std::string nameStyle = "Visible";
    Text alias;
    std::string showing, featuring;

    bool IsSeen() const { return emotion != "unseen"; }
};
using Dialogue = std::vector<Line>;

// What happens in the scene.
struct Direction {
    enum class Kind {
        Camera,
        Cut,
        Stands,
        Walks,
        Leaves,
        Turns,
        Gesture,
        Show,
        Hide,
        Sound,
        Wheel,
        Bubble,
        HeldBubble,
        Subtitle,
        Wait,
        WaitForTap,
        Play
    };

    Source source;
    Kind kind = Kind::Wait;
    bool isMeanwhile = false;
    std::string who;
    std::string what; // a name or a number; of a walk, its marks with commas between
    Text words;       // of a bubble or subtitle
};

// A step of the story.
struct Action {
    Source source;
    int id = 0;
    std::string type;
    Text name;
    std::string spot, view; // none: it plays by itself
    int stars = 0;
    bool isAlternative = false; // to the one before
    std::vector<std::variant<Direction, Dialogue, Item>> steps;
    std::optional<Item> lead;
};

// A chapter.
struct Screenplay {
    Source source;
    int number = 0; // 0: the intro
    Text episode;   // that begins with this chapter, if one does
    Source episodeSource;
    Text title;
    std::string set;
    std::optional<Item> notebook;
    std::vector<std::pair<std::string, Text>> texts; // that hand-written timelines name
    std::vector<Action> actions;

    // Throws std::runtime_error with file and line.
    static Screenplay Parse(const std::string& file, std::string_view text);

    // Actions that the player takes in any order stand in one group; any other is alone in its own.
    std::vector<std::vector<const Action*>> Groups() const;
};

std::vector<std::string> SplitAtCommas(std::string_view text);

} // namespace StoryMaker
