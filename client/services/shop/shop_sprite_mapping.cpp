/*
 * Looks up pictures in the list that content fills, and logs its incomplete entries by index.
 */
#include "client/services/shop/shop_sprite_mapping.h"

#include "base/text.h"
#include "engine/log/log.h"

#include <algorithm>

namespace Highfold::Shop {

Ref<Engine::Sprite> ShopSpriteMapping::GetSprite(ShopItem::ItemType type) const {
    const auto found = std::ranges::find(m_items, type, &Tuple::Name);
    // None never has a picture, even if an entry bears that name by default. Of duplicates the
    // first wins.
    return type == ShopItem::ItemType::None || found == m_items.end() ? nullptr : found->Sprite;
}

void ShopSpriteMapping::Validate() const {
    for (std::size_t i = 0; i < m_items.size(); ++i) {
        if (m_items[i].IsMissingData()) Engine::Log::error("Missing data for index " + Base::toText(i));
    }
}

} // namespace Highfold::Shop
