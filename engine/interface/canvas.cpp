/*
 * Collects the graphics below a canvas into a flat list of steps and uses it both to paint them,
 * forwards, and to find what lies under a finger, backwards. The list is rebuilt late: `refresh`
 * only raises the shared number `structure`, and each content compares it at its next draw or
 * cast. Alpha and the blocking of touches are read from the groups each time instead. Separately
 * from this, `fit` sizes the outermost canvas to the screen or its camera, and inner ones go by
 * the kind and camera of that one.
 */
#include "engine/interface/canvas.h"

#include "engine/device/screen.h"
#include "engine/drawing/gpu/painter.h"
#include "engine/drawing/scene/camera.h"
#include "engine/drawing/scene/stage.h"
#include "engine/input/screen_point.h"
#include "engine/interface/graphic.h"
#include "engine/interface/layout.h"
#include "engine/loop/per_run.h"

#include <algorithm>
#include <ranges>

namespace Engine {

static PerRun<std::vector<Canvas*>> active;
static unsigned structure = 1; // another one whenever canvases have to collect their graphics again

void Canvas::refresh() { ++structure; }

// The graphics of one canvas in the order in which it draws them.
class Canvas::Content {
public:
    void update(const Canvas& canvas) {
        // `exchange` notes the new number and hands back the old one. A content starts at 0 and
        // `structure` at 1, so the first update collects.
        if (std::exchange(m_structure, structure) != structure) {
            m_steps.clear();
            m_groups.assign(1, {});
            addGroups(canvas.transform()->parent());
            add(*canvas.transform(), {&canvas, int(m_groups.size()) - 1, -1});
        }
        // Outer groups stand before inner ones, so one pass is enough: 0.5 within 0.5 gives 0.25.
        // It runs at each update, so a change of alpha needs no `refresh`.
        for (Group& group : m_groups) {
            if (group.group) group.alpha = group.group->alpha * m_groups[std::size_t(group.outer)].alpha;
        }
    }

    void draw(Painter& painter) {
        for (const Step& step : m_steps) {
            // A step without a rect is the one that `add` puts after the children of a mask.
            if (!step.rect) {
                painter.endMask();
                continue;
            }
            if (!step.graphic) continue;
            Graphic& graphic = *step.graphic;
            const auto quads = graphic.placedQuads(*step.rect, m_groups[std::size_t(step.in.group)].alpha);
            painter.beginPart(graphic);
            if (step.mask) {
                // Its colour does not count, so that the children can fade together with it.
                m_shape.assign(quads.begin(), quads.end());
                for (Vertex& vertex : m_shape) vertex.colour = {};
                painter.beginMask();
                graphic.paint(painter, m_shape);
                painter.useMask();
            }
            // The shape only limits what follows, so a graphic that is also to be seen is painted
            // again in its own colours.
            if (!step.mask || step.mask->showsGraphic) graphic.paint(painter, quads);
        }
    }

    void cast(Vector2 point, const Camera* camera, std::vector<Ref<SceneObject>>& hits) const {
        // What is drawn last lies in front, so it is asked first.
        for (const Step& step : std::views::reverse(m_steps)) {
            if (!step.graphic || !step.graphic->isTouchTarget()) continue;
            const Ref<SceneObject> object = step.graphic->object();
            const bool isMarked = !object->get<Graphic>(); // for destruction
            if (!isMarked && isHit(step, point, camera) && takesTouches(step.in)) hits.push_back(object);
        }
    }

private:
    struct Place { // what holds for a graphic from above
        const Canvas* canvas;
        int group;
        int mask; // a step; -1 for none
    };
    struct Step {
        Ref<Graphic> graphic;
        const UiRect* rect = nullptr; // none: the last mask ends
        Ref<Mask> mask;               // which it gives its shape
        Place in{};
    };
    struct Group {
        Ref<CanvasGroup> group;
        int outer = 0;
        float alpha = 1;
    };

    void addGroup(const SceneObject& object, int& outer) {
        const Ref<CanvasGroup> group = object.get<CanvasGroup>();
        if (!group || !group->enabled()) return;
        m_groups.push_back({group, outer});
        outer = int(m_groups.size()) - 1;
    }
    void addGroups(const Ref<Transform>& place) {
        if (!place) return;
        addGroups(place->parent());
        // The recursion has just added the groups further out, so the last one in the list is the
        // nearest above.
        int outer = int(m_groups.size()) - 1;
        addGroup(*place->object(), outer);
    }

