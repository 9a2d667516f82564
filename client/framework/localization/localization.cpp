/*
 * Reads texts from JSON into a tree of groups and finds them by keys whose names are parted by
 * slashes. The constructor copies all it needs, so the tree does not depend on the JSON; lookups
 * of texts and groups share one walk, and a merge moves a newer tree into the older one.
 * LocalizationMeta keeps its document instead and walks it at each request.
 */
#include "client/framework/localization/localization.h"

#include "base/fields.h"
#include "engine/log/log.h"

#include <algorithm>

namespace Kesmar::UI {

bool IsBlank(std::string_view text) {
    static constexpr std::string_view spaces[] = {" ",      "\t",     "\r",     "\n",     "\v",     "\f",     "\u0085",
                                                  "\u00A0", "\u1680", "\u2000", "\u2001", "\u2002", "\u2003", "\u2004",
                                                  "\u2005", "\u2006", "\u2007", "\u2008", "\u2009", "\u200A", "\u2028",
                                                  "\u2029", "\u202F", "\u205F", "\u3000"};
    while (!text.empty()) {
        // Compares whole UTF-8 sequences, as many of these spaces take two or three bytes, and
        // removes exactly the one that matched. Empty text counts as blank.
        const auto space = std::ranges::find_if(spaces, [&](std::string_view one) { return text.starts_with(one); });
        if (space == std::end(spaces)) return false;
        text.remove_prefix(space->size());
    }
    return true;
}

// Takes the first name off a key.
static std::string_view TakePart(std::string_view& key, bool& isLast) {
    // "ENERGY/full" gives "ENERGY" and leaves "full", which is then the last. Without a slash, end
    // is npos, too much for remove_prefix, hence the size of the key.
    const std::size_t end = key.find('/');
    isLast = end == key.npos;
    const std::string_view part = key.substr(0, end);
    key.remove_prefix(isLast ? key.size() : end + 1);
    return part;
}

static Localization::Group ReadGroup(Base::JsonView json) {
    if (!json.isObject()) json.fail("a group of texts must be an object");
    Localization::Group group;
    for (const Base::JsonView member : json) {
        Localization::Member& held = group.members[std::string(member.key())];
        if (member.isText()) {
            held = std::string(member.text());
        } else if (member.isObject()) {
            held = std::make_unique<Localization::Group>(ReadGroup(member));
        } else {
            // The name stays known without a text or group, which matters to Merge: such a member
            // also replaces an older one.
            held = {};
        }
    }
    return group;
}

Localization::Localization(std::string_view json) {
    const Base::JsonDocument document(json);
    const Base::JsonView root = document.root();
    if (!root.isObject()) root.fail("a table of texts must be an object");
    const auto text = [&](const char* member) {
        const Base::JsonView found = root[member];
        // A missing name or a null one gives empty text.
        return found && !found.isNull() ? std::string(found.text()) : std::string();
    };
    name = text("name");
    localeId = text("localeId");
    if (const Base::JsonView strings = root["strings"]) m_strings = ReadGroup(strings);
}

// A part that names a text does not lead anywhere: the next one is looked for in the same group.
const Localization::Member* Localization::Find(std::string_view key) const {
    const Group* group = &m_strings;
    for (bool isLast = false;;) {
        const auto found = group->members.find(TakePart(key, isLast));
        if (found == group->members.end()) return nullptr;
        if (isLast) return &found->second;
        if (const auto* inner = std::get_if<std::unique_ptr<Group>>(&found->second)) group = inner->get();
    }
}

// The standard get_if takes null and returns null, so an unknown key and one that names a group
// end alike. The text belongs to the table, so a merge may replace it.
const std::string* Localization::GetString(std::string_view key) const { return std::get_if<std::string>(Find(key)); }

const Localization::Group* Localization::FindGroup(std::string_view path) const {
    // Has to come before the walk, which would look for a member with a blank name.
    if (IsBlank(path)) return &m_strings;
    const auto* group = std::get_if<std::unique_ptr<Group>>(Find(path));
    return group ? group->get() : nullptr;
}

static void MergeGroup(Localization::Group& held, Localization::Group&& newer) {
    using Inner = std::unique_ptr<Localization::Group>;
    for (auto& [name, member] : newer.members) {
        // A name that is new here gets an empty member first, and so takes over the newer one
        // whole.
        Localization::Member& old = held.members[name];
        const auto *oldGroup = std::get_if<Inner>(&old), *newGroup = std::get_if<Inner>(&member);
        if (oldGroup && newGroup) {
            // Groups on both sides are merged member by member, so an older text that the newer
            // group lacks survives. In other cases the newer member replaces the older one, even a
            // whole group by a text.
            MergeGroup(**oldGroup, std::move(**newGroup));
        } else {
            old = std::move(member);
        }
    }
}

void Localization::Merge(Localization&& newer) { MergeGroup(m_strings, std::move(newer.m_strings)); }

LocalizationMeta::Parameters LocalizationMeta::GetStringParameters(std::string_view key) const {
    Base::JsonView group = m_document.root();
    std::string_view rest = key;
    for (bool isLast = false; !isLast;) {
        const Base::JsonView found = group.isObject() ? group[TakePart(rest, isLast)] : Base::JsonView();
        // A name that is not found means the default factors of 1.
        if (!found) return {};
        if (found.isObject()) group = found;
    }
    Parameters parameters;
    try {
        Base::read(Base::typeOf<Parameters>, &parameters, group);
    } catch (const Base::JsonError& error) {
        Engine::Log::error("Could not parse localization string parameters for " + std::string(key) + "\n" +
                           error.what() + "\n");
        // Reading may have filled some factors before it failed, so fresh defaults are returned
        // rather than a mixture.
        return {};
    }
    return parameters;
}

} // namespace Kesmar::UI
