// The events of currencies and items, of the shop and of adverts.
#include "client/data/player.h"
#include "client/level/game_state_manager.h"
#include "client/online/backend/billing_records.h"
#include "client/services/analytics/reporting.h"
#include "core/board/runtime/bounded_math.h"
#include "core/rules/gamelogic.h"

#include <stdexcept>

namespace Dunmere {
namespace Reporting {

using Core::GameShared::BoundedSum;
using Core::GameShared::InventoryGroup;
using UseAction = Analytics::CurrencyUseAction;
using UseTarget = Analytics::CurrencyUseTarget;
using GainAction = Analytics::CurrencyGainAction;
using GainSource = Analytics::CurrencyGainSource;
using ShopSource = Analytics::ShopOpenSource;
using OfferEntry = Analytics::OfferEntryPoint;

// None has no row here or in the table of targets, so it has no text of its own.
static constexpr Name<UseAction> CURRENCY_USE_ACTION_NAMES[] = {
    {UseAction::Purchase, "purchase"},
    {UseAction::LevelEntry, "level_entry"},
    {UseAction::Activation, "activation"},
    {UseAction::Claim, "claim"},
};
// Some texts differ from the enumerators: Level goes out as level_entry and Stars as claim. The
// same table fills action_sub1 of currency_use but action of item_use, so a changed text shows up
// in both events.
static constexpr Name<UseTarget> CURRENCY_USE_TARGET_NAMES[] = {
    {UseTarget::Energy, "energy"},     {UseTarget::Moves, "moves"},
    {UseTarget::Level, "level_entry"}, {UseTarget::Activation, "activation"},
    {UseTarget::Purchase, "purchase"}, {UseTarget::Booster, "boosters"},
    {UseTarget::PowerUp, "powerups"},  {UseTarget::SecretTile, "secret_tile"},
    {UseTarget::Stars, "claim"},
};
// Only currency_gain sends these. ItemGained takes no action, so IAP or Reward is not told for an
// item.
static constexpr Name<GainAction> CURRENCY_GAIN_ACTION_NAMES[] = {
    {GainAction::InitialBalance, "initial_balance"},
    {GainAction::IAP, "iap"},
    {GainAction::Reward, "reward"},
    {GainAction::SinglePlayerReward, "single_player_reward"},
};
// Each CurrencyGainSource has a row, and a new enumerator needs one as well. Both gain events read
// the table: currency_gain puts the text into action_sub1, item_gain into action.
static constexpr Name<GainSource> CURRENCY_GAIN_SOURCE_NAMES[] = {
    {GainSource::InitialBalance, "initial_balance"},
    {GainSource::Shop, "shop"},
    {GainSource::Purchase, "purchase"},
    {GainSource::ProgressionRewardBox, "mysterybox"},
    {GainSource::SecretsProgressionRewardBox, "secrets_mysterybox"},
    {GainSource::Gameplay, "gameplay"},
    {GainSource::Collection, "collection"},
    {GainSource::Level, "level"},
    {GainSource::Quest, "quest"},
    {GainSource::LevelUp, "levelup"},
    {GainSource::ClientUpdate, "client_update"},
    {GainSource::ExtraMovesAd, "extra_moves_ad"},
    {GainSource::GiftBoxAd, "gift_box_ad"},
    {GainSource::Donation, "donation"},
    {GainSource::SecretsTokenTrack, "secrets_token_track"},
    {GainSource::SecretsLeaderboardUnlock, "secrets_leaderboard_unlock"},
    {GainSource::DailyLoginWeekly, "daily_login_weekly"},
    {GainSource::DailyLoginLongTerm, "daily_login_long_term"},
    {GainSource::StoryProgression, "story_progression"},
    {GainSource::PlayerCommReward, "player_comm_reward"},
};
// The group of an item, sent as action_sub1 by both item events.
static constexpr Name<InventoryGroup> CONSUMABLE_CATEGORY_NAMES[] = {
    {InventoryGroup::Currency, "currency"},
    {InventoryGroup::Energy, "energy"},
    {InventoryGroup::Booster, "boosters"},
    {InventoryGroup::PowerUp, "powerups"},
};
// OutOfEnergy goes out as out_of_lives. The shop, the popup for missing coins and both purchase
// events take origin_element from this table, so their figures can be compared by it.
static constexpr Name<ShopSource> SHOP_OPEN_SOURCE_NAMES[] = {
    {ShopSource::ShopButton, "shop_button"},     {ShopSource::OutOfMoves, "out_of_moves"},
    {ShopSource::OutOfEnergy, "out_of_lives"},   {ShopSource::CraftingItem, "crafting_item"},
    {ShopSource::CraftingSlot, "crafting_slot"}, {ShopSource::CraftingSkip, "crafting_skip"},
    {ShopSource::Encounter, "encounter"},        {ShopSource::Inventory, "inventory"},
    {ShopSource::Collection, "collection"},      {ShopSource::Location, "location"},
    {ShopSource::ItemInfo, "item_info"},
};
static constexpr Name<OfferEntry> OFFER_ENTRY_POINT_NAMES[] = {
    {OfferEntry::OfferButton, "offer_button"},
    {OfferEntry::Trigger, "trigger"},
};

// None for a currency, and for what the economy does not know.
static const ConsumableConfig* FindItem(const std::string& type) {
    // Without a master configuration no type counts as an item, and the callers go on with the
    // currency event.
    const auto& config = Player::Instance()->MasterConfig();
    const ConsumableConfig* consumable = config ? config->economyConfig.FindConsumable(type) : nullptr;
    // A consumable that the economy knows but does not mark as an item for analytics is treated as
    // a currency too.
    return consumable && consumable->IsItemForAnalytics() ? consumable : nullptr;
}

// Free and paid amounts stay apart here, unlike in the item events, which send only their sum: 30
// free and 20 paid give 30, 20 and a total of 50. BoundedSum adds them because overflow in a plain
// signed addition would be undefined.
static void AddCurrency(Args& args, const std::string& type, std::int64_t free, std::int64_t paid) {
    args.Add("currency", GetConsumableName(type));
    args.Add("amount_cur_free", free);
    args.Add("amount_cur_paid", paid);
    args.Add("amount_cur_total", BoundedSum(free, paid));
}

// Adds how far the objectives are cleared at this moment, in percent, by the same function that
// the level events use. Outside a running level the parameter is missing, which differs from a 0
// within a level.
static void AddProgressInLevel(Args& args) {
    const auto level = RunningLevel();
    if (!level) return;
    const Gamelogic& rules = *level->Gamelogic();
    args.Add("objective_cleared", GetObjectivesCleared(rules.Objectives(), rules.GameStats().objectivesCollected));
}

// The source is looked up by the product's name, because the purchase itself does not carry the
// place from which the shop was opened.
static void AddPurchaseOrigin(Args& args, const Velcor::Product& product) {
    const ShopSource source = Player::Instance()->GetPurchaseShopSource(product.VirtualProductName);
    args.Add("origin_element", NameOf(SHOP_OPEN_SOURCE_NAMES, source));
    // This is the count before the present purchase. With two purchases counted so far, the third
    // sends 2, and a failed attempt after it sends 3.
    args.Add("iap_previous_purchases", Counts().iapPurchases);
}

} // namespace Reporting

using namespace Reporting;

void Analytics::CurrencyUsed(const std::string& type, std::int64_t free, std::int64_t paid, CurrencyUseAction action,
                             CurrencyUseTarget target, std::int64_t amountGained, const Text& detail) {
    Guarded("Failed to log currency_use", [&] {
        // An item leaves as item_use and the currency event is not sent, so one use never gives
        // both. The action, amountGained and detail have no place in item_use and are dropped.
        if (const auto* item = FindItem(type)) return ItemUsed(*item, free, paid, target);
        Args args = CreatePlayerStateArgs();
        AddCurrency(args, type, free, paid);
        args.Add("amount_item", amountGained);
        // The action says how it was spent and action_sub1 for what: Purchase with Moves gives
        // "purchase" and "moves".
        args.Add("action", NameOf(CURRENCY_USE_ACTION_NAMES, action));
        args.Add("action_sub1", NameOf(CURRENCY_USE_TARGET_NAMES, target));
        args.Add("action_sub2", detail);
        AddProgressInLevel(args);
        Log("currency_use", args);
    });
}

// Items have no separate action, so the parameters move up by one: the target becomes the action,
// then come the group and the name. A booster used up on entering a level gives "level_entry",
// "boosters" and the booster's name.
void Analytics::ItemUsed(const ConsumableConfig& config, std::int64_t free, std::int64_t paid,
                         CurrencyUseTarget target) {
    Report("item_use", [&](Args& args) {
        args.Add("amount_item", BoundedSum(free, paid));
        args.Add("action", NameOf(CURRENCY_USE_TARGET_NAMES, target));
        args.Add("action_sub1", NameOf(CONSUMABLE_CATEGORY_NAMES, config.group));
        args.Add("action_sub2", GetConsumableName(config.type));
        AddProgressInLevel(args);
    });
}

void Analytics::CurrencyGained(const std::string& type, std::int64_t free, std::int64_t paid, CurrencyGainAction action,
                               CurrencyGainSource source, const Text& detail) {
    Guarded("Failed to log currency_gain", [&] {
        // As with spending, an item gets its own event in place of this one. Here the detail is
        // passed on and only the action is lost.
        if (const auto* item = FindItem(type)) return ItemGained(*item, free, paid, source, detail);
        Args args = CreatePlayerStateArgs();
        AddCurrency(args, type, free, paid);
        args.Add("action", NameOf(CURRENCY_GAIN_ACTION_NAMES, action));
        args.Add("action_sub1", NameOf(CURRENCY_GAIN_SOURCE_NAMES, source));
        args.Add("action_sub2", detail);
        Log("currency_gain", args);
    });
}

// The source stands in action and the detail in action_sub3, whereas currency_gain has them in
// action_sub1 and action_sub2. Queries over both events must allow for this shift.
void Analytics::ItemGained(const ConsumableConfig& config, std::int64_t free, std::int64_t paid,
                           CurrencyGainSource source, const Text& detail) {
    Report("item_gain", [&](Args& args) {
        args.Add("amount_item", BoundedSum(free, paid));
        args.Add("action", NameOf(CURRENCY_GAIN_SOURCE_NAMES, source));
        args.Add("action_sub1", NameOf(CONSUMABLE_CATEGORY_NAMES, config.group));
        args.Add("action_sub2", GetConsumableName(config.type));
        args.Add("action_sub3", detail);
    });
}

// Translates where a bundle came from into the source that the gain events report. It is not
// wrapped in Guarded, so an exception reaches the caller, who must be ready for it or pass only
// types from the table.
Analytics::CurrencyGainSource Analytics::ItemBundleSourceToCurrencyGainSource(ItemBundle::SourceType sourceType) {
    using Source = ItemBundle::SourceType;
    // The text that is sent results from two steps: MysteryBox becomes ProgressionRewardBox here,
    // and CURRENCY_GAIN_SOURCE_NAMES turns that into "mysterybox". A new type of bundle needs a
    // row here, and a new gain source one there too.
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
    for (const auto& [bundleSource, gainSource] : ITEM_BUNDLE_SOURCE_TO_CURRENCY_GAIN_SOURCE) {
        if (bundleSource == sourceType) return gainSource;
    }
    // Failing keeps an unmapped type from being counted under a wrong source.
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
    // Currency ends here too, as do groups added later. None has no row in
    // CURRENCY_USE_TARGET_NAMES, so a caller who wants such a group reported by name must choose
    // the target himself.
    default:
        return CurrencyUseTarget::None;
    }
}

