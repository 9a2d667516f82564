/*
 * Checks the inventory from the price to the written amount: whether a purchase is covered, what
 * is offered when it is not, what is reported, and how consumables are named, drawn and formatted.
 * The purchase tests go through tryToPay, which records the callbacks in one string, so that their
 * order is checked together with their outcome. Stocks are set through the app before a purchase
 * is tried, and reports are caught by a Reports object that must exist before the call.
 */
#include "client/data/player.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/views/popup_host.h"
#include "client/level_ui/inventory/formatting.h"
#include "client/level_ui/inventory/hard_iap_finder.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/level_ui/inventory/item_info_popup.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/support/reports.h"
#include "client/support/world_app.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::Localizer;
using Kesmar::UI::PopupHost;

namespace {

// Tries a price, and writes down what the callbacks are told. The seller reports at once.
void tryToPay(InventorySystem::Balances price, std::string& told) {
    // The first callback is the seller, who gets a delegate to call once the goods are handed
    // over; the second hears whether the attempt failed. A covered price gives "fine sold ", so
    // the outcome is told before the sale.
    InventorySystem::Instance()->TryPurchase(
        std::move(price), Analytics::CurrencyUseTarget::Level, 7, Analytics::ShopOpenSource::Location, "why",
        [&told](const InventorySystem::LogDelegate& log) {
            told += "sold ";
            log();
        },
        [&told](bool hasFailed) { told += hasFailed ? "failed " : "fine "; });
}

} // namespace

TEST(Inventory, APriceIsCoveredOrWhatIsMissingIsOffered) {
    // The player has 30 free and 20 paid coins. A price of 40 uses up the free ones and takes 10
    // paid, reported as "30 10"; 51 is one more than there is. Prices are checked in their order:
    // with coins and energy both short, the coins come first and no popup opens. Unlimited energy
    // lets hammers through as well, each reported with amount 0, but never coins.
    const struct {
        const char* what;
        InventorySystem::Balances price;
        bool isEnergyUnlimited;
        const char *told, *popup, *reported;
    } cases[] = {
        {"nothing", {}, false, "fine sold ", "", "|"},
        {"free coins go first", {{"Coins", 40}, {"PWR_Hammer", 2}}, false, "fine sold ", "", "30 10|2"},
        {"one coin too few", {{"Coins", 51}}, false, "failed ", "", "|"},
        {"the first that is short decides", {{"Coins", 51}, {"Energy", 1}}, false, "failed ", "", "|"},
        {"energy", {{"Coins", 1}, {"Energy", 1}}, false, "failed ", "OutOfEnergyPopup", "|"},
        {"an item", {{"PWR_Hammer", 3}}, false, "failed ", "ItemInfoPopup", "|"},
        {"unlimited energy covers items too", {{"Energy", 1}, {"PWR_Hammer", 3}}, true, "fine sold ", "", "|0; 0"},
        {"but no coins", {{"Coins", 51}}, true, "failed ", "", "|"},
    };
    WorldApp app;
    app.hold("Energy", 0);
    app.hold("Coins", 30);
    Player::Instance()->GetMetaGame()->GainConsumables("Coins", 20, InventorySystem::GainType::Paid);
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        // Set anew for each case, so that the unlimited energy of one does not carry over to the
        // next.
        app.hold("UL_UnlimitedLives", test.isEnergyUnlimited ? 5 : 0);
        // Made within the pass, so it holds the reports of this case alone; without any, the text
        // is just the bar.
        const Reports reports;
        std::string told;
        tryToPay(test.price, told);
        const std::string reported = reports.of("currency_use", {"amount_cur_free", "amount_cur_paid"}) + "|" +
                                     reports.of("item_use", {"amount_item"});
        EXPECT_EQ(told, test.told);
        EXPECT_EQ(PopupHost::Empty() ? "" : PopupHost::TopmostPopup()->type().shortName, test.popup);
        EXPECT_EQ(reported, test.reported);
        EXPECT_EQ(app.held("Coins"), 50) << "only the seller takes";
        // A popup left open would be taken for the answer to the next case.
        PopupHost::CloseAll();
    }
    std::string told;
    app.hold("UL_UnlimitedLives", 0);
    // An unknown consumable is an error and not a price that cannot be paid.
    EXPECT_THROW(tryToPay({{"Teacups", 1}}, told), std::runtime_error);
}

TEST(Inventory, APurchaseGoesOnAfterARefillAndEndsWithItsPopup) {
    // Both runs begin with "failed" because there is no energy. Buying the refill resumes the
    // purchase and adds "fine sold "; closing the popup adds "fine " alone, so nothing is sold.
    for (const auto& [button, expected] :
         {std::pair("Panel/Buy", "failed fine sold "), {"Panel/Close", "failed fine "}}) {
        WorldApp app;
        app.hold("Energy", 0);
        std::string told;
        tryToPay({{"Energy", 1}}, told);
        app.run(0.5f);
        tapAt(app, PopupHost::TopmostPopup(), button);
        app.run(0.5f);
        EXPECT_EQ(told, expected);
        EXPECT_TRUE(PopupHost::Empty());
    }
}

