#include "core/rules/turns/cascader.h"

#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

namespace {

constexpr int32_t MaxPasses = 101;
constexpr int32_t None = -1;

} // namespace

Cascader::Cascader(Gamelogic& gamelogic, Grid& grid, GridObjectFactory& factory, INewTilePicker& newTilePicker)
    : m_gamelogic(gamelogic), m_grid(grid), m_factory(factory), m_newTilePicker(newTilePicker), m_width(grid.Width()),
      m_height(grid.Height()), m_places(GenericList<Place>::Filled(m_width * m_height, {})),
      m_emptyCounts(GenericList<int32_t>::Filled(m_width, 0)) {}

// A new tile that gets no type leaves its cell again, which the next pass fills.
void Cascader::Cascade() {
    for (int32_t pass = 0; pass < MaxPasses; ++pass) {
        ReadBoard();
        while (CascadeStep()) {
        }
        const bool isComplete = CreateNewTiles();
        CallActionHandler();
        if (isComplete) return;
    }
    throw Exception("Cascade failed to create new tiles");
}

void Cascader::ReadBoard() {
    for (int32_t& count : m_emptyCounts) count = 0;
    for (int32_t i = 0; i < m_places.Count(); ++i) {
        Cell* cell = m_grid.Get(i);
        const Content content = ReadContent(*cell);
        m_places[i] = {.cell = cell, .content = content};
        if (content == Content::Empty) ++m_emptyCounts[i % m_width];
    }
    m_currentCascadeStep = 0;
    m_newTiles.Clear();
    m_movements.Clear();
    m_steps.Clear();
}

Cascader::Content Cascader::ReadContent(const Cell& cell) const {
    if (cell.IsCascadeSource()) return Content::Source;
    if (!cell.Exists()) return cell.IsPassThrough() ? Content::Gap : Content::Wall;
    if (!cell.Tile()) return Content::Empty;
    const TileInstance* tile = m_grid.ResolveTile(cell.Tile());
    if (tile && tile->Tile()->BlocksCascade()) return Content::Blocking;
    return tile && tile->Tile()->CanCascade() ? Content::Falling : Content::Passive;
}

// Answers whether anything moved. Slides come after all straight falls, because they only help where those end.
bool Cascader::CascadeStep() {
    ++m_currentCascadeStep;
    bool hasMoved = false;
    for (int32_t x = 0; x < m_width; ++x) hasMoved |= LinearCascadeSegment(x, 0);
    for (int32_t x = 0; x < m_width; ++x) hasMoved |= SidewaysCascadeLane(x, 0);
    if (hasMoved) m_steps.Add({m_newTiles.Count(), m_movements.Count()});
    return hasMoved;
}

// Straight down: every tile falls one row, because the walk goes up and an empty cell holds back what is above it.
bool Cascader::LinearCascadeSegment(int32_t x, int32_t fromY) {
    if (m_emptyCounts[x] == 0) return false;
    int32_t y = fromY;
    while (y < m_height && At(x, y).content != Content::Empty) ++y; // nobody asks about the places below
    bool hasMoved = false;
    for (; y < m_height; ++y) {
        Place& place = At(x, y);
        place.isLinearDone = IsLinearCascadeDone(x, y, false);
        if (place.content == Content::Empty) hasMoved |= FillFromAbove(x, y);
    }
    return hasMoved;
}

bool Cascader::FillFromAbove(int32_t x, int32_t y) {
    int32_t sourceY = y; // where a new tile would come in
    int32_t aboveY = y + 1;
    bool hasCrossedGap = false;
    for (; aboveY < m_height && At(x, aboveY).content != Content::Source; ++aboveY) {
        Place& above = At(x, aboveY);
        if (above.content == Content::Gap) {
            hasCrossedGap = true;
        } else if (above.content == Content::Passive) {
            sourceY = aboveY;
        } else {
            // A rescue item leaves the board through the gap, not into the cells below it.
            if (above.content != Content::Falling || (hasCrossedGap && above.cell->Tile()->IsRescuable())) return false;
            Move(above, At(x, y));
            return true;
        }
    }
    const bool isBelowSource = aboveY < m_height;
    if (!m_factory.CanCascadeFromCell(*At(x, isBelowSource ? aboveY - 1 : sourceY).cell)) return false;

    TileInstance* tile = m_factory.CreatePlaceholderTile();
    m_newTiles.Add({tile, At(x, sourceY).cell});
    m_movements.Add({tile, At(x, y).cell, std::nullopt});
    Enter(At(x, y), tile);
    --m_emptyCounts[x];
    return true;
}

