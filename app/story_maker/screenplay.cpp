/*
 * Turns the text of a screenplay into a Screenplay, line by line. Parse hands each line to a
 * Parser, which tries the kinds of line in a fixed order: header, action, item, direction, spoken
 * line. What is neither a header nor an action line belongs to the action read last, so its steps
 * keep the order of the text. The readers share one Match and one current Source; errors leave
 * through Source::Fail with that position, and then no play is returned.
 */
#include "app/story_maker/screenplay.h"

#include <algorithm>
#include <regex>
#include <sstream>

namespace StoryMaker {

namespace {

// The groups of a pattern that fits a whole line.
class Match {
public:
    // The groups point into `line` instead of copying it, so the string has to live, unchanged,
    // until the last group is read. Each call replaces the groups of the one before, even when the
    // pattern does not fit.
    bool operator()(const std::string& line, const std::regex& pattern) {
        return std::regex_match(line, m_groups, pattern);
    }
    std::string operator[](std::size_t group) const { return m_groups[group]; }
    // A group that took no part in the match, such as the stars of a free action, counts as 0. The
    // patterns admit at most six digits, so std::stoi cannot overflow.
    int Number(std::size_t group) const { return m_groups[group].length() ? std::stoi(m_groups[group]) : 0; }

private:
    std::smatch m_groups;
};

// Reads a screenplay line by line.
class Parser {
public:
    explicit Parser(const std::string& file) { m_play.source = m_source = {file, 0}; }

    void Read(const std::string& line) {
        // Counted before blank lines and comments are dropped, so messages name the line as it
        // stands in the file.
        ++m_source.line;
        if (line.empty() || line.starts_with('#')) return;
        if (ReadHeader(line) || ReadAction(line)) return;
        // Headers may stand anywhere, but the three readers below add to `m_play.actions.back()`
        // and so need an action to exist.
        if (m_play.actions.empty()) m_source.Fail("this stands before the first action");
        if (!ReadItem(line) && !ReadDirection(line) && !ReadSpoken(line))
            m_source.Fail("this is no line of a screenplay");
    }
    Screenplay Finish() {
        if (m_play.set.empty() || m_play.actions.empty())
            m_source.Fail("a screenplay needs a chapter line and an action");
        return std::move(m_play);
    }

private:
    bool ReadHeader(const std::string& line);
    bool ReadAction(const std::string& line);
    bool ReadItem(const std::string& line);
    bool ReadDirection(const std::string& line);
    bool ReadSpoken(const std::string& line);
    void ReadExtra(const std::string& extra, Line& spoken);

