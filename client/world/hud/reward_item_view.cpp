/*
 * Shows a consumable as an icon with a text, which is a count or, for kinds that make something
 * unlimited, a countdown. The overload for a consumable finds the icon, lets the sprite overload
 * fill the view and then adjusts the result.
 */
#include "client/world/hud/reward_item_view.h"

#include "client/framework/localization/formatting.h"
#include "client/level/data/game_data.h"
#include "core/board/config/consumable_type.h"

namespace Highfold {

bool RewardItemView::Init(const ConsumableBalance& consumable, bool isMainContainer) {
    const auto icon = Dunmere::Data::GameData::Get()->economyConfig.GetConsumableIcon(consumable.type);
    if (!icon) return false;
    Init(icon, consumable.amount);
    if (ConsumableType::MadeUnlimitedBy(consumable.type)) {
        // The amount counts minutes here: 30 becomes a countdown of half an hour, in place of the
        // plain number.
        m_amount->setText(Kesmar::Formatting::FormatInitialCountdownHMS(consumable.amount * Base::Minute));
    }
    if (isMainContainer) {
        if (consumable.type == ConsumableType::Stars) ShowAmount(false);
        transform()->parent()->setLocalScale({2.5f, 2.5f, 1});
    }
    return true;
}

void RewardItemView::Init(Ref<Engine::Sprite> sprite, std::int64_t amount) {
    m_icon->setSprite(sprite);
    m_amount->setText(std::to_string(amount));
    // Zero or less hides the number.
    ShowAmount(amount > 0);
}

void RewardItemView::ShowAmount(bool show) { m_amount->transform()->parent()->object()->setActive(show); }

} // namespace Highfold
