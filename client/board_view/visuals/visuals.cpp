/*
 * Supplies defaults for the hooks of a visual, so that a subclass overrides just those it reacts
 * to: `Init` keeps what it is handed, `Dispose` stops the object's coroutines, and the tasks end
 * without waiting for anything.
 */
#include "client/board_view/visuals/visuals.h"

#include "client/framework/tasks/coroutine_extensions.h"

namespace Dunmere {

void Visuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    m_view = view;
    m_visualsRoot = visualsRoot;
    m_isOverlay = isOverlay;
    // Comes last because it is virtual: an override already finds the three fields above set for
    // the new use.
    SetVisible(true);
}

void Visuals::Dispose(bool) { Kesmar::StopAllCoroutines(object()); }

Task Visuals::CoCreated() { co_return; }
Task Visuals::CoStartGlow() { co_return; }
Task Visuals::CoStopGlow() { co_return; }
Task Visuals::CoMatched(int) { co_return; }
Task Visuals::CoDamaged(int, MatchGroup) { co_return; }
Task Visuals::CoCollected() { co_return; }
Task Visuals::CoActivated(BoosterCombinations, bool) { co_return; }
Task Visuals::CoSuggest(std::optional<Point>) { co_return; }
Task Visuals::CoReplaced() { co_return; }
Task Visuals::CoStoppedSpinning() { co_return; }
Task Visuals::CoCascaded() { co_return; }
Task Visuals::CoConsumedObject(int) { co_return; }
Task Visuals::CoCharged() { co_return; }
Task Visuals::CoDetected() { co_return; }

} // namespace Dunmere
