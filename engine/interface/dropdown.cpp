/*
 * Turns a click into an open list of rows, and a chosen row back into an index. `submit` opens or
 * closes; `open` copies a row for each option, sizes and places the list, scrolls it to the choice
 * and shows it last. `close` destroys the rows, so the list is built anew at the next opening.
 * Both index setters share one clamp, which also keeps the caption in step.
 */
#include "engine/interface/dropdown.h"

#include "engine/interface/canvas.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/toggle.h"
#include "engine/text/text.h"

#include <algorithm>
#include <utility>

namespace Engine {

void Dropdown::wake() { setIndexQuietly(m_index); }
void Dropdown::disable() { close(); }

void Dropdown::setOptions(std::vector<std::string> options) {
    // The rows hold indices into the old options, so they go before those are replaced.
    close();
    m_options = std::move(options);
    setIndexQuietly(m_index);
}

void Dropdown::setIndex(int index) {
    const int before = m_index;
    setIndexQuietly(index);
    if (m_index != before) changed.fire(m_index);
}

void Dropdown::setIndexQuietly(int index) {
    // Without options the upper end is -1, which the outer `max` turns into 0.
    m_index = std::max(0, std::min(index, int(m_options.size()) - 1));
    if (m_caption) m_caption->setText(m_options.empty() ? "" : m_options[std::size_t(m_index)]);
}

void Dropdown::submit() {
    if (!isActive() || !isInteractable()) return;
    isOpen() ? close() : open();
    click.fire();
}

bool Dropdown::isOpen() const { return m_list && m_list->object()->isActiveSelf(); }

void Dropdown::open() {
    if (isOpen() || m_options.empty()) return;
    const int count = int(m_options.size()), visible = std::min(count, m_maxVisibleItems);
    const float itemHeight = as<UiRect>(m_item->transform())->size().y;
    for (int i = 0; i < count; ++i) addItem(i);
    placeList(float(visible) * itemHeight);

    // With 20 options, 8 of them visible, index 10 gives 6; index 19 gives 15, cut to 12 so that
    // no empty room follows the last row.
    const int first = std::clamp(m_index - visible / 2, 0, count - visible); // the chosen one shows in the middle
    m_view->stop();
    m_view->content()->setSize(Axis::Vertical, float(count) * itemHeight);
    m_view->content()->setAnchoredPosition({0, float(first) * itemHeight});
    m_list->object()->setActive(true);
}

void Dropdown::addItem(int index) {
    const Ref<Toggle> item = instantiate(m_item, m_view->content());
    const auto rect = as<UiRect>(item->transform());
    rect->setAnchoredPosition(rect->anchoredPosition() - Vector2{0, float(index) * rect->size().y});
    item->setName(m_options[std::size_t(index)]);
    item->getInChildren<SdfText>(See::All)->setText(m_options[std::size_t(index)]);
    item->setOnQuietly(index == m_index);
    // Closes first, so handlers of `changed` find the list already closed.
    item->click.add([self = Ref(this), index] {
        self->close();
        self->setIndex(index);
    });
    item->object()->setActive(true);
    m_items.push_back(item);
}

void Dropdown::placeList(float height) {
    const auto own = as<UiRect>(transform()), screen = as<UiRect>(getInParents<Canvas>()->root()->transform());
    const Pose toScreen = screen->toWorld().inverse() * own->toWorld();
    const bool hasRoomBelow = toScreen.point(own->rect().min - Vector2{0, height}).y >= screen->rect().min.y;
    // 0 hangs the list by its top from the lower edge, 1 stands it with its bottom on the upper
    // edge.
    const float edge = hasRoomBelow ? 0 : 1;
    m_list->setAnchors({0, edge}, {1, edge});
    m_list->setPivot({0.5f, 1 - edge});
    m_list->setSize(Axis::Vertical, height);
    m_list->setAnchoredPosition({});
}

void Dropdown::close() {
    // `m_items` is emptied before the first row goes, so a nested call finds nothing to destroy
    // twice.
    for (const Ref<Toggle>& item : std::exchange(m_items, {})) {
        if (item) destroy(item->object());
    }
    if (m_list) m_list->object()->setActive(false);
}

} // namespace Engine