TEST(Inventory, TheGainsOfABundleAreReportedWithItsSource) {
    LevelApp app;
    const Reports reports;
    // One call with two gains: the coins go to currency_gain, the glove to item_gain.
    const auto report = [](ItemBundle::SourceType source) {
        InventorySystem::Instance()->LogGained({{"Coins", 5}, {"PWR_Glove", 1}}, InventorySystem::GainType::Free,
                                               Analytics::CurrencyGainAction::Reward, source, "box");
    };
    report(ItemBundle::SourceType::GiftBox);
    // A source that is refused must throw before anything is written, as the reports below hold
    // the gift box only.
    EXPECT_THROW(report(ItemBundle::SourceType::HardIAP), std::runtime_error);
    EXPECT_EQ(reports.of("currency_gain", {"currency", "amount_cur_free", "action", "action_sub1", "action_sub2"}),
              "Coins 5 reward gift_box_ad box");
    // The fields shift for items: the source stands in action and the box in action_sub3, where
    // coins have them in action_sub1 and action_sub2.
    EXPECT_EQ(reports.of("item_gain", {"action_sub2", "amount_item", "action", "action_sub3"}),
              "PWR_Glove 1 gift_box_ad box");
}

TEST(Inventory, EveryConsumableHasAnIconAndItsTextsInBothLanguages) {
    LevelApp app;
    for (const ConsumableConfig& consumable : Player::Instance()->MasterConfig()->economyConfig.consumables) {
        EXPECT_TRUE(ConsumableSprites::Get(consumable.type)) << consumable.type;
        for (const std::string& key : {ConsumableData::GetLocalizationName(consumable.type),
                                       ConsumableData::GetLocalizationDescription(consumable.type)}) {
            Localizer::Instance()->SetLocale("en-EN");
            // Kept before the language changes, to be compared with the German text. If the key
            // itself comes back, it still contains CONSUMABLES.
            const std::string english = Localizer::Localize(key);
            Localizer::Instance()->SetLocale("de-DE");
            EXPECT_EQ(english.find("CONSUMABLES"), std::string::npos) << key;
            if (english != "Hammer") { // the same word in both
                EXPECT_NE(Localizer::Localize(key), english) << key;
            }
        }
    }
    // Asking for an unknown icon gives nothing and does not throw, unlike a purchase with the same
    // name.
    EXPECT_FALSE(ConsumableSprites::Get("Teacups"));
}

TEST(Inventory, AmountsAreWrittenInThePlayersLanguage) {
    using F = Dunmere::Formatting;
    const std::string coin = "<sprite=\"tmp_ui\" name=\"coin\">", gem = "<sprite=\"tmp_ui\" name=\"gem\">",
                      vip = "<sprite=\"tmp_ui\" name=\"vip\">";
    // Abbreviating cuts off and never rounds up: 12399 becomes "12.3k" and 999'999'999 stays
    // "999M". Below ten thousand the number is written out, as 9999 shows, unless the last
    // argument is true, which turns 1500 into "1k". The number after the amount is the count of
    // spaces behind the icon when formatting, but the decimals when abbreviating. An id is split
    // at the thousands, each part filled up to three digits: 2005 gives "002_005".
    const struct {
        // A function and not a finished text, because each row is written twice, once in each
        // language.
        std::string (*write)();
        std::string english, german;
    } cases[] = {
        {[] {
             return F::FormatConsumableWithIcon({"Coins", 1500}, 1);
         },
         coin + " 1,500", coin + " 1.500"},
        {[] { return F::FormatConsumableWithIcon("XP", 12, 2); }, vip + "  12", vip + "  12"},
        {[] { return F::FormatConsumableWithIcon("Energy", 1500, 2); }, "1,500", "1.500"},
        {[] { return F::FormatGemsWithIcon(-1000, 0); }, gem + "-1,000", gem + "-1.000"},
        {[] { return F::AbbreviateConsumableWithIcon("Coins", 12399, 1); }, coin + "12.3k", coin + "12,3k"},
        {[] { return F::AbbreviateConsumableWithIcon("XP", 9999, 1); }, "9,999", "9.999"},
        {[] { return F::AbbreviateNumber(1500, 0, true); }, "1k", "1k"},
        {[] { return F::AbbreviateNumber(999'999'999, 0); }, "999M", "999M"},
        {[] { return F::AbbreviateNumber(-1'250'000'000, 2); }, "-1.25B", "-1,25B"},
        {[] { return F::FormatId(2005); }, "002_005", "002_005"},
        {[] { return F::FormatId(1'234'000); }, "1234_000", "1234_000"},
    };
    LevelApp app;
    for (const auto& test : cases) EXPECT_EQ(test.write(), test.english);
    Localizer::Instance()->SetLocale("de-DE");
    for (const auto& test : cases) EXPECT_EQ(test.write(), test.german);
}
