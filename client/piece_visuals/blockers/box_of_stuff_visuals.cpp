/*
 * Draws boxes whose items stand for hit points, and sends an item to the objective at a hit. The
 * base keeps the box's own renderers apart from those of the items, which come and go, and handles
 * clips, effects and flights; the two boxes decide which items to hold and which to give up.
 * PutItemIn takes an item from the pool, and it belongs to the box until ReturnItem or
 * SendItemToHud takes it out. The caller must then drop it from m_items, or it would be returned
 * twice.
 */
#include "client/piece_visuals/blockers/box_of_stuff_visuals.h"

#include "base/fields.h"
#include "base/text.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/pooled_instance.h"
#include "client/board_view/views/tile_view.h"
#include "client/board_view/visuals/tween_visuals.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/piece_visuals/animation/animation_extensions.h"
#include "client/piece_visuals/sprites/skinned_object.h"
#include "core/board/config/tile_descriptor.h"
#include "engine/log/log.h"
#include "engine/motion/fade.h"

#include <algorithm>

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;
using Kesmar::SceneObjectPool;
using Kesmar::SortingOrderOffset;

using TimeScaleListener = Engine::Event<float, bool>::Listener;

void BoxOfStuffVisualsBase::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    // Searched only while the list is empty, so that a later Init does not gather the renderers
    // again and pick up those of items, which belong in m_itemRenderers.
    if (m_renderers.empty()) m_renderers = getAllInChildren<Engine::Renderer>();
    Visuals::Init(view, visualsRoot, isOverlay);
    if (!m_animator) return;
    for (const auto& clip : {m_animations.damaged, m_animations.collected, m_animations.preCollect}) {
        if (clip) TakeFirstPose(*m_animator, clip->name());
    }
    auto* const clock = GameTimeManager::GameGridClock();
    bool isPaused = false;
    const float timeScale = clock->GetCumulativeTimeScale(isPaused);
    // The event tells only of later changes, so the present scale is applied here first.
    // TimeScaleChanged relies on m_animator, hence the early return above.
    TimeScaleChanged(timeScale, isPaused);
    clock->OnTimeScaleChanged.add(TimeScaleListener::of<&BoxOfStuffVisualsBase::TimeScaleChanged>(this));
}

void BoxOfStuffVisualsBase::PostInit(MatchGroup group) {
    m_hitPointsLeft = Engine::as<GridObjectView>(m_view)->HitPoints();
    ApplySkin(group);
}

void BoxOfStuffVisualsBase::Dispose(bool immediate) {
    GameTimeManager::GameGridClock()->OnTimeScaleChanged.remove(
        TimeScaleListener::of<&BoxOfStuffVisualsBase::TimeScaleChanged>(this));
    m_itemRenderers.clear();
    Visuals::Dispose(immediate);
}

void BoxOfStuffVisualsBase::TimeScaleChanged(float timeScale, bool) {
    for (const auto& state : m_animator->states()) state->speed = timeScale;
}

void BoxOfStuffVisualsBase::SetVisible(bool visible) {
    for (const auto& renderer : m_renderers) renderer->setEnabled(visible);
    for (const auto& renderer : m_itemRenderers) renderer->setEnabled(visible);
}

void BoxOfStuffVisualsBase::SetSortingLayer(const std::string& layer) {
    m_sortingLayer = layer;
    for (const auto& renderer : m_renderers) renderer->setSortingLayer(layer);
    for (const auto& renderer : m_itemRenderers) SortItemRenderer(*renderer);
}

void BoxOfStuffVisualsBase::SetSortingOrder(int order) {
    m_sortingOrder = order;
    for (const auto& renderer : m_renderers) renderer->setSortingOrder(order + SortingOrderOffset::Of(*renderer));
    for (const auto& renderer : m_itemRenderers) SortItemRenderer(*renderer);
}

void BoxOfStuffVisualsBase::SortItemRenderer(Engine::Renderer& renderer) const {
    renderer.setSortingLayer(m_sortingLayer);
    renderer.setSortingOrder(m_sortingOrder + SortingOrderOffset::Of(renderer) + 1);
}