// The shop

void Analytics::IAPPurchased(const Velcor::Product* product, const Velcor::PurchaseDetails* details,
                             const std::string& purchaseId) {
    Report("iap", [&](Args& args) {
        // This must come before the product is dereferenced below. The exception also leaves the
        // callback before the purchase is counted.
        if (!product) throw std::invalid_argument("The purchase has no product");
        args.Add("iap_receipt_id", purchaseId);
        args.Add("iap_product_id", product->VirtualProductName);
        // The amount is in millionths of a dollar, so 4990000 gives 4.99. Without details the
        // price is 0, which therefore does not prove that the product was free.
        args.Add("price", details ? float(details->UsdPrice.PriceAmountMicros) / 1e6f : 0);
        args.Add("offer", 0);
        AddPurchaseOrigin(args, *product);
        // Raised only after AddPurchaseOrigin has read it. The other way round, the purchase would
        // count itself among the previous ones.
        Counts().iapPurchases = BoundedSum(Counts().iapPurchases, 1);
    });
}

// Sends the same origin and number of earlier purchases as a successful purchase, but leaves the
// count as it is, so failures do not raise iap_previous_purchases later.
void Analytics::IAPPurchaseFailed(const Velcor::PurchaseInfo& info, const std::string& error) {
    Report("iap_fail", [&](Args& args) {
        args.Add("error_msg", error);
        args.Add("iap_receipt_id", info.PurchaseId);
        args.Add("iap_product_id", info.Product.VirtualProductName);
        AddPurchaseOrigin(args, info.Product);
    });
}

