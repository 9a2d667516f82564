#pragma once

#include "client/common.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/loop/routine.h"
#include "engine/motion/clip_player.h"

namespace Highfold {

// The ring and the icon of a hotspot. It bobs until a card is open.
class HotspotIconTag : public Engine::Component {
public:
    Ref<Engine::SpriteRenderer> Hotspot() const { return m_hotspot; }
    Ref<Engine::SpriteRenderer> Icon() const { return m_icon; }
    bool HasSpriteRenderer() const { return bool(m_icon); }

    void SetHotspot(Ref<Engine::Sprite> hotspot, Ref<Engine::Sprite> icon, Engine::Colour color);
    void SetEndOfStoryContent();

    // Frozen, it is larger and takes no taps.
    bool IsFrozen() const { return m_isFrozen; }
    void StopAnimation(bool isActive); // `isActive`: the open card is its own
    void RestartAnimation();
    void Disable(); // fades out

private:
    Engine::Routine FadeOut();
    void SetAlpha(float alpha);
    void SetFrozen(bool isFrozen);

    Ref<Engine::SpriteRenderer> m_hotspot, m_icon;
    Ref<Engine::ClipPlayer> m_animation;
    Ref<Engine::SceneObject> m_shineObject;
    Ref<Engine::Sprite> m_endOfStoryItem;
    Vector3 m_defautSize{1, 1, 1}; // its scale before the last freeze
    bool m_isFrozen = false;

    BOOST_DESCRIBE_CLASS(HotspotIconTag, (Engine::Component), (), (),
                         (m_hotspot, m_icon, m_animation, m_shineObject, m_endOfStoryItem, m_defautSize))
};

} // namespace Highfold
