#pragma once

#include "client/common.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/tasks/coroutine.h"
#include "client/playback/lightning_hit.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"
#include "core/rules/matching/move_suggestion_finder.h"
#include "engine/motion/tween.h"
#include "engine/objects/scenes.h"
#include "engine/objects/transform.h"

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

namespace Core::GameShared {
struct ExpansionArea;
} // namespace Core::GameShared

namespace Dunmere {

class BoosterBlockerView;
class BoosterView;
class CellView;
class ConveyorView;
class ElementView;
class ExpansionAreaView;
class GameStateManager;
class GridBlueprintMapping;
class GridObjectView;
class HudObjectiveItem;
class HudObjectiveList;
class LayerView;
class LightningBoosterView;
class MovesBar;
class PreGameBoosterActivation;
class ScoreLabel;
class TileView;
class TutorialFinger;
class Visuals;
enum class CellSelectionSprite : int;

// How a new view begins. One that is not added to the grid belongs to another view, and nobody finds it by its id.
struct TileViewOptions {
    int hitPoints = 1;
    int objectiveValue = 1;
    int childObjectiveValue = 1;
    bool isBoosterBlocker = false;
    bool addToGrid = true;
};
struct LayerViewOptions {
    int hitPoints = 1;
    int objectiveValue = 1;
    int indexInCell = 0;
};

// The board on the screen. It lays the board out and fits it to the screen, makes and removes the views of cells and
// pieces, finds them by id or by cell, and plays what concerns the whole board.
//
// Cells count from the lower left. One unit of the board is `CellSize` in its own space; the board as a whole is
// scaled.
class GridView : public Kesmar::Behaviour {
public:
    using ExpansionArea = std::shared_ptr<const Core::GameShared::ExpansionArea>;
    using GroupedTile = std::shared_ptr<const GroupedTileType>;
    using SceneObject = Ref<Engine::SceneObject>;
    using VisualsBlueprints = std::vector<Ref<Visuals>>;

    static constexpr int LAYER_INDEX_SORTING_OFFSET = 10; // between the layers of one cell
    static constexpr float BASE_BOOSTER_STEP_DURATION = 0.046f;
    static constexpr float CELL_Z = 5, CONVEYOR_Z = 20, BASE_Z = 0;
    static constexpr float SLIDE_DURATION = 1;
    static constexpr int EFFECT_FILTERING_RANGE = 1;

    struct ScalingConfig {
        float baseGridScale = 1;
        int minUnscaledSize = 0; // in rows: lower boards grow, higher ones shrink
        int maxUnscaledSize = 0;
    };
    struct SlideDimmingSize {
        int gridHeight = 0;
        float dimmingSize = 0; // as a part of the screen
    };
    // How pieces wobble.
    struct SpringConfig {
        float constant = 0, damping = 0, maxScaleDistance = 0, maxScale = 0, oppositeScaleFactor = 0, maxForce = 0;
        float cascadeStopImpulse = 0; // of a tile that lands
    };
    struct ScoreConfig {
        bool show = true;
        SceneObject scoreBlueprint;
        float scale = 1;
        float riseDuration = 0, riseAmount = 0, riseAmountVariance = 0, disappearDuration = 0;
        float scoreMaxScale = 1;
        float scoreMinScaleMultiplier = 0, scoreMaxScaleMultiplier = 0;
        float scoreMaxExtraDuration = 0;
    };
    struct GoalHighlightConfig {
        struct HighlightMaterial {
            Ref<Engine::Material> material;
        };
        std::vector<HighlightMaterial> materials;
        float rotation = 0;
    };
    struct CrossoverEffectsConfig {
        SceneObject generic;
        SceneObject discoball; // of two lightnings
    };
    // Whether an effect of a lightning may play. All pending requests are decided at the first call of `IsAllowed`.
    class IEffectPermission {
    public:
        virtual ~IEffectPermission() = default;
        virtual bool IsAllowed() = 0;
    };
    struct ConveyorViewGroup {
        int id = 0;
        std::vector<Ref<ConveyorView>> views; // in the order of the belt
        Ref<ElementView> input, output;
    };

