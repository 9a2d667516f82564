/*
 * Finds room for pictures on square pages: take cuts a slot from the free place that fits most
 * tightly and lists what remains as free, and giveBack returns a slot.
 */
#include "engine/drawing/gpu/atlas.h"

#include <algorithm>

namespace Engine {

Atlas::Slot Atlas::take(int width, int height) {
    // The free place with the least to spare on its tighter side.
    const auto spare = [&](const Slot& slot) {
        // Side means that it does not fit.
        const int across = slot.width - width, up = slot.height - height;
        return across < 0 || up < 0 ? Side : std::min(across, up);
    };
    auto best = std::min_element(m_free.begin(), m_free.end(),
                                 [&](const Slot& a, const Slot& b) { return spare(a) < spare(b); });
    if (best == m_free.end() || spare(*best) == Side) {
        best = m_free.insert(m_free.end(), {int(m_taken.size()), 0, 0, Side, Side});
        m_taken.push_back(0);
    }
    const Slot whole = *best;
    m_free.erase(best);

    // What remains is cut so that one of the two rests is as large as possible.
    const int right = whole.width - width, above = whole.height - height;
    // On a new page, 100 x 50 leaves 1948 to the right and 1998 above, so the upper rest gets the
    // full width, 2048 x 1998, and the right one is 1948 x 50.
    const bool isWide = right > above;
    const Slot rests[] = {
        {whole.page, whole.x + width, whole.y, right, isWide ? whole.height : height},
        {whole.page, whole.x, whole.y + height, isWide ? width : whole.width, above},
    };
    for (const Slot& rest : rests) {
        if (rest.width > 0 && rest.height > 0) m_free.push_back(rest);
    }
    ++m_taken[std::size_t(whole.page)];
    return {whole.page, whole.x, whole.y, width, height};
}

void Atlas::giveBack(const Slot& slot) {
    // Returned slots are not joined with their neighbours; only a page with nothing taken becomes
    // one whole place again.
    if (--m_taken[std::size_t(slot.page)] > 0) {
        m_free.push_back(slot);
        return;
    }
    std::erase_if(m_free, [&](const Slot& free) { return free.page == slot.page; });
    m_free.push_back({slot.page, 0, 0, Side, Side});
}

} // namespace Engine
