/*
 * Finds the hand-made assets below one content folder for the names that a screenplay uses. The
 * lookups take the source of the asking line, so that a missing file is reported there through
 * Fail. Templates are parsed into the places and props of a Set and timelines into a length, while
 * pictures, figures and portraits are only checked for existence and given back as asset names
 * without a file ending.
 */
#include "app/story_maker/stock.h"

#include "base/disk.h"
#include "base/json.h"

#include <algorithm>

namespace StoryMaker {

using Base::JsonView;

std::string Stock::Read(const std::string& file, const Source& source) const {
    // Asset names begin with a slash, so they are joined as strings: the path operator / would
    // take them as absolute and drop the content folder.
    const auto text = Base::Disk::read(m_content.string() + file);
    if (!text) source.Fail("there is no " + file);
    return *text;
}

static std::string NameOf(JsonView node) { return node["name"] ? std::string(node["name"].text()) : "Object"; }

static std::vector<JsonView> Elements(JsonView list) {
    std::vector<JsonView> all;
    if (!list) return all;
    for (const JsonView element : list) all.push_back(element);
    return all;
}

static Place PlaceOf(JsonView node) {
    const auto position = Elements(node["position"]), scale = Elements(node["scale"]);
    return {position.empty() ? 0 : position[0].real64(), position.size() < 2 ? 0 : position[1].real64(),
            scale.empty() ? 1 : scale[0].real64()};
}

// Searches depth first below the node and leaves out the node's own name: a wheel on Board inside
// Desk gives "Desk/Board". Empty means that there is none.
static std::string PathToWheel(JsonView node) {
    for (const JsonView child : Elements(node["children"])) {
        const auto isWheel = [](JsonView component) { return component["type"].text().ends_with("WheelControl"); };
        if (std::ranges::any_of(Elements(child["components"]), isWheel)) return NameOf(child);
        if (const std::string below = PathToWheel(child); !below.empty()) return NameOf(child) + "/" + below;
    }
    return "";
}

Set Stock::ReadSet(const std::string& name, const Source& source) const {
    Set set{.name = name};
    const Base::JsonDocument file(Read(set.Asset(name + ".template.json"), source));
    for (const JsonView group : Elements(file.root()["children"])) {
        const std::string kind = NameOf(group);
        for (const JsonView child : Elements(group["children"])) {
            if (kind == "Views") set.views[NameOf(child)] = PlaceOf(child);
            if (kind == "Marks") set.marks[NameOf(child)] = PlaceOf(child);
            if (kind == "Spots") set.spots[NameOf(child)] = PlaceOf(child);
            // A prop shows at first unless its template sets active to false.
            if (kind == "Props") set.props[NameOf(child)] = !child["active"] || child["active"].flag();
        }
    }
    set.wheel = PathToWheel(file.root());
    return set;
}

double Stock::LengthOfTimeline(const std::string& asset, const Source& source) const {
    const Base::JsonDocument file(Read(asset + ".timeline.json", source));
    const auto number = [](JsonView json) { return json ? json.real64() : 0; };
    double length = 0;
    for (const JsonView track : Elements(file.root()["tracks"])) {
        // The latest end counts, not the sum: clips at 0 for 2 and at 1.5 for 3 give 4.5. Without
        // clips the length is 0.
        for (const JsonView clip : Elements(track["clips"]))
            length = std::max(length, number(clip["start"]) + number(clip["duration"]));
    }
    return length;
}

std::string Stock::Picture(const std::string& name, const Source& source) const {
    // A thing goes before a person of the same name.
    for (const std::string& asset : {"/story/pictures/" + name, "/story/people/" + name + "/Photograph"}) {
        if (Has(asset + ".svg")) return asset;
    }
    source.Fail("there is no picture " + name);
}

std::string Stock::Template(const std::string& asset, const Source& source) const {
    if (!Has(asset + ".template.json")) source.Fail("there is no " + asset);
    return asset;
}

std::string Stock::Figure(const std::string& who, const Source& source) const {
    return Template("/story/people/" + who + "/Figure", source);
}

std::string Stock::Portrait(const std::string& who, const Source& source) const {
    return Template("/story/people/" + who + "/Portrait", source);
}

} // namespace StoryMaker
