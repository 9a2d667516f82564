/*
 * Checks a chapter's German against its screenplay and copies it in, or writes the German file
 * anew. Both ways rest on two lists: ExpectedOf gives the headings and texts in the order the
 * screenplay wants them, Read gives the entries the file has. Translate walks both in step and
 * throws at the first difference. UpdatedTranslation instead searches among the entries of the
 * same action, so moved and changed texts do not stop it.
 */
#include "app/story_maker/translation.h"

#include <algorithm>
#include <set>
#include <sstream>
#include <utility>

namespace StoryMaker {

namespace {

constexpr const char* Indent = "    ";

// What the file must have: the heading of an action, or a text with who says it.
struct Expected {
    std::string english;
    Text* text; // none: a heading
};

// What it has.
struct Entry {
    Source source;
    std::string remarks; // above it
    std::string heading; // of its action
    std::string english, german;
};

} // namespace

// The result points into the play, which must outlive it and keep its containers unchanged
// meanwhile.
static std::vector<Expected> ExpectedOf(Screenplay& play) {
    std::vector<Expected> all;
    const auto add = [&](Text& text, const std::string& who = "") {
        // An empty text gets no entry, so no expected line is ever empty. "Hello" said by Anna is
        // expected as "Anna: Hello".
        if (!text.english.empty()) all.push_back({(who.empty() ? "" : who + ": ") + text.english, &text});
    };
    const auto addItem = [&](Item& item) {
        if (item.type == "Character") add(item.title); // no other is shown
        add(item.text);
    };

    add(play.episode);
    add(play.title);
    if (play.notebook) addItem(*play.notebook);
    for (auto& [key, text] : play.texts) add(text);
    std::set<std::string> called; // a name that somebody has in several lines is one text
    for (Action& action : play.actions) {
        all.push_back({"== " + std::to_string(action.id), nullptr});
        add(action.name);
        for (auto& step : action.steps) {
            if (auto* direction = std::get_if<Direction>(&step)) add(direction->words, direction->who);
            if (!std::holds_alternative<Dialogue>(step)) continue;
            for (Line& line : std::get<Dialogue>(step)) {
                if (called.insert(line.alias.english).second) add(line.alias);
                add(line.text, line.who);
            }
        }
        if (action.lead) addItem(*action.lead);
    }
    return all;
}

// The last entry is the end of the file, with the remarks before it.
static std::vector<Entry> Read(const std::string& file, std::string_view translation) {
    std::vector<Entry> entries;
    Source source{file, 0};
    std::string remarks, heading;
    std::istringstream lines{std::string(translation)};
    for (std::string line; std::getline(lines, line);) {
        ++source.line;
        const std::size_t start = line.find_first_not_of(' ');
        if (start == line.npos) continue;
        if (line[0] == '#') {
            remarks += line + '\n';
        } else if (start == 0) {
            // A heading's entry carries itself as its heading, which is how the check for German
            // below recognises one.
            if (line.starts_with("== ")) heading = line;
            entries.push_back({source, std::exchange(remarks, ""), heading, line, ""});
        } else {
            // German is refused at the start of the file, below a heading and below a text that
            // already has some.
            if (entries.empty() || entries.back().english == heading || !entries.back().german.empty())
                source.Fail("this German has no English line above it");
            entries.back().german = line.substr(start);
        }
    }
    ++source.line;
    // No expected line is empty, so this entry matches none and Translate cannot run past the end.
    entries.push_back({source, remarks, "", "", ""});
    return entries;
}

void Translate(Screenplay& play, const std::string& file, std::string_view translation) {
    const std::vector<Entry> entries = Read(file, translation);
    auto entry = entries.begin();
    for (const auto& [english, text] : ExpectedOf(play)) {
        if (entry->english != english) entry->source.Fail("the German is old here. The screenplay has: " + english);
        if (text && entry->german.empty()) entry->source.Fail("this has no German");
        // When a later entry fails, the texts before it already have their German.
        if (text) text->german = entry->german;
        ++entry;
    }
    if (!entry->english.empty()) entry->source.Fail("the screenplay does not have this");
}

std::string UpdatedTranslation(Screenplay play, const std::string& file, std::string_view translation) {
    std::vector<Entry> known = Read(file, translation);
    std::string updated, heading;
    const auto leaveAsRemarks = [&](auto isMeant) {
        for (const Entry& entry : known) {
            if (!isMeant(entry)) continue;
            updated += entry.remarks;
            if (!entry.english.empty()) updated += "# " + entry.english + '\n';
            if (!entry.german.empty()) updated += '#' + (Indent + entry.german) + '\n';
        }
        // What is written as a remark leaves the list, so that it is not written twice.
        std::erase_if(known, isMeant);
    };
    // Before the first heading, the closing entry would match too, as its heading is also empty;
    // its empty English keeps it out.
    const auto isOfThisAction = [&](const Entry& entry) { return entry.heading == heading && !entry.english.empty(); };

    for (const auto& [english, text] : ExpectedOf(play)) {
        if (!text) {
            // The leftovers of the action that ends here must go out before the heading changes,
            // or they would no longer be found.
            leaveAsRemarks(isOfThisAction);
            heading = english;
        }
        const auto found = std::ranges::find_if(
            known, [&](const Entry& entry) { return isOfThisAction(entry) && entry.english == english; });
        // A copy, because erasing ends the iterator.
        const Entry entry = found == known.end() ? Entry() : *found;
        if (found != known.end()) known.erase(found);
        updated += entry.remarks + english + '\n';
        // A new text gets a line of nothing but spaces. Read skips it, and Translate then reports
        // that the German is lacking.
        if (text) updated += Indent + entry.german + '\n';
    }
    // Left are the entries of actions that the screenplay has dropped, and the remarks at the end
    // of the file.
    leaveAsRemarks([](const Entry&) { return true; });
    return updated;
}

} // namespace StoryMaker
