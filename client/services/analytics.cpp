/*
 * Appends reports about currency and the shop to the record that `Analytics::Reported` gives out,
 * and translates two enums of the game into those of the reports. The translations differ on a
 * value they do not know: one throws, the other answers None.
 */
#include "client/services/analytics.h"

#include "base/fields.h"

#include <stdexcept>

namespace Dunmere {

void Analytics::CurrencyUsed(const std::string& type, std::int64_t free, std::int64_t paid, CurrencyUseAction action,
                             CurrencyUseTarget target, std::int64_t amountGained, const std::string& detail) {
    // The braces fill `Use` by position and must follow the order of its fields. `free` and `paid`
    // have the same type, so swapping them would compile unnoticed.
    s_reported->uses.push_back({type, free, paid, action, target, amountGained, detail});
}

void Analytics::CurrencyGained(const std::string& type, std::int64_t free, std::int64_t paid, CurrencyGainAction action,
                               CurrencyGainSource source, const std::string& detail) {
    s_reported->gains.push_back({type, free, paid, action, source, detail});
}

void Analytics::ShopOpened(ShopOpenSource source, const std::string& detail) {
    s_reported->shopOpenings.push_back({source, detail});
}

Analytics::CurrencyGainSource Analytics::ItemBundleSourceToCurrencyGainSource(ItemBundle::SourceType sourceType) {
    using Source = ItemBundle::SourceType;
    static constexpr std::pair<Source, CurrencyGainSource> ITEM_BUNDLE_SOURCE_TO_CURRENCY_GAIN_SOURCE[] = {
        {Source::MysteryBox, CurrencyGainSource::ProgressionRewardBox},
        {Source::SecretsMysteryBox, CurrencyGainSource::SecretsProgressionRewardBox},
        {Source::GiftBox, CurrencyGainSource::GiftBoxAd},
        {Source::SecretsTokenTrack, CurrencyGainSource::SecretsTokenTrack},
        {Source::Donation, CurrencyGainSource::Donation},
        {Source::SecretsLeaderboardUnlocked, CurrencyGainSource::SecretsLeaderboardUnlock},
        {Source::Quest, CurrencyGainSource::Quest},
        {Source::DailyLoginWeekly, CurrencyGainSource::DailyLoginWeekly},
    };
    // A source type without a row ends in the exception below, so a new one needs a row before it
    // can be translated. `GiftBox`, for example, gives `GiftBoxAd`.
    for (const auto& [bundleSource, gainSource] : ITEM_BUNDLE_SOURCE_TO_CURRENCY_GAIN_SOURCE) {
        if (bundleSource == sourceType) return gainSource;
    }
    throw std::runtime_error("Missing item bundle source to currency gain source mapping for: " +
                             std::string(Base::enumName(sourceType)));
}

Analytics::CurrencyUseTarget Analytics::GetCurrencyUseTargetFromInventoryGroup(InventoryGroup group) {
    switch (group) {
    case InventoryGroup::Energy:
        return CurrencyUseTarget::Energy;
    case InventoryGroup::Booster:
        return CurrencyUseTarget::Booster;
    case InventoryGroup::PowerUp:
        return CurrencyUseTarget::PowerUp;
    // A group other than the three above is no error here.
    default:
        return CurrencyUseTarget::None;
    }
}

} // namespace Dunmere