void BoxOfStuffVisualsBase::CreateFx(const Effects& effects, bool useCache, std::optional<Vector3> position) {
    const Vector3 place = position.value_or(m_visualsRoot->position());
    useCache ? EmitFx(effects, place) : PlacePooledFx(effects, m_view->GridView()->transform(), place, 2);
}

void BoxOfStuffVisualsBase::Animate(Ref<Engine::Clip> clip) {
    if (m_animator && clip) m_animator->play(clip->name());
}

Task BoxOfStuffVisualsBase::CoDamaged(int hitPointsLeft, MatchGroup) {
    CreateFx(ChooseHitFx(m_hpHitFx, m_hitFx, m_hitPointsLeft), true);
    Animate(hitPointsLeft > 0 ? m_animations.damaged : m_animations.preCollect);
    if (hitPointsLeft > 0) AudioWrapper::Post(m_damagedAudioEvent, m_view->object());
    co_return;
}

void BoxOfStuffVisualsBase::ShowHit(int hitPointsLeft, MatchGroup damageGroup) {
    // The base's version is named outright. A virtual call would lead back into the box's own
    // CoDamaged, which calls ShowHit, and never end.
    RunGameGridCoroutine(m_view->GridView()->object(), BoxOfStuffVisualsBase::CoDamaged(hitPointsLeft, damageGroup));
}

Task BoxOfStuffVisualsBase::CoActivated(BoosterCombinations, bool willActivateAgain) {
    if (m_animator) m_animator->stop();
    AudioWrapper::Post(m_activatedAudioEvent, m_view->object());
    CreateFx(m_activationFx, m_useParticleCacheForActivationFx);
    if (willActivateAgain) co_return;
    const Tween shrink = ShrinkInBlast(m_visualsRoot);
    co_yield Co::Wait(shrink);
    SetVisible(false);
}

Task BoxOfStuffVisualsBase::CoCollected() {
    AudioWrapper::Post(m_collectedAudioEvent, m_view->object());
    CreateFx(m_collectFx, true);
    Animate(m_animations.collected);
    while (m_animator && m_animator->isPlaying()) co_yield nullptr;
}

// Items

// The last life of the item may have ended faded, or hidden with its box.
Ref<Engine::SceneObject> BoxOfStuffVisualsBase::PutItemIn(SceneObject blueprint, std::size_t index) {
    const SceneObject item = SceneObjectPool::New(blueprint);
    const Ref<Engine::Transform> place = item->transform();
    const bool hasAnchor = index < m_itemAnchors.size() && m_itemAnchors[index];
    place->setParent(hasAnchor ? m_itemAnchors[index] : transform(), Engine::Keep::Local);
    place->setLocalPosition({});
    place->setLocalScale({1, 1, 1});
    place->setLocalAngles({});
    // The tweens are cancelled first: a fade that is still running would overwrite the alpha set
    // below.
    Engine::Tweens::cancelAll(item);
    Engine::setAlpha(item, 1);
    for (const auto& renderer : item->getAllInChildren<Engine::Renderer>()) {
        renderer->setEnabled(true);
        SortItemRenderer(*renderer);
        m_itemRenderers.push_back(renderer);
    }
    return item;
}

void BoxOfStuffVisualsBase::ReturnItem(SceneObject item, bool immediate) {
    // An item back in the pool may soon stand in another box. Left in the list, its renderers
    // would still be hidden and sorted by this one.
    for (const auto& renderer : item->getAllInChildren<Engine::Renderer>(Engine::See::All)) {
        std::erase(m_itemRenderers, renderer);
    }
    SceneObjectPool::Dispose(item, immediate);
}

bool BoxOfStuffVisualsBase::SetSkeletonSkin(SceneObject item, MatchGroup group) {
    const auto skeleton = item->get<DunmereSkeletonAnimation>();
    if (!skeleton) return false;
    // Skeleton skins go by the name of the colour as it is, such as Red; SetSpriteSkin wants it in
    // lower case, red.
    skeleton->SetSkin(std::string(Base::enumName(group)));
    // Brings the new skin into the picture by hand, as a skeleton that is switched off gets no
    // updates of its own. For the same reason a later change of skin on this item still shows.
    skeleton->lateUpdate();
    skeleton->setEnabled(false); // it keeps that look, and costs nothing
    return true;
}

