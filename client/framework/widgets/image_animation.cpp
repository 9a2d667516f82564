/*
 * Advances a time within the round each frame, picks a sprite from it and touches the image only
 * when the index changes. A second small component starts a clip player, if its object has one.
 */
#include "client/framework/widgets/image_animation.h"

#include "engine/loop/time.h"
#include "engine/math/random.h"
#include "engine/motion/clip_player.h"

#include <cmath>

namespace Kesmar {

void ImageAnimation::OnAwake() {
    Behaviour::OnAwake();
    if (m_randomizeStartTime) m_time = Engine::Random::value();
    m_image = get<Engine::Image>();
    Show();
    RegisterUpdate();
}

void ImageAnimation::OnUpdate() {
    // The remainder wraps the round: 1.25 becomes 0.25, which is frame 1 of 4.
    m_time = std::fmod(m_time + Engine::Time::delta() * speed, 1.f);
    UpdateSprite(int(m_time * float(m_sprites.size())));
}

void ImageAnimation::UpdateSprite(int frame) {
    if (frame == m_currentFrame) return;
    m_currentFrame = frame;
    Show();
}

void ImageAnimation::Show() {
    // Also covers an empty sprite list, where index 0 is already out of range.
    if (m_currentFrame < 0 || m_currentFrame >= int(m_sprites.size())) return;
    m_image->setSprite(m_sprites[std::size_t(m_currentFrame)]);
    if (m_setNativeSize) m_image->setNativeSize();
}

void AnimateOnStart::OnStart() {
    Behaviour::OnStart();
    if (const auto player = get<Engine::ClipPlayer>()) player->play();
}

} // namespace Kesmar