void Cascader::Move(Place& from, Place& to) {
    TileInstance* tile = from.cell->Tile();
    m_movements.Add({tile, to.cell, m_gamelogic.GridControl().CheckEdgeCrossing(tile, from.cell, to.cell, false)});
    from.cell->SetTile(nullptr);
    from.content = Content::Empty;
    Enter(to, tile);
}

// Without any event or hook: those come with the report.
void Cascader::Enter(Place& place, TileInstance* tile) {
    place.cell->SetTile(tile);
    tile->ResetCell(place.cell);
    place.content = Content::Falling;
    place.arrivalStep = m_currentCascadeStep;
}

// Whether nothing falls any more from this place upwards. A tile that wants to leave its column must not be able to
// fall there either.
bool Cascader::IsLinearCascadeDone(int32_t x, int32_t y, bool isLaneChanger) {
    bool hasEmptyCell = false;
    for (int32_t aboveY = y; aboveY < m_height; ++aboveY) {
        const Place& above = At(x, aboveY);
        if (above.content == Content::Falling && (hasEmptyCell || above.arrivalStep == m_currentCascadeStep))
            return false;
        if (above.content == Content::Source) return !hasEmptyCell;
        if (above.content == Content::Blocking || above.content == Content::Wall) break;
        hasEmptyCell |= above.content == Content::Empty;
    }
    if (!isLaneChanger) return true;
    for (int32_t belowY = y - 1; belowY >= 0; --belowY) {
        const Content below = At(x, belowY).content;
        if (below == Content::Empty) return false;
        if (StopsFall(below)) return true;
    }
    return true;
}

// Diagonally out of a neighbouring column into cells that something closes above. Each closed stretch of a column gets
// one tile a step.
bool Cascader::SidewaysCascadeLane(int32_t x, int32_t fromY) {
    if (m_emptyCounts[x] == 0) return false;
    bool hasMoved = false;
    for (int32_t y = fromY; y < m_height; ++y) {
        if (At(x, y).content != Content::Empty) continue;
        const int32_t blockerY = GetBlockerAbove(x, y);
        if (blockerY == None) break;
        const int32_t leftY = GetLaneChanger(x - 1, blockerY, y);
        const int32_t rightY = GetLaneChanger(x + 1, blockerY, y);
        if (leftY != None && leftY >= rightY)
            hasMoved |= Slide(x, y, x - 1, leftY);
        else if (rightY != None)
            hasMoved |= Slide(x, y, x + 1, rightY);
        y = blockerY;
    }
    return hasMoved;
}

int32_t Cascader::GetBlockerAbove(int32_t x, int32_t y) {
    int32_t topCellY = None;
    for (int32_t aboveY = y + 1; aboveY < m_height; ++aboveY) {
        const Content above = At(x, aboveY).content;
        if (StopsFall(above)) return aboveY;
        if (above != Content::Gap) topCellY = aboveY;
    }
    // A column that is open to its spawner fills by itself.
    return topCellY == None || m_factory.CanCascadeFromCell(*At(x, topCellY).cell) ? None : topCellY;
}

int32_t Cascader::GetLaneChanger(int32_t x, int32_t blockerY, int32_t y) {
    if (x < 0 || x >= m_width) return None;
    for (int32_t laneY = blockerY; laneY > y; --laneY)
        if (At(x, laneY).content == Content::Falling && IsLinearCascadeDone(x, laneY, true)) return laneY;
    return None;
}