    Engine::Event<int> OnTileLocked;
    Engine::Event<std::int64_t> OnScoreShown;
    Engine::Event<Ref<TileView>> OnTileViewCreated;
    Engine::Event<Ref<LayerView>> OnLayerViewCreated;
    Engine::Event<Ref<ElementView>, std::optional<Point>, std::optional<Point>> OnElementViewMoved; // old, new

    void OnStart() override;
    void OnLateUpdate() override; // follows the size of the screen
    void OnDestroy() override;

    // Layout
    void Resize(int width, int height, bool isSliding); // height: the rows that show
    // For the level editor, which has no level that plays and keeps this component switched off. The rules must
    // outlive the views.
    void InitForEditor(const StaticConfiguration& rules, int width, int height);
    Vector3 PointToPosition(Point point) const { return PointToPosition(point.x, point.y); }
    Vector3 PointToPosition(int x, int y) const { return {float(x) * m_cellSize, float(y) * m_cellSize, 0}; }
    int PointToCellIndex(Point point) const { return PointToCellIndex(point.x, point.y); }
    int PointToCellIndex(int x, int y) const { return x < 0 || y < 0 || x >= m_gridWidth ? -1 : x + y * m_gridWidth; }
    Point CellIndexToPoint(int index) const { return {index % m_gridWidth, index / m_gridWidth}; }
    static int GetSortingOrder(int x, int y) { return 10 * x - 100 * y + 800; }
    static int GetSortingOrder(const GridObjectView& view);
    static void UpdateSortingOrder(GridObjectView& view);
    bool IsOffScreen(Point point) const { return IsOffScreen(point.x, point.y); }
    bool IsOffScreen(int /*x*/, int y) const {
        return m_isSliding && (y < m_slideOffset || y >= m_slideOffset + m_gridHeight);
    }
    float CellSize() const { return m_cellSize; }
    int GridWidth() const { return m_gridWidth; }
    int GridHeight() const { return m_gridHeight; }
    float GridScale() const { return m_gridScale; }
    Vector3 VisibleCenter() const;
    Ref<Engine::Transform> GridParent() const { return m_gridParent; } // of all views
    void SetGridParent(Ref<Engine::Transform> parent) { m_gridParent = parent; }

    const LevelConfiguration& LevelConfig() const;
    bool UseScoreObjectives() const { return m_useScoreObjectives; }
    Ref<Dunmere::HudObjectiveList> HudObjectiveList() const { return m_hudObjectiveList; }
    Ref<Dunmere::MovesBar> MovesBar() const { return m_movesBar; }
    Ref<Dunmere::ScoreLabel> ScoreLabel() const { return m_scoreLabel; }
    const SpringConfig& Springs() const { return m_springConfig; }
    float BoosterStepDuration() const { return m_boosterStepDuration; }
    const std::vector<ConveyorViewGroup>* ConveyorBelts() const { return m_conveyors ? &*m_conveyors : nullptr; }
    const std::vector<Ref<BoosterBlockerView>>& BoosterBlockerViews() const { return m_boosterBlockerViews; }
    Ref<Engine::Material> ScoreMaterial() const { return m_scoreMaterial; }
    void SetScoreMaterial(Ref<Engine::Material> material) { m_scoreMaterial = material; }

