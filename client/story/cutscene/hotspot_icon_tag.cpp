/*
 * Dresses a hotspot's ring and icon and switches them between bobbing and frozen. StopAnimation
 * and RestartAnimation work as a pair: the first stores the scale and enlarges it, the second puts
 * it back. RestartAnimation also brings back an icon that Disable has faded out.
 */
#include "client/story/cutscene/hotspot_icon_tag.h"

#include "client/framework/tasks/wait_until_time.h"
#include "engine/input/box_collider.h"
#include "engine/objects/transform.h"

#include <algorithm>

namespace Highfold {

void HotspotIconTag::SetHotspot(Ref<Engine::Sprite> hotspot, Ref<Engine::Sprite> icon, Engine::Colour color) {
    m_hotspot->sprite = hotspot;
    m_icon->sprite = icon;
    m_icon->colour = color;
    if (m_shineObject) m_shineObject->get<Engine::SpriteRenderer>()->sprite = hotspot;
}

void HotspotIconTag::SetEndOfStoryContent() {
    if (m_endOfStoryItem) m_icon->sprite = m_endOfStoryItem;
}

void HotspotIconTag::StopAnimation(bool isActive) {
    if (const auto idle = m_animation->state(m_animation->defaultClip->name())) {
        // The open card's own icon is held halfway through the clip, the others at its start. The
        // time is set before sample so that the pose is applied before the clip stops.
        idle->setNormalisedTime(isActive ? 0.5f : 0);
    }
    m_animation->sample();
    m_animation->stop();
    m_defautSize = transform()->localScale();
    // From a scale of 1 this gives 1.2, and RestartAnimation returns it to the stored 1.
    transform()->setLocalScale(m_defautSize * 1.2f);
    SetFrozen(true);
}

void HotspotIconTag::RestartAnimation() {
    object()->setActive(true);
    SetAlpha(1);
    m_animation->play();
    transform()->setLocalScale(m_defautSize);
    SetFrozen(false);
}

void HotspotIconTag::SetFrozen(bool isFrozen) {
    m_isFrozen = isFrozen;
    if (m_shineObject) m_shineObject->setActive(isFrozen);
    // The collider is looked up through the parents, and switching it off is what stops the taps
    // while frozen.
    if (const auto collider = getInParents<Engine::BoxCollider>()) collider->setEnabled(!isFrozen);
}

void HotspotIconTag::Disable() { Engine::start(this, FadeOut()); }

Engine::Routine HotspotIconTag::FadeOut() {
    // Alpha runs from 1 down to 0 in 0.2 seconds; the max keeps a last step past the end from
    // making it negative.
    WaitUntilTime1_0 fade(0.2f, [this](float alpha) { SetAlpha(std::max(alpha, 0.f)); });
    co_yield fade;
    object()->setActive(false);
}

void HotspotIconTag::SetAlpha(float alpha) {
    for (const auto& renderer : {m_hotspot, m_icon}) renderer->colour.a = alpha;
}

} // namespace Highfold