bool Cascader::Slide(int32_t x, int32_t y, int32_t laneX, int32_t laneY) {
    const int32_t targetY = FindCascadeTargetBelow(x, laneY - 1);
    if (targetY == None || !At(x, targetY).isLinearDone) return false;
    Move(At(laneX, laneY), At(x, targetY));
    --m_emptyCounts[x];
    ++m_emptyCounts[laneX];
    for (int32_t i = y; i < m_height; ++i) At(x, i).isLinearDone = false;
    for (int32_t i = laneY; i < m_height; ++i) At(laneX, i).isLinearDone = false;
    if (!LinearCascadeSegment(laneX, laneY)) SidewaysCascadeLane(laneX, laneY);
    return true;
}

int32_t Cascader::FindCascadeTargetBelow(int32_t x, int32_t y) {
    for (; y >= 0; --y) {
        const Place& place = At(x, y);
        if (place.content == Content::Empty) return y;
        if (StopsFall(place.content) || (place.content != Content::Gap && !place.isLinearDone)) return None;
    }
    return None;
}

// False when a tile got no type. It leaves the board, and nobody hears of it.
bool Cascader::CreateNewTiles() {
    if (m_newTiles.IsEmpty()) return true;
    m_newTileCells.Clear();
    m_newTileSources.Clear();
    for (const NewTile& newTile : m_newTiles) {
        m_newTileCells.Add(newTile.tile->Cell());
        m_newTileSources.Add(newTile.source);
    }
    m_newTilePicker.GetNewTileTypes(m_newTileCells, m_newTileSources, SpawnType::Cascade, m_newTileTypes);

    bool isComplete = true;
    for (int32_t i = 0; i < m_newTiles.Count(); ++i) {
        const INewTilePicker::Descriptor& type = m_newTileTypes[i];
        if (type && type->type != TileType::None) {
            m_factory.FinalizePlaceholderTile(m_newTiles[i].tile, type);
        } else {
            m_factory.DisposeTile(m_newTiles[i].tile, false);
            isComplete = false;
        }
    }
    return isComplete;
}

// Plays the fall once more, now with events. In between, cells hold what the fall left there in the end.
void Cascader::CallActionHandler() {
    if (m_steps.IsEmpty()) return;
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    report.CascadeStarted();
    int32_t newTile = 0;
    int32_t movement = 0;
    for (const Step& step : m_steps) {
        report.CascadeStep();
        for (; newTile < step.newTiles; ++newTile) ReportNewTile(m_newTiles[newTile]);
        for (; movement < step.movements; ++movement) ReportMovement(movement);
        report.EndAction();
    }
    report.EndAction();
    report.CascadeEnded();
}

void Cascader::ReportNewTile(const NewTile& newTile) {
    if (newTile.tile->Id() < 0) return;
    m_gamelogic.GridControl().TileCreated(newTile.tile, newTile.source->Position() + Point(0, 1));
    newTile.tile->MoveTo(nullptr);
}

void Cascader::ReportMovement(int32_t index) {
    const CascadeStepMovement movement = m_movements[index];
    if (!movement.tile || movement.tile->Id() < 0) return;
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    report.TileCascaded(movement.tile->Id(), movement.cell->Position());
    report.EndAction();
    movement.tile->MoveTo(movement.cell);
    if (movement.edgeCrossing)
        m_gamelogic.EventManager().FireWithParameter(GameEventType::TileCrossedEdge, &*movement.edgeCrossing);
    // What was inside a tile falls on in its place.
    TileInstance* arrived = movement.cell->Tile();
    if (arrived != movement.tile) ReplaceCascadingTile(index + 1, movement.tile, arrived);
}

void Cascader::ReplaceCascadingTile(int32_t fromIndex, TileInstance* tile, TileInstance* replacement) {
    for (int32_t i = fromIndex; i < m_movements.Count(); ++i) {
        CascadeStepMovement& movement = m_movements[i];
        if (movement.tile != tile) continue;
        movement.tile = replacement;
        if (movement.edgeCrossing) movement.edgeCrossing->instance = replacement;
    }
}

} // namespace Core::GameShared
