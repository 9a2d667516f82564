/*
 * Plain records that pass between Billing and the game: what is on sale, how a purchase went, and
 * what the wallet holds. Billing builds them from the backend's answers, and they are values, so a
 * copy stays valid when the catalogue or wallet is replaced.
 */
#pragma once

#include "base/describe.h"
#include "client/framework/platform/build_info.h"

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace Velcor {

struct Price {
    std::string CurrencyCode;
    // Millionths of the currency unit: 4.99 is 4'990'000. Being an integer, it adds up without
    // rounding.
    std::uint64_t PriceAmountMicros = 0;
};

struct CatalogPrice : Price {
    std::string CountryCode;
    std::string LocalizedPrice; // as the player reads it
};

// An entry of the catalogue.
struct Product {
    enum class Type : std::int32_t { Consumable = 0, Nonconsumable = 1, Subscription = 2 };
    using ItemCounts = std::vector<std::pair<std::string, std::uint32_t>>; // in the catalogue's order

    std::string VirtualProductName; // by which the game knows it
    std::string VirtualProductId;
    Type ProductType = Type::Consumable;
    std::string StoreProductName;
    std::string StoreProductId;
    CatalogPrice Price;
    // Qualified because the member above is itself called Price and hides the type inside this
    // struct.
    Velcor::Price UsdDefaultPrice;
    std::string LocalizedTitle;
    ItemCounts Items;
    std::map<std::string, std::string> Properties;

    const std::string& GetVirtualProductName() const { return VirtualProductName; }
    const CatalogPrice& GetPrice() const { return Price; }
    const ItemCounts& GetItems() const { return Items; }
};

// What has become of a purchase.
struct PurchaseInfo {
    enum class PurchaseStatus : std::int32_t {
        Succeeded = 0,
        Failed = 1,
        Canceled = 2,
        Pending = 3, // paid, but the backend does not know yet
        Restored = 4,
        Waiting = 5,
        Expired = 6,
        Refunded = 7,
        Unavailable = 8,
    };

    // Starts as Failed, so an info that nobody has filled in does not pass for a paid purchase.
    PurchaseStatus Status = PurchaseStatus::Failed;
    // Empty unless the backend has confirmed the purchase; a Pending one has only the store's ids.
    std::string PurchaseId;      // the backend's
    std::string StorePurchaseId; // the store's
    std::string TransactionId;
    std::map<std::string, std::string> ReceiptData;
    std::map<std::string, std::string> Properties;
    Velcor::Product Product;

    PurchaseStatus GetStatus() const { return Status; }
    const std::string& GetPurchaseId() const { return PurchaseId; }
    const std::string& GetStorePurchaseId() const { return StorePurchaseId; }
    const Velcor::Product& GetProduct() const { return Product; }
    std::string ToString() const; // for the log, so without the receipt
};
BOOST_DESCRIBE_ENUM(PurchaseInfo::PurchaseStatus, Succeeded, Failed, Canceled, Pending, Restored, Waiting, Expired,
                    Refunded, Unavailable)

struct PurchaseDetails {
    std::string PurchaseId;
    std::string VirtualProductId;
    std::string StoreProductId;
    std::string StoreId;
    std::string ReceiptId;
    Provider Store = Provider::Default;
    std::uint64_t Created = 0; // in milliseconds since 1970
    // Billing sets this to the same moment as Created, since a wallet entry carries a single time.
    std::uint64_t Purchased = 0;
    Velcor::Price Price;
    Velcor::Price UsdPrice;
    std::map<std::string, std::string> Properties;
};

// An entry of the wallet.
struct Consumable {
    struct Item {
        std::string Name;
        // The amount granted for this one item; Billing leaves Used at zero.
        std::uint32_t Amount = 0;
        std::uint32_t Used = 0;
    };

    std::string VirtualProductName;
    std::string StoreProductName;
    Velcor::PurchaseDetails PurchaseDetails;
    std::vector<Item> Items;
};

} // namespace Velcor