void BoxOfStuffVisualsBase::SetSpriteSkin(SceneObject item, MatchGroup group) {
    if (const auto skinned = item->get<SkinnedObject>()) skinned->SetSkin(Base::lower(Base::enumName(group)));
}

// It leaves the box at once, or it would shrink and vanish with it.
void BoxOfStuffVisualsBase::SendItemToHud(SceneObject item) {
    const Ref<GridView> board = m_view->GridView();
    CreateFx(m_itemCollectedFx, true, item->transform()->position());
    for (const auto& renderer : item->getAllInChildren<Engine::Renderer>()) {
        // Once out of the list, the renderers are spared by SetVisible and by the sorting of the
        // box, which may vanish during the flight.
        std::erase(m_itemRenderers, renderer);
        renderer->setSortingLayer(Engine::as<GridObjectView>(m_view)->CollectSorting().layer);
    }
    item->transform()->setParent(board->GridParent());
    // The flight runs on the board, since the box can be gone before it ends; the counter is
    // looked up now, while the view still belongs to this box.
    RunGameUICoroutine(board->object(), CoTweenItemToHud(item, board, m_view->GetHudObjectiveItem(), m_itemTweenType));
}

Task BoxOfStuffVisualsBase::CoTweenItemToHud(SceneObject item, Ref<GridView> board, Ref<HudObjectiveItem> counter,
                                             ItemTweenType tweenType) {
    // These two work by their lifetime: they are held until the coroutine ends, also when it ends
    // early for want of a counter.
    const PooledInstance pooled(PooledInstance::Taken, item);
    const GridView::ObjectiveFlight registered(board, item);
    if (tweenType == ItemTweenType::RadialSlideOut) {
        const Running slide = RunGameUICoroutine(board->object(), CoRadialSlideOut(item));
        co_yield Co::Wait(slide);
    }
    if (!counter) co_return;
    const Running flight =
        RunGameUICoroutine(board->object(), TweenVisuals::CoTweenToUI(board, item, counter->TweenTarget()->object(), 1,
                                                                      TweenVisuals::CollectTweenType::Normal, 1));
    co_yield Co::Wait(flight);
    if (counter) counter->AddProgress(1, true);
}

Task BoxOfStuffVisualsBase::CoRadialSlideOut(SceneObject item) {
    const Engine::TimeSource* const clock = GameTimeManager::GameUIClock();
    // The fade waits 0.25 seconds and lasts 0.25, so it ends together with the rise of 0.5
    // seconds; it is enough to wait for the rise.
    Engine::fade(item, 0, 0.25f).delay(0.25f).ease(Ease::OutCubic).on(clock);
    const Vector3 above = item->transform()->localPosition() + Vector3(0, 1);
    const Tween rise = Tween::moveLocal(item, above, 0.5f).ease(Ease::OutCubic).on(clock);
    co_yield Co::Wait(rise);
}

// The plain box

void BoxOfStuffVisuals::SetHitPoints(int hitPointsLeft) {
    const auto wanted = std::size_t(std::max(hitPointsLeft, 0));
    while (m_items.size() < wanted && !m_itemBlueprints.empty()) {
        // Blueprints are taken in turn: with two of them, three hit points give the first, the
        // second and the first again. Without blueprints the loop does not run, which also keeps
        // the remainder from dividing by zero.
        m_items.push_back(PutItemIn(m_itemBlueprints[m_items.size() % m_itemBlueprints.size()], m_items.size()));
    }
    for (; m_items.size() > wanted; m_items.pop_back()) ReturnItem(m_items.back(), false);
}

void BoxOfStuffVisuals::ApplySkin(MatchGroup group) {
    for (const SceneObject& item : m_items) {
        if (!SetSkeletonSkin(item, group)) SetSpriteSkin(item, group);
    }
}

Task BoxOfStuffVisuals::CoDamaged(int hitPointsLeft, MatchGroup damageGroup) {
    ShowHit(hitPointsLeft, damageGroup);
    if (!m_items.empty()) {
        SendItemToHud(m_items.back());
        m_items.pop_back();
    }
    // Called on the base so that the items stay as they are; the override would add or return
    // items until they matched the number.
    BoxOfStuffVisualsBase::SetHitPoints(hitPointsLeft);
    co_return;
}