    // Views by id, and by the cell they stand in, in the order of their arrival. Without a match: none.
    bool GridObjectExists(int id) const { return m_gridObjects.contains(id); }
    template<class T> Ref<T> GetGridObjectView(int id) const {
        const auto found = m_gridObjects.find(id);
        return found != m_gridObjects.end() && found->second ? found->second->template get<T>() : nullptr;
    }
    template<class T> Ref<T> GetGridObjectView(int x, int y) const {
        return GetGridObjectView<T>(x, y, [](T&) { return true; });
    }
    template<class T, class Predicate> Ref<T> GetGridObjectView(int x, int y, Predicate&& accepts) const {
        for (const auto& view : ElementsAt(x, y)) {
            if (const Ref<T> found = Engine::as<T>(view); found && accepts(*found)) return found;
        }
        return nullptr;
    }
    template<class T> std::vector<Ref<T>> GetGridObjectViews() const {
        std::vector<Ref<T>> all;
        for (const auto& [id, object] : m_gridObjects) {
            if (const Ref<T> found = object ? object->template get<T>() : nullptr) all.push_back(found);
        }
        return all;
    }
    template<class T> std::vector<Ref<T>> GetGridObjectViews(int x, int y) const {
        return GetGridObjectViews<T>(x, y, [](T&) { return true; });
    }
    template<class T, class Predicate> std::vector<Ref<T>> GetGridObjectViews(int x, int y, Predicate&& accepts) const {
        std::vector<Ref<T>> all;
        for (const auto& view : ElementsAt(x, y)) {
            if (const Ref<T> found = Engine::as<T>(view); found && accepts(*found)) all.push_back(found);
        }
        return all;
    }
    Ref<CellView> GetCellView(Point point) const { return GetCellView(point.x, point.y); }
    Ref<CellView> GetCellView(int x, int y) const;
    const std::vector<Ref<ExpansionAreaView>>* GetExpansionAreaViews(const ExpansionArea& area) const;
    const std::vector<Ref<ExpansionAreaView>>* GetExpansionAreaViews(int x, int y) const;
    Ref<HudObjectiveItem> GetObjectiveItem(ObjectiveType type) const;
    // Keeps the index by cell up to date. A position of none is off the board.
    void ElementMoved(Ref<ElementView> view, std::optional<Point> oldPosition, std::optional<Point> newPosition);

    // Tiles that the playback moves or removes are locked for the player until the engine rests.
    void LockTile(int id);
    std::unordered_set<int>& LockedTiles() { return m_lockedTiles; }
    void RegisterElevationTween(int id) { m_elevationTweens.insert(id); }
    void UnRegisterElevationTween(int id) { m_elevationTweens.erase(id); }
    bool ElevationTweensRunning() const { return !m_elevationTweens.empty(); }

    // What flies to the interface. The end of the turn waits for it.
    void StartObjectiveTween(SceneObject object) { m_objectiveTweens.insert(object.id()); }
    void EndObjectiveTween(SceneObject object) { m_objectiveTweens.erase(object.id()); }
    bool IsTweeningObjectives() const { return !m_objectiveTweens.empty(); }
    // Counts a flight for as long as it lives, so that one that is stopped on its way ends too. It belongs into the
    // body of the task that flies.
    class ObjectiveFlight {
    public:
        ObjectiveFlight(Ref<GridView> gridView, SceneObject object) : m_gridView(gridView), m_object(object) {
            m_gridView->StartObjectiveTween(m_object);
        }
        ObjectiveFlight(const ObjectiveFlight&) = delete;
        ~ObjectiveFlight() {
            if (m_gridView) m_gridView->EndObjectiveTween(m_object);
        }

    private:
        const Ref<GridView> m_gridView;
        const SceneObject m_object;
    };

    void SetCellSelected(int x, int y, bool selected, CellSelectionSprite sprite, Ref<Engine::Material> material = {});

    // Making and removing views. Ids, cells and areas are given once; a second time throws.
    Ref<CellView> CreateCellView(Point position, bool exists, bool isRescueExit, int spawnerGroup);
    void DestroyCellView(Point position);
    void CreateGridFrame(bool openTop, bool openBottom);
    void CreateGridFrame(const Grid& grid, bool openTop, bool openBottom);
    Ref<TileView> CreateTileView(int id, const GroupedTile& groupedTile, TileType objectiveAlias, MatchGroup group,
                                 Point position, const TileViewOptions& options);
    Ref<LayerView> CreateLayerView(int id, LayerType type, LayerType objectiveAlias, Point position,
                                   const LayerViewOptions& options);
    void DestroyGridObjectView(int id); // an unknown id is ignored
    void CreateExpansionAreaView(const ExpansionArea& area);
    void DestroyExpansionAreaView(const ExpansionArea& area);
    void CreateConveyorBelts(const GenericList<ConveyorBelt>* belts); // in place of those there were
    void CreateMetaCollectible(int id, const std::string& type, std::int64_t amount);
    void DestroyMetaCollectible(int id, const std::string& type);
    void PreLoad();
    // Makes a hidden view ahead of the moment when it is needed; true when the pools had to make something new for it.
    bool PreLoad(const GroupedTileType& groupedTile, Ref<TileView>& view);
    void FreePreLoaded(Ref<TileView> view);
    void Clear();     // everything, for another engine
    void ClearGrid(); // cells, belts and areas, for another part of the level
    const VisualsBlueprints* GetTileVisuals(TileType type, MatchGroup group) const;
    const VisualsBlueprints* GetLayerVisuals(LayerType type) const;
    const GridObjectConfig* GetConfig(TileType type) const;
    const GridObjectConfig* GetConfig(LayerType type) const;

