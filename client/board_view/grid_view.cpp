/*
 * Sets up the board, fits it to the screen and keeps the lookups from cells and areas to their
 * views. After the start, either the signal or the finished login leads to GamelogicInitialized,
 * which takes the manager and reads the rules. Resize stores the size and the camera's rest
 * position, fits the board and turns on the late updates that fit it again when the screen
 * changes. The index by cell is keyed with the grid's width, so the width has to be set before
 * elements are entered.
 */
#include "client/board_view/grid_view.h"

#include "client/board_view/views/cell_view.h"
#include "client/board_view/views/expansion_area_view.h"
#include "client/board_view/views/grid_object_view.h"
#include "client/framework/platform/screen_utils.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/views/ui_view.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/level_ui/hud/moves_bar.h"
#include "client/level_ui/hud/score_label.h"
#include "client/online/startup/player_login_system.h"
#include "client/playback/game_action_handler.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/static_configuration.h"
#include "engine/drawing/scene/camera.h"

#include <algorithm>
#include <cmath>

// Layout, places and registries.

namespace Dunmere {

namespace Ingame = GameEvents::Ingame;

void GridView::OnStart() {
    Behaviour::OnStart();
    Signals::Register<Ingame::GamelogicInitialized, &GridView::GamelogicInitialized>(this);
    Dunmere::PlayerLoginSystem::WhenFinished(Base::Callback<void()>::of<&GridView::PlayerLoggedIn>(this));
}

void GridView::PlayerLoggedIn() {
    const auto manager = GameScene::Instance()->GameStateManager();
    if (manager->Initialized()) GamelogicInitialized(manager); // the scene's root has started before
    m_hudObjectiveList = Dunmere::HudObjectiveList::Instance();
    m_movesBar = Engine::find<Dunmere::MovesBar>();
    m_scoreLabel = Engine::find<Dunmere::ScoreLabel>();
    InitGoalHighlight();
}

void GridView::OnDestroy() {
    ResetGoalHighlight();
    Behaviour::OnDestroy(); // signals forget listeners that are gone
}

void GridView::GamelogicInitialized(Ref<GameStateManager> gameStateManager) {
    m_gameStateManager = gameStateManager;
    m_slideOffset = 0;
    Signals::Register<Ingame::RunActionsEnded, &GridView::RunActionsEnded>(this);
    Signals::Register<Ingame::LevelCompleted, &GridView::LevelCompleted>(this);
    Signals::Register<Ingame::BoosterBlockerViewUpdated, &GridView::BoosterBlockerViewUpdated>(this);

    UseRules(gameStateManager->StaticConfiguration());
}

// Sets no manager and registers no signals, so LevelConfig, which reads through the manager,
// cannot be used after this alone. The scale stays as it was, as nothing is fitted to the screen.
void GridView::InitForEditor(const StaticConfiguration& rules, int width, int height) {
    UseRules(rules);
    m_gridParent = transform();
    m_gridWidth = width;
    m_gridHeight = height;
}

void GridView::UseRules(const StaticConfiguration& rules) {
    m_tileConfigs.clear();
    // The maps point at the rules' own entries, so these must neither move nor go while the maps
    // are in use. If a type is listed twice, emplace keeps the first.
    for (const auto& config : rules.tiles) m_tileConfigs.emplace(config.type, &config);
    m_layerConfigs.clear();
    for (const auto& config : rules.layers) m_layerConfigs.emplace(config.type, &config);
    m_useScoreObjectives = rules.scoring.useScoreObjectives;
    // The multipliers are used as scores here, rounded to whole numbers with halves away from
    // zero: 2.5 becomes 3.
    m_minScaleScore = std::llround(m_scoreConfig.scoreMinScaleMultiplier);
    m_maxScaleScore = std::llround(m_scoreConfig.scoreMaxScaleMultiplier);
}

void GridView::RunActionsEnded() {
    StopLevelCompletedFx();
    // Unlocking is silent; OnTileLocked reports only the locking.
    m_lockedTiles.clear();
}

void GridView::BoosterBlockerViewUpdated(Ref<BoosterBlockerView> view, bool enabled) {
    auto& views = m_boosterBlockerViews;
    if (!enabled) {
        // A view reported as enabled twice is still listed once, and disabling one that is not
        // listed changes nothing.
        std::erase(views, view);
    } else if (std::find(views.begin(), views.end(), view) == views.end()) {
        views.push_back(view);
    }
}

void GridView::Resize(int width, int height, bool isSliding) {
    m_gridWidth = width;
    m_gridHeight = height;
    m_isSliding = isSliding;
    m_cameraObject = Engine::Camera::main()->object();
    // Later slides are measured from this place, so the camera must be at rest when Resize is
    // called.
    m_cameraOriginalPosition = m_cameraObject->transform()->localPosition();
    // Halfway between the middles of the first and the last cell: 9 by 8 cells of size 1 give (4,
    // 3.5). FitToScreen needs this, so it comes after.
    m_centerPosition = PointToPosition(width - 1, height - 1) * 0.5f;
    FitToScreen();
    RegisterLateUpdate();
}

// Not during the playback, which may be sliding the camera to a place that depends on the scale.
void GridView::OnLateUpdate() {
    // The fitted size stays the old one while the playback is busy, so a change of the screen in
    // that time is only put off until a later frame.
    if (Engine::Screen::size() == m_fittedScreenSize || GameScene::Instance()->GameActionHandler()->IsBusy()) return;
    const float scaleBefore = m_gridScale;
    FitToScreen();
    const Vector3 slid = m_cameraObject->transform()->localPosition() - m_cameraOriginalPosition;
    // The slide is a distance on the scaled board and has to change with it: 4 units at scale 1
    // become 3 at scale 0.75, which shows the same rows.
    m_cameraObject->transform()->setLocalPosition(m_cameraOriginalPosition + slid * (m_gridScale / scaleBefore));
}

// What a board may take up between the bars before it shrinks, as a part of the screen.
static constexpr float WidthOnNarrowScreen = 0.64f;

void GridView::FitToScreen() {
    m_fittedScreenSize = Engine::Screen::size();
    const int height = m_gridHeight;
    m_gridScale = m_scalingConfig.baseGridScale;
    // With limits of 7 and 9, a board of 5 rows is scaled by 7/5 = 1.4 and one of 12 rows by 9/12
    // = 0.75, so both end up as high as a board at the limit. The height must be above 0.
    if (height < m_scalingConfig.minUnscaledSize) {
        m_gridScale *= float(m_scalingConfig.minUnscaledSize) / float(height);
    } else if (height > m_scalingConfig.maxUnscaledSize) {
        m_gridScale *= float(m_scalingConfig.maxUnscaledSize) / float(height);
    }

    const auto& sizes = m_slideDimmingSizes;
    const auto fitting =
        std::find_if(sizes.begin(), sizes.end(), [height](const auto& size) { return size.gridHeight == height; });
    // A height that is not listed takes the first entry. The list must not be empty, or at()
    // throws.
    float dimmingSize = (fitting != sizes.end() ? *fitting : sizes.at(0)).dimmingSize;

    // On a screen that is less long than the reference, a board shrinks at most with the screen's width.
    const auto background = GameScene::Instance()->LevelBackgroundView();
    const float aspect = ScreenUtils::AspectRatioCorrectionX();
    if (aspect < 1) {
        const float screenWidth = 2 * Engine::Camera::main()->orthographicSize * ScreenUtils::AspectRatio();
        const float room = WidthOnNarrowScreen * screenWidth;
        // With room for 6.4 units, a board 8 wide shrinks to 0.8, but to no less than the aspect:
        // at 0.9 it stays at 0.9. The branch keeps the aspect below 1, as clamp needs a lower
        // bound that is not above the upper one.
        const float shrinking = std::clamp(room / (float(m_gridWidth) * m_cellSize * m_gridScale), aspect, 1.f);
        m_gridScale *= shrinking;
        // The size counts as a margin on both sides, and the open middle shrinks with the board.
        // At 0.1 and a shrinking of 0.8, the middle goes from 0.8 to 0.64 and the margin to 0.18.
        dimmingSize = (1 - shrinking * (1 - 2 * dimmingSize)) * 0.5f;
        if (background) background->SetTagContent("dimmingBlur", shrinking * 0.01f);
    }
    if (background) background->SetTagContent("dimmingSize", dimmingSize);

    // An object's own scale does not apply to its local position, so the offset is scaled by hand
    // to bring the middle of the board to the parent's origin.
    transform()->setLocalPosition(-m_centerPosition * m_gridScale);
    transform()->setLocalScale({m_gridScale, m_gridScale, 1});
}

Vector3 GridView::VisibleCenter() const {
    // In the board's own units, before scaling: at an offset of 3 rows and a cell size of 1 the
    // middle lies 3 higher.
    return m_centerPosition + Vector3(0, m_isSliding ? m_cellSize * float(m_slideOffset) : 0);
}

const LevelConfiguration& GridView::LevelConfig() const { return m_gameStateManager->LevelConfiguration(); }

int GridView::GetSortingOrder(const GridObjectView& view) {
    return GetSortingOrder(view.Position().x, view.Position().y);
}

void GridView::UpdateSortingOrder(GridObjectView& view) { view.SetSortingOrder(0); }

// The result refers into the index itself, so a caller that moves or removes elements while
// walking over it should copy it first. An unknown cell gives a shared empty list.
const std::vector<Ref<ElementView>>& GridView::ElementsAt(int x, int y) const {
    static const std::vector<Ref<ElementView>> none;
    const auto found = m_elementsByCell.find(PointToCellIndex(x, y));
    return found != m_elementsByCell.end() ? found->second : none;
}

// An old position of none enters a view, a new one of none takes it out. Points beside the columns
// or below row 0 share the index -1; with 9 columns, (2, 3) has 29.
void GridView::ElementMoved(Ref<ElementView> view, std::optional<Point> oldPosition, std::optional<Point> newPosition) {
    if (oldPosition) {
        const auto from = m_elementsByCell.find(PointToCellIndex(*oldPosition));
        if (from != m_elementsByCell.end()) std::erase(from->second, view);
    }
    if (newPosition) {
        auto& to = m_elementsByCell[PointToCellIndex(*newPosition)];
        // Guards against a second entry when a view is reported at the same cell again without an
        // old position.
        if (std::find(to.begin(), to.end(), view) == to.end()) to.push_back(view);
    }
    // Fired last, so listeners that look up the cells already find the view at its new place.
    OnElementViewMoved.fire(view, oldPosition, newPosition);
}

Ref<CellView> GridView::GetCellView(int x, int y) const {
    const auto found = m_cells.find(PointToCellIndex(x, y));
    return found != m_cells.end() ? found->second : nullptr;
}

// Compares the shared pointers, not what the areas contain: an equal copy of an area is not found.
// The result points into the registry and holds only until areas are added or removed.
const std::vector<Ref<ExpansionAreaView>>* GridView::GetExpansionAreaViews(const ExpansionArea& area) const {
    for (const auto& [key, views] : m_expansionAreaViews) {
        if (key == area) return &views;
    }
    return nullptr;
}

const std::vector<Ref<ExpansionAreaView>>* GridView::GetExpansionAreaViews(int x, int y) const {
    for (const auto& [area, views] : m_expansionAreaViews) {
        const bool covers =
            std::any_of(views.begin(), views.end(), [&](const auto& view) { return view->Position() == Point(x, y); });
        if (covers) return &views;
    }
    return nullptr;
}

Ref<HudObjectiveItem> GridView::GetObjectiveItem(ObjectiveType type) const {
    if (const auto item = m_hudObjectiveList ? m_hudObjectiveList->GetObjectiveItem(type) : nullptr) return item;
    for (const auto& [area, views] : m_expansionAreaViews) {
        for (const auto& objective : area->objectives) {
            // The first area with such an objective decides, even if its view answers with none.
            // front() requires that a registered area has at least one view.
            if (objective.type == type) return views.front()->GetObjectiveItem(type);
        }
    }
    return nullptr;
}

void GridView::LockTile(int id) {
    m_lockedTiles.insert(id);
    // Fires on each call, even for a tile that is locked already.
    OnTileLocked.fire(id);
}

void GridView::SetCellSelected(int x, int y, bool selected, CellSelectionSprite sprite,
                               Ref<Engine::Material> material) {
    if (const auto cell = GetCellView(x, y)) cell->SetSelected(selected, sprite, material);
}

} // namespace Dunmere
