/*
 * Ties a layer to the layer list of its cell: entering adds it, and leaving or either step of
 * disposal takes it out. A cell can hold several layers at once, and these hooks fire no events,
 * whatever the trigger argument says.
 */
#include "core/board/model/layer_instance.h"

#include "core/board/model/cell.h"
#include "core/board/runtime/enum_text.h"

namespace Core::GameShared {

LayerInstance::LayerInstance(const LayerInstance& other) : m_layer(other.m_layer) { CopyStateFrom(other); }

void LayerInstance::SetLayer(Gamelogic* gamelogic, const GameShared::Layer* layer) {
    SetGridObject(gamelogic, *layer);
    m_layer = layer;
    m_reference = -1;
}

void LayerInstance::Dispose(Gamelogic* gamelogic) {
    if (Cell()) m_cell->Layers().Remove(this);
    GridObjectInstance::Dispose(gamelogic);
}

void LayerInstance::OnLeaveCell(GameShared::Cell* cell, bool) { cell->Layers().Remove(this); }

void LayerInstance::OnEnterCell(GameShared::Cell* cell, bool) { cell->Layers().Add(this); }

void LayerInstance::OnBeforeDispose(Gamelogic* gamelogic) {
    GridObjectInstance::OnBeforeDispose(gamelogic);
    if (Cell()) m_cell->Layers().Remove(this);
}

// Reads the fields directly instead of through the accessors, so a gone object can still be
// printed in the checked build.
std::string LayerInstance::ToString() const {
    std::string text = "{LayerInstance [" + std::to_string(m_id) + "]";
    if (m_layer) text += ": " + EnumText(m_layer->Type());
    if (m_layer && m_cell) text += " @ " + m_cell->Position().ToString();
    return text + "}";
}

} // namespace Core::GameShared