    // Animations of the whole board
    Task CoTransitionIn();
    Task CoTransitionIn(SceneObject object, Point position);
    Task CoTransitionOut();
    Task CoTransitionOut(SceneObject object, Point position);
    Task CoSlide(int amount); // rows, down the board
    Tween SlideIn(bool reverse);
    Tween SlideOut(bool reverse);
    Task CoShowScore(Vector2 position, std::int64_t score, std::int64_t totalScore, MatchGroup matchGroup,
                     float durationMultiplier);
    Task CoTweenScoreToHud(SceneObject object, std::int64_t scoreAdded, std::int64_t totalScore);

    // Pushes the tiles around a cell outwards. Cells in the set are skipped; the others are added to it.
    void ApplyForce(Point origin, float force, int distance, std::unordered_set<int>* ignoredForcePoints);
    // All cells show their frame in that material, pulsing; none: in their own.
    void SetGridMaterial(Ref<Engine::Material> material);

    // For the boosters that a lightning makes: so that their effects do not crowd the board.
    std::shared_ptr<IEffectPermission> RequestLightningEffectPermission(Point position);
    // Makes ahead of time what the view needs for its hits, after those that wait already.
    void QueueLightningActivationPreLoad(Ref<LightningBoosterView> view, std::vector<LightningHit> hits);
    // The flash of two boosters that become one. It is pooled.
    SceneObject CreateBoosterCrossoverEffects(const BoosterView& booster1, const BoosterView& booster2);
    Ref<PreGameBoosterActivation> CreatePreGameBoosterActivation(const std::string& id);

    // A hand that shows a move; the caller destroys it.
    Ref<TutorialFinger> ShowTutorialFinger(const MoveSuggestionFinder::Suggestion& move);
    // A hand that makes a recorded move. It calls back once, then removes itself; for other commands there is none.
    Ref<TutorialFinger> ShowPlaybackFinger(const CommandInput& input, std::function<void()> onMoveMade);

private:
    struct EffectPermission;
    struct LightningBoosterActivationPreLoad {
        Ref<LightningBoosterView> view;
        std::vector<LightningHit> hits;
    };

    void UseRules(const StaticConfiguration& rules);
    void FitToScreen();
    const std::vector<Ref<ElementView>>& ElementsAt(int x, int y) const;
    template<class T> Ref<T> NewElementView(SceneObject blueprint, Vector3 position);
    template<class T, class Config> Ref<T> NewGridObjectView(SceneObject blueprint, int id, Point position,
                                                             const TileViewOptions& options,
                                                             const VisualsBlueprints* visuals, const Config* config);
    ConveyorViewGroup CreateConveyor(const ConveyorBelt& belt);
    void DestroyConveyorBelts(bool immediate);
    void Remove(Ref<ElementView> view, bool immediate);

    template<class Visit> void VisitViews(Visit&& visit); // each object with its cell
    float TransitionDelay(Point position) const;
    void InitGoalHighlight();
    void ResetGoalHighlight();
    Task CoAnimateGridMaterial(Ref<Engine::Material> material);
    void FilterEffects();
    Task CoPreLoadLightningActivations();
    Ref<TutorialFinger> MakeFinger(Vector3 position, bool isMirrored);
    void StopLevelCompletedFx();

    void PlayerLoggedIn();
    void GamelogicInitialized(Ref<GameStateManager> gameStateManager);
    void RunActionsEnded();
    void BoosterBlockerViewUpdated(Ref<BoosterBlockerView> view, bool enabled);
    void LevelCompleted(int levelNumber);

