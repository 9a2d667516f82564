#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "engine/drawing/assets/render_texture.h"
#include "engine/drawing/scene/camera.h"

#include <string>
#include <vector>

// Takes blurred pictures of a cutscene scene without its people, for the story manager to put one behind the next
// board. What it hides stays hidden, since the scene is about to go.
class LevelBackgroundCreator : public Kesmar::Behaviour {
public:
    void CreateBackgrounds(); // does nothing without cameras, and in a run that draws nothing

private:
    void TakeSnapshots();
    void HideActors();
    static void Scale(Ref<Engine::Texture> texture, Ref<Engine::RenderTexture> target);
    static bool CacheTexture(const std::string& filename, const Engine::Texture& texture);

    std::vector<Ref<Engine::Camera>> m_backgroundCameras;
    std::vector<Ref<Engine::Transform>> m_actionRoots; // their own children may be people, or belong to an action
    std::vector<Ref<Engine::SceneObject>> m_disabledObjects;
    float m_resize = 0.5f;

    BOOST_DESCRIBE_CLASS(LevelBackgroundCreator, (Kesmar::Behaviour), (), (),
                         (m_backgroundCameras, m_actionRoots, m_disabledObjects, m_resize))
};
