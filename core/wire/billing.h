#pragma once

#include "core/wire/backend.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Core::Wire {

struct Goods {
    std::string type; // of a consumable
    std::uint32_t amount = 0;
};
BOOST_DESCRIBE_STRUCT(Goods, (), (type, amount))

// An entry of the catalogue.
struct Offer {
    std::string name;
    Texts titles;            // for the store's sheet, by language
    std::uint32_t cents = 0; // of a US dollar
    std::vector<Goods> items;
};
BOOST_DESCRIBE_STRUCT(Offer, (), (name, titles, cents, items))

struct Catalogue {
    std::vector<Offer> products;
};
BOOST_DESCRIBE_STRUCT(Catalogue, (), (products))

// A purchase whose goods the player has not got yet.
struct WalletEntry {
    std::string purchaseId;
    std::string receipt;
    std::int64_t created = 0; // in milliseconds since 1970
    Offer product;            // as it was on that day
};
BOOST_DESCRIBE_STRUCT(WalletEntry, (), (purchaseId, receipt, created, product))

struct Wallet {
    std::vector<WalletEntry> entries;
};
BOOST_DESCRIBE_STRUCT(Wallet, (), (entries))

struct PurchaseResult : Wallet {
    std::string purchaseId;
};
BOOST_DESCRIBE_STRUCT(PurchaseResult, (Wallet), (purchaseId))

struct GetCatalogue {
    static constexpr const char* Path = "/backend/billing/catalogue";
    using Answer = Catalogue;
};
BOOST_DESCRIBE_STRUCT(GetCatalogue, (), ())

struct GetWallet {
    static constexpr const char* Path = "/backend/billing/wallet";
    using Answer = Wallet;
};
BOOST_DESCRIBE_STRUCT(GetWallet, (), ())

// A receipt enters the wallet once, however often it is sent.
struct Purchase {
    static constexpr const char* Path = "/backend/billing/purchase";
    using Answer = PurchaseResult;
    std::string product;
    std::string receipt; // the store's id of the payment
};
BOOST_DESCRIBE_STRUCT(Purchase, (), (product, receipt))

// 409 when the wallet does not hold it.
struct Consume {
    static constexpr const char* Path = "/backend/billing/consume";
    using Answer = WalletEntry;
    std::string purchaseId;
};
BOOST_DESCRIBE_STRUCT(Consume, (), (purchaseId))

} // namespace Core::Wire
