/*
 * Fills one form with the settings of the level, the board or the selected cell, and carries edits
 * back. `Turn`, `Select` and the `Forget` methods only clear the form; `Refresh` fills it again
 * for the current page. Most fields are bound to the level's own data, but the size and a cell's
 * overrides are edited in copies, which `FormChanged` writes back. It then fires `changed`, or
 * `resizeAsked` when the width or height differs.
 */
#include "client/devtools/level_editor/editor_settings.h"

#include "client/data/configuration/game_data.h"
#include "client/devtools/level_editor/board_painter.h"
#include "client/devtools/level_editor/editor_buttons.h"
#include "client/devtools/level_editor/names.h"
#include "client/devtools/level_editor/record_form.h"
#include "engine/interface/scroll_view.h"

namespace Dunmere::LevelEditor {

using Core::GameShared::Override;
using Core::GameShared::OverrideField;

static int FindOverride(const GenericList<Override>& overrides, Point cell) {
    return overrides.FindIndex([cell](const Override& entry) { return Point(entry.x, entry.y) == cell; });
}

// Returns a copy, empty if the cell has no entry, so that looking at a cell adds nothing to the
// level.
static GenericList<OverrideField> OverridesAt(const GenericList<Override>& overrides, Point cell) {
    const int index = FindOverride(overrides, cell);
    return index >= 0 ? overrides[index].fields : GenericList<OverrideField>();
}

// The old entry goes first, so a cell keeps a single one, and clearing all fields leaves none. An
// edited entry moves to the end of the list.
static void SetOverridesAt(GenericList<Override>& overrides, Point cell, const GenericList<OverrideField>& fields) {
    if (const int index = FindOverride(overrides, cell); index >= 0) overrides.RemoveAt(index);
    if (!fields.IsEmpty()) overrides.Add({cell.x, cell.y, fields});
}

void EditorSettings::wake() {
    m_form->changed.add(Base::Callback<void()>::of<&EditorSettings::FormChanged>(this));
    // The index of a tab is cast to `Page`, so the scene must list the tabs in the order of the
    // enum.
    for (std::size_t i = 0; i < m_tabs.size(); ++i) m_tabs[i]->click.add([this, i] { Turn(Page(i)); });
}

void EditorSettings::Forget() { m_form->Clear(); }

void EditorSettings::ForgetBoard() {
    if (m_page != Page::Level) Forget();
}

void EditorSettings::Turn(Page page) {
    // Only a real change of page resets the scrolling; another cell on the same page keeps the
    // place.
    if (std::exchange(m_page, page) != page) m_scrollView->setNormalisedPosition(Engine::Axis::Vertical, 1);
    Forget();
}

// Without a cell the page stays as it is, but the form is cleared all the same.
void EditorSettings::Select(std::optional<Point> cell) {
    m_cell = cell;
    Turn(cell ? Page::Cell : m_page);
}

void EditorSettings::Refresh(int board, bool isRefill) {
    // The board and the refill flag are stored only together with a filling, so `FormChanged`
    // writes to the board that the fields were made for.
    if (!m_form->NeedsFilling()) return;
    m_board = board;
    m_isRefill = isRefill;
    for (std::size_t i = 0; i < m_tabs.size(); ++i) ShowChosen(m_tabs[i], Page(i) == m_page);

    LevelEditorLevelData& level = *m_grid->GetLevelData();
    auto& refill = level.subGrids[board].cascade;
    m_form->BeginFilling(&level);
    if (m_page == Page::Level) {
        FillLevel(level);
    } else if (m_page == Page::Board) {
        FillBoard(level.subGrids[board]);
    } else if (m_cell && !isRefill) {
        FillCell(level, *m_cell);
    } else if (m_cell && m_cell->x < refill.Count()) {
        // In the refill only the column of the selection counts: x = 3 is entry 3 of the cascade,
        // shown as place 4.
        m_form->AddHeading("Place " + std::to_string(m_cell->x + 1) + " of the refill");
        m_form->Add("tile", refill[m_cell->x]);
    } else {
        m_form->AddNote("Take the Select tool and click a cell.");
    }
}

void EditorSettings::FillLevel(LevelEditorLevelData& level) {
    // Edited as a copy, because the level's grid must keep its old size until the resize is
    // carried out.
    m_size = level.grid;
    m_form->AddHeading("Size");
    m_form->AddFields(m_size);
    m_form->AddHeading("Rules");
    m_form->AddFields(level.config);
    m_form->Add("tuningSessions", level.tuningSessions);

    // Pads a list that is too short with false up to the index. The callback keeps a reference to
    // the list inside the level, so the form must be cleared before that level goes away.
    const auto addFlag = [this](GenericList<bool>& flags, int index, const std::string& id) {
        while (flags.Count() <= index) flags.Add(false);
        m_form->AddFlag(id, BoosterName(id), flags[index], [&flags, index](bool isOn) { flags[index] = isOn; });
    };
    m_form->AddHeading("A test play gets");
    const auto rules = Data::GameData::Get()->GetStaticConfiguration();
    for (int i = 0; i < rules->preGameBoosters.Count(); ++i)
        addFlag(level.preGameBoosters, i, rules->preGameBoosters[i].id);
    const auto economy = Data::GameData::Get()->GetEconomyConfiguration();
    const auto& collectibles = economy->metaCollectibleSpawnConfigs;
    for (int i = 0; i < collectibles.Count(); ++i) addFlag(level.metaCollectibles, i, collectibles[i].type);
}

void EditorSettings::FillBoard(LevelEditorLevelData::SubGrid& board) {
    m_form->AddHeading("Board " + std::to_string(board.number));
    m_form->Add("expansionAreas", board.expansionAreas);
    m_form->Add("conveyorBelts", board.conveyorBeltConfigs);
    m_form->Add("forcedMoves", board.forcedMoves);
    m_form->AddHeading("Gone before the next board comes");
    m_form->Add("goalTiles", board.multiGridTiles);
    m_form->Add("goalLayers", board.multiGridLayers);
    m_form->AddHeading("Spawner group of each column");
    m_form->Add("spawners", board.grid->spawners);
}

void EditorSettings::FillCell(LevelEditorLevelData& level, Point cell) {
    LevelEditorLevelData::SubGrid& board = level.subGrids[m_board];
    m_tileOverrides = OverridesAt(board.grid->tileOverrides, cell);
    m_componentOverrides = OverridesAt(board.grid->componentOverrides, cell);
    m_form->AddHeading("Cell " + cell.ToString());
    m_form->Add("tile", board.grid->tiles[level.grid.ToIndex(cell)]);
    m_form->Add("layers", board.grid->layers[level.grid.ToIndex(cell)]);
    m_form->Add("tileOverrides", m_tileOverrides);
    m_form->Add("componentOverrides", m_componentOverrides);
    // A negative index means that no belt crosses the cell.
    if (const int belt = BoardPainter(level, m_board).FindBelt(cell); belt >= 0) {
        m_form->AddHeading("Belt " + std::to_string(belt + 1));
        m_form->AddFields(board.conveyorBeltConfigs[belt]);
    }
}

void EditorSettings::FormChanged() {
    LevelEditorLevelData& level = *m_grid->GetLevelData();
    if (m_page == Page::Level) {
        if (m_size.width != level.grid.width || m_size.height != level.grid.height) {
            // The form is cleared before the resize, as its fields refer to data of the old size.
            // `changed` does not fire on this path.
            Forget();
            return resizeAsked.fire(m_size.width, m_size.height);
        }
        level.grid = m_size;
    } else if (m_page == Page::Cell && !m_isRefill) {
        LevelEditorLevelData::GridLayout& layout = *level.subGrids[m_board].grid;
        // `m_cell` has a value here: without one, `Refresh` puts only a note on this page, with no
        // field to edit.
        SetOverridesAt(layout.tileOverrides, *m_cell, m_tileOverrides);
        SetOverridesAt(layout.componentOverrides, *m_cell, m_componentOverrides);
    }
    changed.fire();
}

} // namespace Dunmere::LevelEditor
