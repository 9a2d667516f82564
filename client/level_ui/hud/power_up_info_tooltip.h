/*
 * Fills the tooltip's tags from the data of one power-up: the icon comes from the data object
 * itself, while name and description are looked up by its type. The data must not be null, as it
 * is used unchecked.
 */
#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "client/level_ui/inventory/power_up_data.h"

namespace Dunmere {

// Says what the aimed power-up does.
class PowerUpInfoTooltip : public Kesmar::UI::UIView {
public:
    void SetPowerUp(Ref<Data::PowerUpData> data) {
        SetTagContent("icon", data->Icon());
        SetTagContent("name", Data::PowerUpData::GetLocalizationName(data->Type()));
        SetTagContent("description", Data::PowerUpData::GetLocalizationDescription(data->Type()));
    }

private:
    BOOST_DESCRIBE_CLASS(PowerUpInfoTooltip, (Kesmar::UI::UIView), (), (), ())
};

} // namespace Dunmere
