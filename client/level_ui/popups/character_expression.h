#pragma once

#include "client/common.h"
#include "engine/motion/clip_player.h"
#include "engine/motion/skeleton_graphic.h"

#include <string_view>

// Maren beside a popup or on a banner, and the heart that the player is about to lose. The economy's configuration can
// switch her off; then she never appears and nothing here has an effect.
class CharacterExpression : public Engine::Component {
public:
    static bool ShowExpression();

    // She loops that animation. `setEyes` asks for the glimmer of an extreme level, if the next level is one.
    void SetCharacterExpression(std::string_view animName, bool setEyes, bool setHeart);
    // She cheers, also without the panel of her popup, and the heart mends.
    void SetCharacterHappySequence(bool removePopup, bool willLoseLife);
    void HideCharacter(); // she slides out

    // With these two a second popup goes on where she was in the first.
    float CurrentAnimationLength() const; // seconds that she has played of it
    void SetAnimationAtTime(std::string_view animName, float trackTime);

private:
    Ref<Engine::SkeletonGraphic> m_vazor; // the figure
    Ref<Engine::ClipPlayer> m_movementAnimation;
    Ref<Engine::SceneObject> m_eyes;
    Ref<Engine::SceneObject> m_container; // the popup's panel with its buttons; she stands outside of it
    Ref<Engine::SkeletonGraphic> m_heart;

    BOOST_DESCRIBE_CLASS(CharacterExpression, (Engine::Component), (), (),
                         (m_vazor, m_movementAnimation, m_eyes, m_container, m_heart))
};
