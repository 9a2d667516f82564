#pragma once

#include "core/meta/state/synced_save_data.h"
#include "core/wire/billing.h"
#include "server/database.h"
#include "server/exchange.h"
#include "server/served_folder.h"

#include <string>
#include <vector>

namespace Server {

// The catalogue, and the wallets in which purchases wait until they become bundles of their players.
class Shop {
public:
    Shop(Database& database, const ServedFolder& data);

    const Wire::Catalogue& Catalogue() const { return m_catalogue; }
    Wire::Wallet WalletOf(const std::string& player);
    Wire::PurchaseResult Purchase(const std::string& player, const Wire::Purchase& purchase);
    Wire::WalletEntry Consume(const std::string& player, const std::string& purchaseId);

    void AskForWallet(const std::string& player);
    // Turns what has been asked for into bundles. These are named after their product, so of two purchases of one
    // product the second waits until the first is claimed.
    void HandOver(const std::string& player, Core::GameShared::IMetaGameSyncedSaveData& state);

private:
    std::vector<Wire::WalletEntry> Entries(const std::string& player, bool onlyAskedFor);
    void MarkConsumed(const std::string& purchaseId);

    Database& m_database;
    const Wire::Catalogue m_catalogue;
};

// False when a bundle of that id waits already.
bool AddBundle(Core::GameShared::IMetaGameSyncedSaveData& state, const std::string& id,
               Core::GameShared::ItemBundle::SourceType source, const std::string& sourceId,
               const std::vector<Wire::Goods>& goods);

void RequireGoods(const std::vector<Wire::Goods>& goods, const std::string& field); // of a data file

} // namespace Server
