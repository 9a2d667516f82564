#pragma once

#include "core/board/model/game_component.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"

#include <cstdint>
#include <string_view>

namespace Core::GameShared {

enum class LayerType : int32_t;
class Cell;
class Grid;
class LayerInstance;

// Blinders hang in a chain from a root along one row or column. Any hit on the chain takes its free end.
// Kind, direction and sign of a blinder are read from the lower-case name of its layer type.
class Blinders {
public:
    enum class BlinderType : int32_t {
        None = 0,
        Normal = 1,
        Root = 2,
    };
    enum class Direction : int32_t {
        None = 0,
        Horizontal = 1,
        Vertical = 2,
    };
    enum class DirectionSign : int32_t {
        None = 0,
        Plus = 1,
        Minus = 2,
    };

    static BlinderType GetBlinderType(std::string_view name);
    static Direction GetBlinderDirection(std::string_view name);
    static DirectionSign GetBlinderDirectionSign(std::string_view name);
    static bool IsBlinder(std::string_view name);
    static Point DirectionToPoint(Direction direction);
    static Point DirectionToPoint(Direction direction, DirectionSign sign);
    static bool CanAttach(std::string_view neighborName, Direction direction, DirectionSign sign, BlinderType type);
    // The way in which the chain grows, away from its root.
    static Point BlinderTypeToPoint(std::string_view name);

    static bool CanAttachInEditor(const LayerInstance* neighbor, Direction direction, DirectionSign sign,
                                  BlinderType type);
    // None as direction or sign accepts any.
    static bool IsValidForAttachment(const LayerInstance* candidate, BlinderType attachTo, Direction direction,
                                     DirectionSign sign);
    // The side that the chain of a root grows to; none without a fitting neighbour.
    static DirectionSign ResolveInverseDirection(const Grid& grid, const Cell& rootCell, const Point& step,
                                                 Direction direction, BlinderType type);
    static void AttachBlindersToRoot(const Grid& grid, const Cell& rootCell, const Point& step, LayerInstance& root,
                                     Direction direction);
    // Rebuilds every chain on the row or column of the cell's blinder.
    static void ResetBlinderConnections(const Grid& grid, const Cell& cell);
    // Takes the free end off the chain that the layer belongs to.
    static void RemoveTail(const Grid& grid, const LayerInstance& hitBlinder);
    static LayerType GetEditorOverrideLayerType(const Grid& grid, const Cell& cell, LayerType type);
};

// A hit follows the reference of the layer that it meets: every piece refers to the root, the root to the tail,
// and the tail to nobody, so the tail takes it.
class BlinderComponent : public GameComponent {
public:
    void Init(GridObjectInstance* parent, Gamelogic* gamelogic) override;
    void Dispose(Gamelogic* gamelogic) override;
    void OnCreated(Gamelogic* gamelogic) override;
    void OnDamaged(Gamelogic* gamelogic) override;
    void EditorInit(Grid* grid) override;
    ComponentType GetComponentType() const override { return ComponentType::Blinder; }

    bool Root() const { return m_blinderType == Blinders::BlinderType::Root; }
    bool Taken() const { return m_rootReferenceId >= 0; }
    int32_t RootReference() const { return m_rootReferenceId; }
    void SetRootReference(int32_t rootId);

    void ResetBlindersConnections(const Grid& grid, const Cell& cell);
    // These act on a root only.
    void ClearAttachments();
    void Append(BlinderComponent& tail, const Grid& grid);
    void UpdateTailInAttachments(int32_t rootId, int32_t tailId, const Grid& grid);
    void CutTail(const Grid& grid);

    GenericList<int32_t> attachmentIds; // of a root, in the order of the chain; the last one is the tail

private:
    Blinders::BlinderType m_blinderType = Blinders::BlinderType::None;
    bool m_InPlayModeFlag = false; // references are only written in a running level
    int32_t m_rootReferenceId = -1;
};

} // namespace Core::GameShared
