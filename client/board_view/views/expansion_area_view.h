#pragma once

#include "client/board_view/views/element_view.h"
#include "core/board/generic_list.h"
#include "core/rules/objective.h"

#include <vector>

namespace Dunmere {

class HudObjectiveItem;

// Covers one cell of an area that is still hidden. It shows neither border nor objectives yet.
class ExpansionAreaView : public ElementView {
public:
    void SetExpansionArea(Engine::Ref<Dunmere::GridView>, const std::vector<Core::GameShared::Point>& /*area*/,
                          const Core::GameShared::GenericList<Core::GameShared::Objective>&,
                          Core::GameShared::Point /*thisPoint*/) {}
    Engine::Ref<HudObjectiveItem> GetObjectiveItem(Core::GameShared::ObjectiveType) const { return nullptr; }

private:
    BOOST_DESCRIBE_CLASS(ExpansionAreaView, (ElementView), (), (), ())
};

} // namespace Dunmere
