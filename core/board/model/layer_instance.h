#pragma once

#include "core/board/model/grid_object.h"
#include "core/board/model/grid_object_instance.h"

#include <string>

namespace Core::GameShared {

// A layer in a cell, or the piece of a larger one.
class LayerInstance final : public GridObjectInstance {
public:
    LayerInstance() = default;
    // For a board that is only looked at: in no cell, without components.
    explicit LayerInstance(const LayerInstance& other);

    void SetLayer(Gamelogic* gamelogic, const GameShared::Layer* layer);
    // For a covered part of a larger layer, the type of the whole.
    const GameShared::Layer* Layer() const { return Alive(m_layer); }
    LayerType Type() const { return Layer()->Type(); }

    void Dispose(Gamelogic* gamelogic) override;
    void OnLeaveCell(GameShared::Cell* cell, bool triggerEvents) override;
    void OnEnterCell(GameShared::Cell* cell, bool triggerEvents) override;
    void OnBeforeDispose(Gamelogic* gamelogic) override;

    std::string ToString() const;

private:
    const GameShared::Layer* m_layer = nullptr;
};

} // namespace Core::GameShared
