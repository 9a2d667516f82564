#pragma once

#include "client/common.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/loop/routine.h"
#include "engine/motion/clip_player.h"

namespace Highfold {

// The ring and the icon of a hotspot. It bobs until a card is open.
// TODO(first version): it keeps the pictures of its template.
class HotspotIconTag : public Engine::Component {
public:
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
    Vector3 m_defautSize{1, 1, 1}; // its scale before the last freeze

    BOOST_DESCRIBE_CLASS(HotspotIconTag, (Engine::Component), (), (),
                         (m_hotspot, m_icon, m_animation, m_shineObject, m_defautSize))
};

} // namespace Highfold