    // Walks the tree parents first, which gives the drawing order. `in` is a copy, so what a place
    // changes in it holds for its children and not for its siblings.
    void add(const Transform& place, Place in) {
        const SceneObject& object = *place.object();
        if (!object.isActive()) return;
        if (const Ref<Canvas> canvas = object.get<Canvas>(); canvas && canvas.get() != in.canvas) {
            // A canvas with its own sorting is drawn as a separate drawable, and a disabled one
            // adds nothing from below it.
            if (canvas->hasOwnSorting() || !canvas->enabled()) return;
            in.canvas = canvas.get();
        }
        addGroup(object, in.group);
        const Ref<Graphic> graphic = object.get<Graphic>();
        const auto rect = as<UiRect>(&const_cast<Transform&>(place));
        Ref<Mask> mask;
        if (graphic && graphic->enabled() && rect) {
            mask = object.get<Mask>();
            if (mask && !mask->enabled()) mask = nullptr;
            m_steps.push_back({graphic, rect, mask, in});
            // Set after the step was stored: the mask's own graphic is cut by the mask outside it,
            // its children by this one. An index stays valid while `m_steps` grows, unlike a
            // pointer.
            if (mask) in.mask = int(m_steps.size()) - 1;
        }
        for (int i = 0; i < place.childCount(); ++i) add(*place.child(i), in);
        if (mask) m_steps.emplace_back();
    }

    bool isHit(const Step& step, Vector2 point, const Camera* camera) const {
        const auto local = fromScreen(point, camera, *step.rect);
        if (!local || !step.rect->rect().contains(*local) || !step.graphic->isHit(*local)) return false;
        // Follows the chain of masks outwards; a point outside one of them misses, even if it lies
        // on the graphic.
        return step.in.mask < 0 || isHit(m_steps[std::size_t(step.in.mask)], point, camera);
    }
    bool takesTouches(const Place& place) const {
        for (int i = place.group; i > 0; i = m_groups[std::size_t(i)].outer) {
            const Ref<CanvasGroup>& group = m_groups[std::size_t(i)].group;
            if (group && !group->blocksTouches) return false;
        }
        const Ref<Raycaster> raycaster = place.canvas->get<Raycaster>();
        return raycaster && raycaster->enabled();
    }

