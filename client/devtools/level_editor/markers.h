#pragma once

#include "client/devtools/level_editor/level_editor_level_data.h"
#include "client/framework/components/behaviour.h"
#include "engine/text/text_renderer.h"

#include <string>

namespace Dunmere {

// Shows from which tile group a cell of the editor's board draws.
class EditorTileGroup : public Kesmar::Behaviour {
public:
    void OnAwake() override { m_label->setEnabled(false); }

    void SetTileGroup(int group) {
        m_label->setText(std::to_string(group + 1));
        m_label->setEnabled(true);
    }

private:
    Ref<Engine::TextRenderer> m_label;

    BOOST_DESCRIBE_CLASS(EditorTileGroup, (Kesmar::Behaviour), (), (), (m_label))
};

namespace LevelEditor {

// A tile on the editor's board.
class LevelEditorTile : public Kesmar::Behaviour {
public:
    GroupedTileType tileType; // with all that it holds
    Point position;

private:
    BOOST_DESCRIBE_CLASS(LevelEditorTile, (Kesmar::Behaviour), (), (), ())
};

// A layer on the editor's board.
class LevelEditorLayer : public Kesmar::Behaviour {
public:
    LayerType layerType = LayerType::None;
    Point position;

private:
    BOOST_DESCRIBE_CLASS(LevelEditorLayer, (Kesmar::Behaviour), (), (), ())
};

// A piece of a belt on the editor's board.
class LevelEditorConveyor : public Kesmar::Behaviour {
public:
    using WarpDirection = LevelEditor::WarpDirection;

    LevelEditorLevelData::ConveyorBeltConfig conveyorBelt;
    int conveyorIndex = 0, flowIndex = 0;
    ConveyorBelt::FlowTile flowTile;
    WarpDirection warpIn = WarpDirection::None, warpOut = WarpDirection::None; // of the first and the last piece

private:
    BOOST_DESCRIBE_CLASS(LevelEditorConveyor, (Kesmar::Behaviour), (), (), ())
};

// A mark on a cell of the editor's board.
class Modifier : public Kesmar::Behaviour {
public:
    enum class Type : int { None = 0, RespawningTile = 1 };

    Point position;
    Type ModifierType = Type::None;

private:
    BOOST_DESCRIBE_CLASS(Modifier, (Kesmar::Behaviour), (), (), ())
};

} // namespace LevelEditor
} // namespace Dunmere