void BoxOfStuffVisuals::Dispose(bool immediate) {
    for (const SceneObject& item : std::exchange(m_items, {})) ReturnItem(item, immediate);
    BoxOfStuffVisualsBase::Dispose(immediate);
}

// The coloured box

void ColoredBoxOfStuffVisuals::PostInit(MatchGroup group) {
    BoxOfStuffVisualsBase::PostInit(group);
    InitHitPoints(Engine::as<TileView>(m_view)->HitPoints());
}

void ColoredBoxOfStuffVisuals::InitHitPoints(int hitPointsLeft) {
    const auto& groups = Engine::as<TileView>(m_view)->GroupedTile()->itemGroups;
    if (groups.IsEmpty()) return;
    DisposeItems();
    for (int i = 0; i < hitPointsLeft; ++i) {
        // Groups repeat in turn: red and blue with five hit points give red, blue, red, blue, red.
        const MatchGroup group = groups[i % groups.Count()];
        // An item without a blueprint stays in the list as null, so it still uses up its anchor,
        // and the other methods have to skip it.
        m_items.push_back({group, CreateItem(group)});
    }
}

Ref<Engine::SceneObject> ColoredBoxOfStuffVisuals::CreateItem(MatchGroup group) {
    const auto found = std::ranges::find(m_itemBlueprints, group, &ItemBlueprint::group);
    if (found == m_itemBlueprints.end()) {
        Engine::Log::error("Missing item blueprint for group: " + std::string(Base::enumName(group)), this);
        return nullptr;
    }
    const SceneObject item = PutItemIn(found->blueprint, m_items.size());
    SetSkeletonSkin(item, group);
    return item;
}

void ColoredBoxOfStuffVisuals::SetItemGroups(const std::vector<MatchGroup>& groups) {
    const Ref<TileView> tile = Engine::as<TileView>(m_view);
    // The type is copied since other tiles may share it; only this tile gets the new groups.
    const auto own = std::make_shared<GroupedTileType>(*tile->GroupedTile());
    own->itemGroups.Clear();
    for (const MatchGroup group : groups) own->itemGroups.Add(group);
    const int childDepth = tile->ChildDepth();
    tile->SetTile(own, tile->ObjectiveAlias(), tile->Group());
    // The depth is read before SetTile and put back after it, so that the change of type does not
    // alter it.
    tile->SetChildDepth(childDepth);
    InitHitPoints(tile->HitPoints());
}

void ColoredBoxOfStuffVisuals::ApplySkin(MatchGroup group) {
    for (const Item& item : m_items) {
        // Only sprites follow the colour of the tile; a skeleton keeps the colour of its item,
        // given in CreateItem.
        if (item.sceneObject) SetSpriteSkin(item.sceneObject, group);
    }
}

Task ColoredBoxOfStuffVisuals::CoDamaged(int hitPointsLeft, MatchGroup damageGroup) {
    // Searched from the back: the last item of the matching colour goes, and damage without a
    // colour takes the last of all.
    const auto found = std::find_if(m_items.rbegin(), m_items.rend(), [damageGroup](const Item& item) {
        return item.sceneObject && (damageGroup == MatchGroup::None || item.group == damageGroup);
    });
    if (found != m_items.rend()) {
        ShowHit(hitPointsLeft, damageGroup);
        SendItemToHud(found->sceneObject);
        // A reverse iterator's base lies one element further on, hence next: for index 1 of three
        // items, next(found).base() points to index 1, and base() alone to index 2.
        m_items.erase(std::next(found).base());
    }
    SetHitPoints(hitPointsLeft);
    co_return;
}

void ColoredBoxOfStuffVisuals::DisposeItems() {
    for (const Item& item : std::exchange(m_items, {})) {
        if (item.sceneObject) ReturnItem(item.sceneObject, true);
    }
}

void ColoredBoxOfStuffVisuals::Dispose(bool immediate) {
    DisposeItems();
    BoxOfStuffVisualsBase::Dispose(immediate);
}

} // namespace Dunmere