    Screenplay m_play;
    Source m_source;
    Match m_match;
};

bool Parser::ReadHeader(const std::string& line) {
    static const std::regex chapter(R"-(chapter (\d{1,3}) "(.+)" in (\w+))-"), episode(R"-(episode "(.+)")-"),
        notebook(R"-(notebook (\d{1,6}) (\w+) "(.+?)": (.+))-"), text(R"(text (\w+): (.+))");
    if (m_match(line, chapter)) {
        m_play.source = m_source;
        m_play.number = m_match.Number(1);
        m_play.title = {m_match[2]};
        m_play.set = m_match[3];
    } else if (m_match(line, episode)) {
        // The pattern demands at least one character, so a title that is not empty means an
        // episode line came before.
        if (!m_play.episode.english.empty()) m_source.Fail("a chapter begins one episode at most");
        m_play.episode = {m_match[1]};
        m_play.episodeSource = m_source;
    } else if (m_match(line, notebook)) {
        m_play.notebook = Item{m_source, m_match.Number(1), "Lead", m_match[2], {m_match[3]}, {m_match[4]}};
    } else if (m_match(line, text)) {
        m_play.texts.push_back({m_match[1], {m_match[2]}});
    } else {
        return false;
    }
    return true;
}

bool Parser::ReadAction(const std::string& line) {
    // Groups: 1 the fork mark, 2 id, 3 type, 4 name, 5 spot, 6 view, 7 stars. All from the name on
    // is optional: `== 12 Talk` leaves name, spot and view empty and gives 0 stars.
    static const std::regex action(R"-(== (or )?(\d{1,6}) (Undefined|Dog|(?:Paranormal)?(?:Use|Look|Talk|Go)))-"
                                   R"-((?: "(.+)" at (\w+) in (\w+), (?:free|(\d) stars?))?)-");
    if (!line.starts_with("==")) return false;
    // A misshapen action line fails here with the expected form instead of falling through to the
    // other readers.
    if (!m_match(line, action)) m_source.Fail(R"(expected: == ID TYPE "NAME" at SPOT in VIEW, N stars)");
    const bool isAlternative = !m_match[1].empty();
    // The action that opens a fork carries no "or" itself, so two must be there already: one
    // before the fork and the opening one. Groups relies on this, as the first action can then
    // never be an alternative.
    if (isAlternative && m_play.actions.size() < 2) m_source.Fail("a fork needs an action before it");
    m_play.actions.push_back({.source = m_source,
                              .id = m_match.Number(2),
                              .type = m_match[3],
                              .name = {m_match[4]},
                              .spot = m_match[5],
                              .view = m_match[6],
                              .stars = m_match.Number(7),
                              .isAlternative = isAlternative});
    return true;
}

bool Parser::ReadItem(const std::string& line) {
    static const std::regex item(R"-((lead|person|place) (\d{1,6}) (\w+) "(.+?)": (.+))-");
    if (!m_match(line, item)) return false;
    Action& action = m_play.actions.back();
    if (action.lead) m_source.Fail("an action brings one thing into the journal at most");
    const char* type = m_match[1] == "lead" ? "Lead" : m_match[1] == "person" ? "Character" : "Location";
    action.lead = Item{m_source, m_match.Number(2), type, m_match[3], {m_match[4]}, {m_match[5]}};
    // What a paid action brings is shown with the chapter's progress.
    if (action.stars == 0) action.steps.emplace_back(*action.lead);
    return true;
}

bool Parser::ReadDirection(const std::string& whole) {
    using enum Direction::Kind;
    // The first group is who, the second what.
    static const std::pair<std::regex, Direction::Kind> forms[] = {
        {std::regex(R"(camera ()(\w+))"), Camera},
        {std::regex(R"(cut to ()(\w+))"), Cut},
        {std::regex(R"((\w+) stands (\w+))"), Stands},
        {std::regex(R"((\w+) walks (\w+(?:, \w+)*))"), Walks},
        {std::regex(R"((\w+) leaves())"), Leaves},
        {std::regex(R"((\w+) turns (left|right))"), Turns},
        {std::regex(R"((\w+) (talk|point|stoop|start|sniff|dig|bark|wag)s)"), Gesture},
        {std::regex(R"(show ()(\w+))"), Show},
        {std::regex(R"(hide ()(\w+))"), Hide},
        {std::regex(R"(sound ()(\w+))"), Sound},
        {std::regex(R"(wheel ()(-?\d{1,4}))"), Wheel},
        {std::regex(R"(bubble (\w+): (.+))"), Bubble},
        {std::regex(R"(held bubble (\w+): (.+))"), HeldBubble},
        {std::regex(R"(subtitle: ()(.+))"), Subtitle},
        {std::regex(R"(wait ()(\d{1,3}(?:\.\d+)?))"), Wait},
        {std::regex(R"(wait for a tap()())"), WaitForTap},
        {std::regex(R"(play ()(\w+))"), Play}};
    constexpr std::string_view Meanwhile = "meanwhile ";
    const bool isMeanwhile = whole.starts_with(Meanwhile);
    // A named copy, because m_match keeps pointing into it. "meanwhile Ounce barks" loses its
    // first ten characters and then fits the gesture form with "Ounce" and "bark".
    const std::string line = whole.substr(isMeanwhile ? Meanwhile.size() : 0);
    for (const auto& [pattern, kind] : forms) {
        if (!m_match(line, pattern)) continue;
        auto& steps = m_play.actions.back().steps;
        if (isMeanwhile && (steps.empty() || !std::holds_alternative<Direction>(steps.back())))
            m_source.Fail("\"meanwhile\" needs a direction before it");
        const bool isText = kind == Bubble || kind == HeldBubble || kind == Subtitle;
        steps.emplace_back(Direction{.source = m_source,
                                     .kind = kind,
                                     .isMeanwhile = isMeanwhile,
                                     .who = m_match[1],
                                     .what = isText ? "" : m_match[2],
                                     .words = {isText ? m_match[2] : ""}});
        return true;
    }
    return false;
}

bool Parser::ReadSpoken(const std::string& line) {
    static const std::regex form(R"(([A-Z]\w+)(?: ([a-z]+))?(?:, ([^:]+))?: (.+))");
    if (!m_match(line, form)) return false;
    // This line's groups have to be copied out before ReadExtra runs, which puts its own patterns
    // through m_match.
    Line spoken{.source = m_source, .who = m_match[1], .text = {m_match[4]}};
    if (!m_match[2].empty()) spoken.emotion = m_match[2];
    for (const std::string& extra : SplitAtCommas(m_match[3])) ReadExtra(extra, spoken);

    auto& steps = m_play.actions.back().steps;
    // Spoken lines in a row share one Dialogue; a direction or a journal step between them starts
    // another. Blank lines and comments do not, since Read drops them.
    if (steps.empty() || !std::holds_alternative<Dialogue>(steps.back())) steps.emplace_back(Dialogue());
    std::get<Dialogue>(steps.back()).push_back(std::move(spoken));
    return true;
}

void Parser::ReadExtra(const std::string& extra, Line& spoken) {
    static const std::regex picture(R"((showing|featuring) (\w+))"), called(R"-(called "(.+)")-");
    if (m_match(extra, picture)) {
        (m_match[1] == "showing" ? spoken.showing : spoken.featuring) = m_match[2];
    } else if (m_match(extra, called)) {
        spoken.nameStyle = "CustomAlias";
        spoken.alias = {m_match[1]};
    } else if (extra == "unnamed" || extra == "nameless") {
        spoken.nameStyle = extra == "unnamed" ? "Alias" : "Hidden";
    } else {
        m_source.Fail("a spoken line cannot be " + extra);
    }
}

} // namespace

Screenplay Screenplay::Parse(const std::string& file, std::string_view text) {
    Parser parser(file);
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);) parser.Read(line);
    return parser.Finish();
}

// Actions A, B, "or" C, D become {A}, {B, C}, {D}. The pointers lead into `actions`, so they hold
// just as long as this Screenplay lives and its actions stay unchanged.
std::vector<std::vector<const Action*>> Screenplay::Groups() const {
    std::vector<std::vector<const Action*>> groups;
    for (const Action& action : actions) {
        if (!action.isAlternative) groups.emplace_back();
        groups.back().push_back(&action);
    }
    return groups;
}

std::vector<std::string> SplitAtCommas(std::string_view text) {
    std::vector<std::string> parts;
    while (!text.empty()) {
        // Without a separator, find returns npos, the largest size, and the minimum makes the
        // whole rest the last part. "a, b" gives "a" and "b"; an empty text gives no parts, and a
        // separator at the very end adds none.
        const std::size_t comma = std::min(text.find(", "), text.size());
        parts.emplace_back(text.substr(0, comma));
        text.remove_prefix(std::min(comma + 2, text.size()));
    }
    return parts;
}

} // namespace StoryMaker
