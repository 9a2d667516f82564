/*
 * Turns amounts into texts, with a sprite tag in front where there is an icon, and level ids into
 * a fixed pattern. Full amounts with an icon go through WithIcon, while abbreviated ones put the
 * number straight behind the tag.
 */
#include "client/level_ui/inventory/formatting.h"

#include "core/board/config/consumable_balance.h"
#include "core/board/config/consumable_type.h"
#include "core/meta/config/story_content.h"

#include <algorithm>
#include <cstdio>

namespace Dunmere {

// Both names go between double quotes as they are, so they must not contain one.
std::string Formatting::SpriteTag(const std::string& name, const std::string& sheet) {
    return "<sprite=\"" + sheet + "\" name=\"" + name + "\">";
}

std::string Formatting::WithIcon(const std::string& icon, std::int64_t amount, int spacesBetween) {
    // A negative count means no spaces; cast without the max, -1 would become an enormous length.
    return SpriteTag(icon) + std::string(std::size_t(std::max(spacesBetween, 0)), ' ') + FormatNumber(amount);
}

std::string Formatting::FormatCoinsWithIcon(std::int64_t amount, int spacesBetween) {
    return WithIcon("coin", amount, spacesBetween);
}

std::string Formatting::FormatGemsWithIcon(std::int64_t amount, int spacesBetween) {
    return WithIcon("gem", amount, spacesBetween);
}

std::string Formatting::FormatVipPointsWithIcon(std::int64_t amount, int spacesBetween) {
    return WithIcon("vip", amount, spacesBetween);
}

std::string Formatting::FormatConsumableWithIcon(const std::string& type, std::int64_t amount, int spacesBetween) {
    if (type == ConsumableType::Coins) return FormatCoinsWithIcon(amount, spacesBetween);
    if (type == ConsumableType::XP) return FormatVipPointsWithIcon(amount, spacesBetween);
    // Here spacesBetween has no effect.
    return FormatScore(amount);
}

std::string Formatting::FormatConsumableWithIcon(const ConsumableBalance& balance, int spacesBetween) {
    return FormatConsumableWithIcon(balance.type, balance.amount, spacesBetween);
}

std::string Formatting::AbbreviateCoinsWithIcon(std::int64_t amount, int decimals) {
    return SpriteTag("coin") + AbbreviateNumber(amount, decimals);
}

std::string Formatting::AbbreviateConsumableWithIcon(const std::string& type, std::int64_t amount, int decimals) {
    if (type == ConsumableType::Coins) return AbbreviateCoinsWithIcon(amount, decimals);
    return AbbreviateNumber(amount, decimals);
}

std::string Formatting::FormatId(std::int32_t id) {
    using Core::GameShared::Chapter;
    char text[32];
    // Each part is padded to at least three digits, and a longer one is kept whole: chapter 1234
    // stays 1234. Two 32-bit numbers of 11 characters, the underscore and the final zero need 24
    // bytes.
    std::snprintf(text, sizeof text, "%.3d_%.3d", Chapter::ChapterFromId(id), Chapter::NumberFromId(id));
    return text;
}

} // namespace Dunmere
