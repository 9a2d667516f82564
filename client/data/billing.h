#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Velcor {

// The store of the backend.
//
// TODO(first version): it reaches no store and sells nothing. It has a catalogue only when it is given one.
class Billing {
public:
    // An entry of the catalogue.
    struct Product {
        std::string virtualProductName; // by which the game knows it
        std::uint64_t priceMicros = 0;
        std::map<std::string, std::uint32_t> items;

        const std::string& GetVirtualProductName() const { return virtualProductName; }
        std::uint64_t GetPrice() const { return priceMicros; }
        const std::map<std::string, std::uint32_t>& GetItems() const { return items; }
    };

    bool IsInitialized() const { return m_products.has_value(); }
    const std::vector<Product>& GetProducts() const { return m_products.value(); }
    void SetProducts(std::vector<Product> products) { m_products = std::move(products); }

private:
    std::optional<std::vector<Product>> m_products;
};

} // namespace Velcor
