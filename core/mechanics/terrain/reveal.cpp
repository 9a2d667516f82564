/*
 * Watches collected layers and destroys the layer of a hidden object once its whole area is
 * uncovered. Each RevealComponent joins the control's list in OnCreated and leaves it in Dispose
 * or when it is revealed. Every LayerCollected event, wherever on the grid it happened, tests the
 * whole list, so an object that nothing covers goes with the first such event.
 */
#include "core/mechanics/terrain/reveal.h"

#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

namespace {

bool HidesRevealable(LayerType type) {
    return type == LayerType::DoubleDust || type == LayerType::Dust || type == LayerType::Mud ||
           type == LayerType::DoubleMud;
}

} // namespace

RevealControl::RevealControl(Gamelogic& gamelogic) : m_gamelogic(gamelogic) {
    gamelogic.EventManager().RegisterEventCallback(GameEventType::LayerCollected, this);
}

void RevealControl::Dispose() {
    m_gamelogic.EventManager().UnregisterEventCallback(GameEventType::LayerCollected, this);
}

void RevealControl::RevealCreated(RevealComponent* reveal) {
    // A second entry for the same component would have its layer destroyed twice by one event.
    if (!m_revealComponents.Contains(reveal)) m_revealComponents.Add(reveal);
}

void RevealControl::RevealDisposed(RevealComponent* reveal) { m_revealComponents.Remove(reveal); }

void RevealControl::OnEvent(const GameEventManager::Event& event) {
    // The collected layer still lies in its cell.
    const LayerInstance& collected = *event.Get<LayerInstance*>();
    // The matches form a list of their own, because the loop below removes entries from the member
    // list.
    const GenericList<RevealComponent*> revealed =
        m_revealComponents.FindAll([&](const RevealComponent* reveal) { return IsRevealed(*reveal, collected); });
    if (revealed.IsEmpty()) return;

    m_gamelogic.GridActionHandler().GroupActions();
    for (RevealComponent* reveal : revealed) {
        // Removed before its layer is destroyed, so that an event raised by the destruction does
        // not find it again.
        m_revealComponents.Remove(reveal);
        m_gamelogic.GridControl().DestroyLayer(static_cast<LayerInstance*>(reveal->Parent()), true);
    }
    m_gamelogic.GridActionHandler().EndAction();
}

bool RevealControl::IsRevealed(const RevealComponent& reveal, const LayerInstance& collected) const {
    const GridObjectInstance& object = *reveal.Parent();
    const auto hides = [&](const LayerInstance* layer) {
        // The collected layer has to be left out: as it still lies in the cell, the last cover
        // would otherwise prevent the reveal it causes.
        return layer != &collected && HidesRevealable(layer->Type()) && !layer->Layer()->IsIgnored();
    };
    for (int32_t row = 0; row < object.Height(); ++row) {
        for (int32_t column = 0; column < object.Width(); ++column) {
            // The object's position is its top left cell, with rows running down: at X 2, Y 5, two
            // wide and three high, it spans x 2 to 3 and y 5 to 3. Positions without a cell hide
            // nothing.
            const Cell* cell = m_gamelogic.GridControl().Grid().Get(object.X() + column, object.Y() - row);
            if (cell && cell->Layers().FindIndex(hides) >= 0) return false;
        }
    }
    return true;
}

void RevealComponent::OnCreated(Gamelogic* gamelogic) {
    if (gamelogic) gamelogic->GridControl().RevealControl().RevealCreated(this);
}

void RevealComponent::Dispose(Gamelogic* gamelogic) {
    if (gamelogic) gamelogic->GridControl().RevealControl().RevealDisposed(this);
    GameComponent::Dispose(gamelogic);
}

} // namespace Core::GameShared
