#pragma once

#include "client/common.h"
#include "client/framework/input/pan_and_zoom.h"
#include "client/framework/views/ui_view.h"

namespace Dunmere {

// The map of the world.
// TODO(first version): no locations are on it yet.
class MapView : public Kesmar::UI::UIView {
public:
    void SetZoomedOut() { m_panAndZoom->SetZoom(1); }

private:
    Ref<Kesmar::Camera::PanAndZoom> m_panAndZoom;

    BOOST_DESCRIBE_CLASS(MapView, (Kesmar::UI::UIView), (), (), (m_panAndZoom))
};

} // namespace Dunmere
