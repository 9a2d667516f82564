/*
 * Collects rectangles whose layout is out of date and lays them out together in `step`. `refresh`
 * climbs from a changed component to the outermost controller that it can affect and queues that
 * one once. `rebuildNow` then measures upwards and arranges downwards, first for the width and
 * then for the height, so heights can depend on finished widths. `sizeOf` is where controllers
 * learn what the sources on an object want.
 */
#include "engine/interface/layout.h"

#include "engine/interface/layout_groups.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"

#include <algorithm>
#include <limits>

namespace Engine {

static PerRun<std::vector<Ref<UiRect>>> waiting;
// Set during a rebuild, when sizes change all the time: without it each change would queue another
// layout.
static bool isArranging = false;

void LayoutElement::setLayoutSize(Axis axis, LayoutSize size) {
    (axis == Axis::Horizontal ? m_width : m_height) = size;
    Layout::refresh(*this);
}

void LayoutElement::setIgnoresLayout(bool ignores) {
    m_ignoresLayout = ignores;
    Layout::refresh(*this);
}

void LayoutElement::enable() { Layout::refresh(*this); }
void LayoutElement::disable() { Layout::refresh(*this); }

template<class Visit> static void visitActiveChildren(const Transform& parent, Visit visit) {
    for (int i = 0; i < parent.childCount(); ++i) {
        const Ref<Transform> child = parent.child(i);
        if (child->object()->isActive()) visit(*child);
    }
}

template<class T> static void visitActive(const Transform& place, auto visit) {
    for (const Ref<T>& part : place.getAll<T>()) {
        const Ref<Component> component = as<Component>(part);
        if (component && component->isActive()) guarded([&] { visit(*part); }, component);
    }
}

static void measure(const Transform& place, Axis axis) {
    // Children first, since a group adds up what its children have just measured.
    visitActiveChildren(place, [=](const Transform& child) { measure(child, axis); });
    visitActive<LayoutSource>(place, [=](LayoutSource& source) { source.measure(axis); });
}

static void arrange(const Transform& place, Axis axis) {
    // Who changes its own size comes before who divides it among the children.
    for (const bool isGroup : {false, true}) {
        visitActive<LayoutController>(place, [=](LayoutController& controller) {
            if ((dynamic_cast<LayoutGroup*>(&controller) != nullptr) == isGroup) controller.arrange(axis);
        });
    }
    visitActiveChildren(place, [=](const Transform& child) { arrange(child, axis); });
}

void Layout::rebuildNow(UiRect& rect) {
    // Puts back the former value at the end, so a rebuild inside another does not lift the guard
    // early.
    const bool wasArranging = std::exchange(isArranging, true);
    for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        measure(rect, axis);
        arrange(rect, axis);
    }
    isArranging = wasArranging;
}

void Layout::refresh(const Component& component) {
    if (isArranging) return; // everybody below is arranged too
    // From the nearest object that cares for sizes up to the last one that passes them on.
    Ref<UiRect> outermost;
    // Plain objects are passed over until the first controller; after that the first plain one
    // ends the climb. For a text in a row in a column on a plain panel, the column is queued.
    for (Ref<Transform> place = component.transform(); place; place = place->parent()) {
        if (place->get<LayoutController>()) {
            outermost = as<UiRect>(place);
        } else if (outermost) {
            break;
        }
    }
    if (!outermost || std::find(waiting->begin(), waiting->end(), outermost) != waiting->end()) return;
    waiting->push_back(outermost);
}

void Layout::step() {
    for (std::size_t i = 0; i < waiting->size(); ++i) { // grows when hooks change something
        // Copied because the slot is emptied next; an empty slot no longer counts as waiting in
        // `refresh`. Rectangles that are gone or inactive are dropped.
        const Ref<UiRect> rect = (*waiting)[i];
        (*waiting)[i] = nullptr;
        if (rect && rect->object()->isActive()) rebuildNow(*rect);
    }
    waiting->clear();
}

LayoutSize Layout::sizeOf(const SceneObject& object, Axis axis, const LayoutSource* without) {
    struct Best {
        float value = 0;
        // The lowest possible value, so the first size that is said is taken whatever its
        // priority.
        int priority = std::numeric_limits<int>::min();
        void take(float other, int itsPriority) {
            // A size that is not said leaves the others in force. An element of priority 1 that
            // says just a preferred 80, beside an image with minimum 0 and preferred 200, gives 0
            // and 80.
            if (other < 0 || itsPriority < priority) return;
            value = itsPriority == priority ? std::max(value, other) : other;
            priority = itsPriority;
        }
    };
    Best min, preferred, flexible;
    visitActive<LayoutSource>(*object.transform(), [&](const LayoutSource& source) {
        if (&source == without) return;
        const LayoutSize size = source.layoutSize(axis);
        min.take(size.min, source.layoutPriority());
        preferred.take(size.preferred, source.layoutPriority());
        flexible.take(size.flexible, source.layoutPriority());
    });
    return {min.value, std::max(min.value, preferred.value), flexible.value};
}

} // namespace Engine
