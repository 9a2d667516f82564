#pragma once

#include "app/story_maker/screenplay.h"

#include <filesystem>
#include <map>
#include <string>

namespace StoryMaker {

// Where something stands in a set.
struct Place {
    double x = 0, y = 0;
    double scale = 1;
    bool operator==(const Place&) const = default;
};

// What a screenplay may name in a place.
struct Set {
    std::string name;
    std::map<std::string, Place> views, marks, spots;
    std::map<std::string, bool> props; // whether each shows at first
    std::string wheel;                 // its path, if there is one

    std::string Asset(const std::string& file) const { return "/story/sets/" + name + "/" + file; }
};

template<class Value>
const Value& Find(const std::map<std::string, Value>& named, const std::string& name, const Source& source) {
    const auto found = named.find(name);
    if (found == named.end()) source.Fail("the set has no such thing: " + name);
    return found->second;
}

// The hand-made part of `content/story/`. What is asked for and missing is a mistake of the line that asks.
class Stock {
public:
    explicit Stock(std::filesystem::path content) : m_content(std::move(content)) {}

    Set ReadSet(const std::string& name, const Source& source) const;
    double LengthOfTimeline(const std::string& asset, const Source& source) const;

    // Names of assets
    std::string Picture(const std::string& name, const Source& source) const; // of a thing, or of a person
    std::string Figure(const std::string& who, const Source& source) const;
    std::string Portrait(const std::string& who, const Source& source) const;

private:
    bool Has(const std::string& file) const { return std::filesystem::exists(m_content.string() + file); }
    std::string Read(const std::string& file, const Source& source) const;
    std::string Template(const std::string& asset, const Source& source) const;

    std::filesystem::path m_content;
};

} // namespace StoryMaker