void Analytics::ShopOpened(ShopOpenSource source, const Text& detail) {
    Guarded("Failed to log shop", [&] {
        Args args = CreatePlayerStateArgs();
        args.Add("origin_element", NameOf(SHOP_OPEN_SOURCE_NAMES, source));
        args.Add("shop_type", "iap");
        args.Add("detail", detail);
        Log("shop_open", args);
    });
}

// Has the same origin and detail as shop_open but does not send that event. If the shop opens
// after the popup, ShopOpened has to be called for it.
void Analytics::OutOfCoins(ShopOpenSource source, const Text& detail) {
    Report("out_of_hc_popup", [&](Args& args) {
        args.Add("origin_element", NameOf(SHOP_OPEN_SOURCE_NAMES, source));
        args.Add("detail", detail);
    });
}

void Analytics::OfferShown(const std::string& offerId, OfferEntryPoint entryPoint) {
    Report("offer_shown", [&](Args& args) {
        args.Add("offer_type", offerId);
        args.Add("offer_entry_point", NameOf(OFFER_ENTRY_POINT_NAMES, entryPoint));
    });
}

// Adverts

void Analytics::SurveyShown(const std::string& id) {
    Report("survey_shown", [&](Args& args) { args.Add("placement", id); });
}

// Serves both ends of an advert. The result and the seconds are read only when it has finished, so
// at the start their values do not matter. The caller should give the same uniqueId both times,
// since it is what links the two events.
void Analytics::VideoAdShown(const std::string& uniqueId, const std::string& placement, bool finished,
                             Velcor::Ads::RewardResult result, float seconds) {
    const std::string eventName = finished ? "videoad_completed" : "videoad_started";
    Guarded("Failed to " + eventName, [&] {
        Args args = CreatePlayerStateArgs();
        args.Add("ad_unique_id", uniqueId);
        args.Add("ad_placement", placement);
        if (finished) {
            args.Add("ad_result", result);
            // One decimal is sent, so 12.34 seconds become 12.3.
            args.AddFixed("ad_duration", seconds, 1);
        }
        Log(eventName, args);
    });
}

} // namespace Dunmere