    unsigned m_structure = 0;
    std::vector<Step> m_steps;
    std::vector<Vertex> m_shape; // of the mask that is drawn
    std::vector<Group> m_groups; // the first one stands for none
};

Canvas::Canvas() : m_content(std::make_unique<Content>()) {}
Canvas::~Canvas() = default;

void Canvas::enable() {
    Drawable::enable();
    active->push_back(this);
    refresh();
    fit();
}
void Canvas::disable() {
    Drawable::disable();
    std::erase(*active, this);
    refresh();
}

void Canvas::setKind(Kind kind) {
    m_kind = kind;
    fit();
}

void Canvas::setCamera(Ref<Camera> camera) {
    m_camera = camera;
    fit();
}

void Canvas::setOwnSorting(bool own) {
    if (own == m_hasOwnSorting) return;
    m_hasOwnSorting = own;
    // The canvas around this one must now leave its graphics out or take them in.
    refresh();
}

const Canvas& Canvas::outermost() const {
    const Canvas* outermost = this;
    for (Ref<Transform> place = transform()->parent(); place; place = place->parent()) {
        if (const Ref<Canvas> canvas = place->get<Canvas>()) outermost = canvas.get();
    }
    return *outermost;
}
Ref<Canvas> Canvas::root() const { return const_cast<Canvas*>(&outermost()); }

// What it is shown by: none for the screen itself.
const Camera* Canvas::shownBy() const { return m_kind == Kind::Camera ? m_camera.get() : nullptr; }

Ref<Camera> Canvas::touchCamera() const {
    const Canvas& root = outermost();
    // A canvas in the world may find neither camera; the result is then none, just as for the
    // screen itself.
    if (root.m_kind == Kind::World) return root.m_camera ? root.m_camera : Camera::main();
    return const_cast<Camera*>(root.shownBy());
}

static float factorOf(const Canvas& root, Vector2 pixels) {
    const Ref<CanvasScaler> scaler = root.get<CanvasScaler>();
    if (!scaler || !scaler->enabled()) return 1;
    // The smaller ratio lets the whole reference size fit. For 1334 x 750 on 3000 x 1125 pixels it
    // is 1.5, and `fit` makes the canvas 2000 x 750 units.
    return std::min(pixels.x / scaler->referenceSize.x, pixels.y / scaler->referenceSize.y);
}

float Canvas::scaleFactor() const {
    const Canvas& root = outermost();
    if (root.m_kind == Kind::World) return 1;
    const Camera* camera = root.shownBy();
    return factorOf(root, camera ? camera->pixels() : Screen::size());
}

void Canvas::fit() {
    if (const auto rect = as<UiRect>(transform())) rect->placeTree();
}

void Canvas::fit(UiRect& rect) const {
    if (m_kind == Kind::World || &outermost() != this) return;
    const Camera* camera = shownBy();
    const Vector2 pixels = camera ? camera->pixels() : Screen::size();
    // A size of 0 would lead to divisions by 0 below.
    if (pixels.x <= 0 || pixels.y <= 0) return; // a minimised window
    const float factor = factorOf(*this, pixels);

    Vector3 centre = pixels * 0.5f, angles;
    float unit = factor;
    if (camera) {
        centre = camera->viewportToWorld({0.5f, 0.5f, m_distance});
        angles = camera->transform()->angles();
        // Half the visible height at that distance, doubled and divided by the pixels, gives world
        // units a pixel. With 15 units over 1500 pixels and a factor of 2, a canvas unit is 0.02
        // long.
        unit = (camera->viewportToWorld({0.5f, 1, m_distance}) - centre).length() * 2 * factor / pixels.y;
    }
    // The scale set below is relative to the parent, so the parent's own is taken out here.
    if (const Ref<Transform> outer = rect.parent()) unit /= outer->scale().y;
    rect.m_fullSize = pixels / factor;
    rect.m_pivot = {0.5f, 0.5f};
    if (rect.position() != centre) rect.setPosition(centre);
    if (rect.angles() != angles) rect.setAngles(angles);
    if (rect.localScale() != Vector3{unit, unit, unit}) rect.setLocalScale({unit, unit, unit});
}

void Canvas::updateAll() {
    for (std::size_t i = 0; i < active->size(); ++i) {
        const auto rect = as<UiRect>((*active)[i]->transform());
        if (rect && rect->place()) rect->placeTree();
    }
    Layout::step();
}

void Canvas::cast(Vector2 point, std::vector<Ref<SceneObject>>& hits) {
    const auto castFrom = [&](const Camera* camera) {
        Stage::current().sort(camera);
        for (const Ref<Drawable>& drawable : std::views::reverse(Stage::current().drawables)) {
            const auto canvas = as<Canvas>(drawable);
            if (!canvas || !canvas->isActive() || !canvas->isSeenBy(camera)) continue;
            // A cast can come before the next draw, so the list may be out of date.
            canvas->m_content->update(*canvas);
            canvas->m_content->cast(point, camera, hits);
        }
    };
    castFrom(nullptr); // the screen itself lies above all cameras
    for (const Ref<Camera>& camera : std::views::reverse(Camera::all())) {
        if (camera && !camera->target) castFrom(camera.get());
    }
}

bool Canvas::isSeenBy(const Camera* camera) const {
    const Canvas& root = outermost();
    if (&root != this && !m_hasOwnSorting) return false; // the canvas around it draws it
    return root.m_kind == Kind::World ? Drawable::isSeenBy(camera) : root.shownBy() == camera;
}

void Canvas::draw(Painter& painter) {
    m_content->update(*this);
    m_content->draw(painter);
}

bool isInteractable(const SceneObject& object) {
    // Walks the hierarchy itself, starting with the object, so it needs no collected content.
    for (Ref<Transform> place = object.transform(); place; place = place->parent()) {
        const Ref<CanvasGroup> group = place->get<CanvasGroup>();
        if (group && group->enabled() && !group->isInteractable) return false;
    }
    return true;
}

// The lists hold only groups that were enabled when collected, so switching one calls for new
// lists.
void CanvasGroup::enable() { Canvas::refresh(); }
void CanvasGroup::disable() { Canvas::refresh(); }

} // namespace Engine
