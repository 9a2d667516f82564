#pragma once

#include "client/common.h"
#include "client/framework/views/spinner_popup.h"
#include "engine/interface/image.h"

#include <string_view>
#include <vector>

namespace Dunmere {

// The loading screen. It has a camera of its own, above those of all scenes, so it also shows while there is no scene.
class SceneLoadSpinnerPopup : public SpinnerPopup {
public:
    // Outside the stack of popups, and kept until it is closed. Before a level it shows Maren and a hint.
    static Ref<SceneLoadSpinnerPopup> ShowBefore(std::string_view sceneName);
    // It switches touches off, but a question that is shown on it needs them. Its desk keeps them from the scene.
    static void AllowTouches();
    // The loading screen would cover a question that the load must ask, so that becomes a part of it, if it shows.
    static void Adopt(Ref<Popup> popup);

    void OnAwake() override;
    void OnStart() override;
    void OnDestroy() override;
    void lateUpdate() override;
    Task CoAppear() override;
    Task CoDisappear() override;

private:
    void Initialize(std::string_view sceneName);
    void PlaceCharacter();
    Tween Fade(float from, float to);

    Ref<Engine::CanvasGroup> m_scenery; // all but Maren
    std::vector<Ref<Engine::Sprite>> m_hints;
    Ref<Engine::Camera> m_camera;
    Ref<Engine::Graphic> m_character;
    Ref<Engine::Image> m_hint;
    Ref<Engine::UiRect> m_background;

    BOOST_DESCRIBE_CLASS(SceneLoadSpinnerPopup, (SpinnerPopup), (), (),
                         (m_scenery, m_hints, m_camera, m_character, m_hint, m_background))
};

} // namespace Dunmere
