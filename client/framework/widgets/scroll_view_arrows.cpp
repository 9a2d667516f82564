/*
 * Keeps up to four arrows around a scroll view in step with how far it is scrolled. OnAwake ties
 * UpdateArrows to scrolling and to changes among the content's children, and gives each arrow that
 * has a button a fling. UpdateArrows compares the content with the viewport and can also switch
 * off scrolling and its bars when nothing overflows.
 */
#include "client/framework/widgets/scroll_view_arrows.h"

#include "client/framework/support/scene_object_extensions.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/interface/graphic.h"

namespace Kesmar::UI {

void ScrollViewArrows::OnAwake() {
    m_scroller = get<Engine::ScrollView>();
    m_scroller->valueChanged.add(Base::Callback<void(Engine::Vector2)>::of<&ScrollViewArrows::HandleScrolled>(this));
    GetOrAddComponent<TransformChildChangeDetector>(m_scroller->content()->object())
        ->OnChildrenChanged.add(Base::Callback<void()>::of<&ScrollViewArrows::UpdateArrows>(this));
    // The direction is the one in which the content moves, not the one in which the arrow points:
    // to show more on the right, the content goes left, hence -1 in x.
    FlingOnPress(m_upArrow, {0, -1});
    FlingOnPress(m_downArrow, {0, 1});
    FlingOnPress(m_leftArrow, {1, 0});
    FlingOnPress(m_rightArrow, {-1, 0});
}

// By most of what is in view.
void ScrollViewArrows::FlingOnPress(const Engine::Ref<Engine::SceneObject>& arrow, Engine::Vector2 direction) {
    const auto button = arrow ? arrow->get<Engine::Button>() : nullptr;
    if (!button) return;
    button->click.add([this, direction] { m_scroller->fling(direction * m_scroller->viewport()->size() * 1.6f); });
}

void ScrollViewArrows::UpdateArrows() {
    if (m_isUpdating) return; // what it shows may make the list tell of a change
    // A return between here and the reset at the end would leave the flag set, and later calls
    // would stop at the check above.
    m_isUpdating = true;
    Engine::Canvas::updateAll();

    const Engine::Vector2 content = m_scroller->content()->size(), view = m_scroller->viewport()->size();
    const Engine::Vector2 position = m_scroller->normalisedPosition();
    // Position 1 is the top or the right end. The margin lets a value rounded to just below 1
    // count as the end.
    const float end = 1 - std::numeric_limits<float>::epsilon();
    const auto show = [](const Engine::Ref<Engine::SceneObject>& arrow, bool isMore) {
        if (arrow) arrow->setActive(isMore);
    };
    // Stays true only while no scrolled axis overflows. For a vertical content of 900 in a view of
    // 600 at position 1 it becomes false, the up arrow hides and the down arrow shows.
    bool fits = true;
    if (m_scroller->isVertical()) {
        fits = content.y <= view.y;
        show(m_upArrow, !fits && position.y < end);
        show(m_downArrow, !fits && position.y > 0);
    }
    if (m_scroller->isHorizontal()) {
        const bool isWider = content.x > view.x;
        show(m_leftArrow, isWider && position.x > 0);
        show(m_rightArrow, isWider && position.x < end);
        fits = fits && !isWider;
    }
    if (m_disabledScrollingIfContentFits) {
        const auto showBar = [&](bool isUsed, const Engine::Ref<Engine::ScrollBar>& bar) {
            if (isUsed && bar) bar->object()->setActive(!fits);
        };
        showBar(m_scroller->isVertical(), m_scroller->verticalBar());
        showBar(m_scroller->isHorizontal(), m_scroller->horizontalBar());
        m_scroller->setEnabled(!fits);
        if (const auto graphic = m_scroller->get<Engine::Graphic>()) graphic->setEnabled(!fits);
    }
    m_isUpdating = false;
}

} // namespace Kesmar::UI
