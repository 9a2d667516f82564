#pragma once

#include "client/common.h"
#include "client/framework/tasks/game_time_manager.h"
#include "engine/drawing/scene/renderer.h"
#include "engine/interface/image.h"

// Scrolls the texture of a renderer, or of a picture in a canvas.
class UVOffset : public Engine::Component {
public:
    void wake() override;
    void enable() override;
    void update() override;
    void SetOffset(float x, float y) { m_offset = m_currentOffset = {x, y}; }

private:
    GameTimeManager::Group m_clock = GameTimeManager::Group::Default;
    Vector2 m_speed; // widths of the texture a second
    Vector2 m_offset;
    bool m_resetOnEnable = true;
    bool m_useSharedMaterial = false; // which scrolls by itself, for all who use it

    Vector2 m_currentOffset;
    Ref<Engine::Renderer> m_renderer;
    Ref<Engine::RawImage> m_rawImage;

    BOOST_DESCRIBE_CLASS(UVOffset, (Engine::Component), (), (),
                         (m_clock, m_speed, m_offset, m_resetOnEnable, m_useSharedMaterial))
};
