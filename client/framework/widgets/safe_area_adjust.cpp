/*
 * Fits a rectangle to the safe area by turning its pixel bounds into anchors, which are fractions
 * of the screen. The area comes from a provider template if one is found, otherwise from the
 * device.
 */
#include "client/framework/widgets/safe_area_adjust.h"

#include "engine/content/resources.h"
#include "engine/interface/ui_rect.h"

namespace Kesmar::UI {

using Engine::Screen;

void SafeAreaAdjust::OnAwake() {
    if (const auto blueprint = Engine::Resources::blueprint(SafeAreaProviderResource)) {
        m_safeAreaProvider = blueprint->get<ISafeAreaProvider>();
        m_safeAreaProvider->Init();
    }
    RegisterLateUpdate();
}

void SafeAreaAdjust::OnStart() {
    Adjust();
    m_orientation = Screen::orientation();
}

void SafeAreaAdjust::OnLateUpdate() {
    if (std::exchange(m_orientation, Screen::orientation()) != m_orientation) Adjust();
}

void SafeAreaAdjust::Adjust() {
    // Setting the anchors can call `rectChanged`, which leads back here; the flag ends that loop.
    if (m_isAdjusting) return; // its own change is told to it
    const auto rect = get<Engine::UiRect>();
    if (!rect) return; // it is being destroyed, and the late pass still reaches it
    m_isAdjusting = true;
    const Engine::Vector2 screen = Screen::size();
    // Avoids dividing by zero. On a screen 2000 high, an area from 100 to 1900 gives anchors 0.05
    // and 0.95.
    if (screen.x > 0 && screen.y > 0) {
        const Engine::Rect area = m_safeAreaProvider ? m_safeAreaProvider->SafeArea() : Screen::safeArea();
        rect->setAnchors({area.min.x / screen.x, area.min.y / screen.y},
                         {area.max().x / screen.x, area.max().y / screen.y});
    }
    rect->setOffsets({}, {});
    m_isAdjusting = false;
}

} // namespace Kesmar::UI
