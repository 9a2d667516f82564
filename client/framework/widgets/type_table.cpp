/*
 * Gathers the component types of the widgets in one constant table, one entry for each class.
 */
#include "client/type_table.h"

#include "client/framework/widgets/animated_reward.h"
#include "client/framework/widgets/basic_button.h"
#include "client/framework/widgets/dropdown_workaround.h"
#include "client/framework/widgets/fps_counter.h"
#include "client/framework/widgets/image_animation.h"
#include "client/framework/widgets/ingame_bar.h"
#include "client/framework/widgets/layout_panels.h"
#include "client/framework/widgets/safe_area_adjust.h"
#include "client/framework/widgets/scroll_view_arrows.h"
#include "client/framework/widgets/scroll_view_culling.h"
#include "client/framework/widgets/sdf_header_in_out_fx.h"
#include "client/framework/widgets/snapping_scroll_rect.h"
#include "client/framework/widgets/ui_bar.h"
#include "client/framework/widgets/wheel_control.h"

// A new widget class needs its header above and an entry here. Entries are sorted by qualified
// name, which makes a duplicate or a gap easy to spot. Classes without fields, such as
// SnappingScrollRectIgnore, are listed too. A const object at namespace scope has internal linkage
// unless an earlier declaration makes it extern, so a new table of this kind needs such a
// declaration before its definition. Initialisers of globals elsewhere must not rely on the table,
// because the order between translation units is not fixed.
const Engine::Types frameworkWidgetsTypes = {
    Engine::type<AnimatedReward>(),
    Engine::type<DropdownWorkaround>(),
    Engine::type<Dunmere::BasicButton>(),
    Engine::type<Dunmere::BasicButtonMultiTouchManager>(),
    Engine::type<Highfold::ZRotator>(),
    Engine::type<IngameBar>(),
    Engine::type<Kesmar::AnimateOnStart>(),
    Engine::type<Kesmar::CullTarget>(),
    Engine::type<Kesmar::FPSCounter>(),
    Engine::type<Kesmar::ImageAnimation>(),
    Engine::type<Kesmar::ScrollViewCulling>(),
    Engine::type<Kesmar::TransformChildChangeDetector>(),
    Engine::type<Kesmar::UI::EmptyGraphic>(),
    Engine::type<Kesmar::UI::FPSCounterLabel>(),
    Engine::type<Kesmar::UI::LayoutFlowPanel>(),
    Engine::type<Kesmar::UI::MaxSizeLayoutElement>(),
    Engine::type<Kesmar::UI::SafeAreaAdjust>(),
    Engine::type<Kesmar::UI::ScrollViewArrows>(),
    Engine::type<Kesmar::UI::SnappingScrollRect>(),
    Engine::type<Kesmar::UI::SnappingScrollRectIgnore>(),
    Engine::type<Kesmar::UI::VerticalScrollList>(),
    Engine::type<SdfHeaderInOutFx>(),
    Engine::type<UIBar>(),
    Engine::type<WheelControl>(),
    Engine::type<WheelRotation>(),
};