    // Set by the template
    float m_cellSize = 1;
    float m_boosterStepDuration = BASE_BOOSTER_STEP_DURATION;
    ScoreConfig m_scoreConfig;
    GoalHighlightConfig m_goalHighlightConfig;
    ScalingConfig m_scalingConfig;
    SpringConfig m_springConfig;
    float m_gridSlideSpeed = 1; // rows a second
    std::vector<SlideDimmingSize> m_slideDimmingSizes;
    CrossoverEffectsConfig m_crossoverEffects;
    std::vector<Kesmar::SceneObjectPool::PreloadConfig> m_preloads;
    Ref<GridBlueprintMapping> m_blueprintMapping;
    Ref<TutorialFinger> m_tutorialFinger;
    SceneObject m_levelCompletedBackgroundFx;

    // The board as it is played
    Ref<GameStateManager> m_gameStateManager;
    Ref<Dunmere::HudObjectiveList> m_hudObjectiveList;
    Ref<Dunmere::MovesBar> m_movesBar;
    Ref<Dunmere::ScoreLabel> m_scoreLabel;
    std::unordered_map<TileType, const TileObjectConfig*> m_tileConfigs;
    std::unordered_map<LayerType, const LayerObjectConfig*> m_layerConfigs;
    bool m_useScoreObjectives = false;
    std::int64_t m_minScaleScore = 0, m_maxScaleScore = 0;
    int m_lastScoreOffset = 0;

    std::unordered_map<int, SceneObject> m_gridObjects; // by id
    std::unordered_map<int, std::vector<Ref<ElementView>>> m_elementsByCell;
    std::unordered_map<int, Ref<CellView>> m_cells;
    std::vector<std::pair<ExpansionArea, std::vector<Ref<ExpansionAreaView>>>> m_expansionAreaViews;
    std::optional<std::vector<ConveyorViewGroup>> m_conveyors;
    std::vector<Ref<BoosterBlockerView>> m_boosterBlockerViews;
    std::unordered_set<int> m_lockedTiles;
    std::unordered_set<int> m_elevationTweens;
    std::unordered_set<int> m_objectiveTweens; // the ids of the objects
    SceneObject m_levelCompletedFx;
    Running m_gridMaterialCo;
    std::vector<std::shared_ptr<EffectPermission>> m_pendingEffectPermissions;
    std::deque<LightningBoosterActivationPreLoad> m_lightningActivationPreLoadQueue;
    Running m_lightningPreLoadCo;
    Ref<Engine::Material> m_scoreMaterial;

    // Where it stands
    int m_gridWidth = 0, m_gridHeight = 0;
    float m_gridScale = 1;
    Vector2 m_fittedScreenSize;
    bool m_isSliding = false;
    int m_slideOffset = 0; // the lowest row that shows
    SceneObject m_cameraObject;
    Vector3 m_cameraOriginalPosition;
    Vector3 m_centerPosition;
    Ref<Engine::Transform> m_gridParent;

    BOOST_DESCRIBE_CLASS(GridView, (Kesmar::Behaviour), (), (),
                         (m_cellSize, m_boosterStepDuration, m_scoreConfig, m_goalHighlightConfig, m_scalingConfig,
                          m_springConfig, m_gridSlideSpeed, m_slideDimmingSizes, m_crossoverEffects, m_preloads,
                          m_blueprintMapping, m_tutorialFinger, m_levelCompletedBackgroundFx))
};
BOOST_DESCRIBE_STRUCT(GridView::ScalingConfig, (), (baseGridScale, minUnscaledSize, maxUnscaledSize))
BOOST_DESCRIBE_STRUCT(GridView::SlideDimmingSize, (), (gridHeight, dimmingSize))
BOOST_DESCRIBE_STRUCT(GridView::SpringConfig, (),
                      (constant, damping, maxScaleDistance, maxScale, oppositeScaleFactor, maxForce,
                       cascadeStopImpulse))
BOOST_DESCRIBE_STRUCT(GridView::ScoreConfig, (),
                      (show, scoreBlueprint, scale, riseDuration, riseAmount, riseAmountVariance, disappearDuration,
                       scoreMaxScale, scoreMinScaleMultiplier, scoreMaxScaleMultiplier, scoreMaxExtraDuration))
BOOST_DESCRIBE_STRUCT(GridView::GoalHighlightConfig::HighlightMaterial, (), (material))
BOOST_DESCRIBE_STRUCT(GridView::GoalHighlightConfig, (), (materials, rotation))
BOOST_DESCRIBE_STRUCT(GridView::CrossoverEffectsConfig, (), (generic, discoball))

} // namespace Dunmere
