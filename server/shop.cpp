/*
 * Keeps purchases as database rows on their way from receipt to reward. Purchase writes a row,
 * AskForWallet flags the player's open rows, and HandOver turns flagged rows into bundles in the
 * save data and marks them consumed. Consume closes a row without making a bundle. Rows are only
 * added or updated here, so consumed ones stay in the table.
 */
#include "server/shop.h"

#include "base/pack/crypto.h"
#include "base/text.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/rewards/meta_game_reward_manager.h"
#include "server/data_file.h"

#include <algorithm>
#include <set>

namespace Server {

using namespace Core::GameShared;

bool AddBundle(IMetaGameSyncedSaveData& state, const std::string& id, ItemBundle::SourceType source,
               const std::string& sourceId, const std::vector<Wire::Goods>& goods) {
    GenericList<ConsumableBalance> consumables;
    for (const Wire::Goods& item : goods) consumables.Add({item.type, item.amount});
    MetaGameLogger silent;
    return MetaGameRewardManager::CreateBundle({.consumables = consumables}, id, source, sourceId, state, silent) !=
           nullptr;
}

void RequireGoods(const std::vector<Wire::Goods>& goods, const std::string& field) {
    for (const Wire::Goods& item : goods)
        Require(!item.type.empty() && item.amount > 0, field, "needs type and amount");
}

static void CheckCatalogue(const Wire::Catalogue& catalogue) {
    std::set<std::string> names;
    for (const Wire::Offer& offer : catalogue.products) {
        const std::string field = "products/" + offer.name;
        // Names must differ by more than case: after "Gems", "gems" is refused, because insert
        // finds the lowered name in the set. Purchase, however, looks for the exact spelling.
        Require(!offer.name.empty() && names.insert(Base::lower(offer.name)).second, field, "needs a name of its own");
        Require(offer.cents > 0, field + "/cents", "is missing");
        Require(!offer.items.empty(), field + "/items", "is empty");
        RequireGoods(offer.items, field + "/items");
    }
}

Shop::Shop(Database& database, const ServedFolder& data)
    : m_database(database), m_catalogue(ReadDataFile<Wire::Catalogue>(data, "catalogue.json", CheckCatalogue)) {}

std::vector<Wire::WalletEntry> Shop::Entries(const std::string& player, bool onlyAskedFor) {
    std::vector<Wire::WalletEntry> entries;
    // The comparison serves both kinds of call: with 0 each open row passes, with 1 only the
    // flagged ones.
    m_database.Each(
        "SELECT id, receipt, time, product FROM purchases"
        " WHERE player = ? AND NOT is_consumed AND is_asked_for >= ? ORDER BY rowid",
        {player, std::int64_t(onlyAskedFor)}, [&](const Database::Row& row) {
            entries.push_back({row.Text(0), row.Text(1), row.Number(2), Base::fromJson<Wire::Offer>(row.Text(3))});
        });
    return entries;
}

Wire::Wallet Shop::WalletOf(const std::string& player) { return {Entries(player, false)}; }

Wire::PurchaseResult Shop::Purchase(const std::string& player, const Wire::Purchase& purchase) {
    const auto offer = std::ranges::find(m_catalogue.products, purchase.product, &Wire::Offer::name);
    if (offer == m_catalogue.products.end()) throw Refused(400, "There is no such product");
    if (purchase.receipt.empty()) throw Refused(400, "The receipt is missing");
    // The offer is stored as JSON, so a later change of the catalogue does not alter what was
    // bought. An insert that would break a uniqueness rule is skipped silently, which is why the
    // id is read back below: a receipt this player already used leads to the id of the first
    // purchase, not to the new random one.
    m_database.Run("INSERT OR IGNORE INTO purchases (id, player, receipt, product, time) VALUES (?, ?, ?, ?, ?)",
                   {Base::Pack::hex(Base::Pack::randomBytes(12)), player, purchase.receipt, Base::toJson(*offer),
                    NowInMilliseconds()});
    const auto id =
        m_database.Text("SELECT id FROM purchases WHERE receipt = ? AND player = ?", {purchase.receipt, player});
    if (!id) throw Refused(409, "The receipt is another player's");
    return {WalletOf(player), *id};
}

void Shop::MarkConsumed(const std::string& purchaseId) {
    m_database.Run("UPDATE purchases SET is_consumed = 1 WHERE id = ?", {purchaseId});
}

Wire::WalletEntry Shop::Consume(const std::string& player, const std::string& purchaseId) {
    // Searching the player's own open entries also refuses an id that is consumed already or
    // belongs to someone else.
    for (const Wire::WalletEntry& entry : Entries(player, false)) {
        if (entry.purchaseId != purchaseId) continue;
        MarkConsumed(purchaseId);
        return entry;
    }
    throw Refused(409, "The wallet does not hold this purchase");
}

void Shop::AskForWallet(const std::string& player) {
    // A purchase made after this call stays unflagged until the next one.
    m_database.Run("UPDATE purchases SET is_asked_for = 1 WHERE player = ? AND NOT is_consumed", {player});
}

void Shop::HandOver(const std::string& player, IMetaGameSyncedSaveData& state) {
    for (const Wire::WalletEntry& entry : Entries(player, true)) {
        // A refused bundle leaves its row open and flagged, so the next call tries again. The
        // bundle exists only in the state passed in, so that state must be saved together with the
        // mark, or the goods are lost.
        if (AddBundle(state, entry.product.name, ItemBundle::SourceType::HardIAP, entry.purchaseId,
                      entry.product.items)) {
            MarkConsumed(entry.purchaseId);
        }
    }
}

} // namespace Server
