#pragma once

#include "client/framework/components/behaviour.h"
#include "engine/motion/skeleton_graphic.h"

#include <string_view>
#include <vector>

namespace Kesmar {
inline namespace TransformExtensions {

// Puts a transform where a bone is, relative to the skeleton's object. The second form is for a canvas.
void SetLocalSkeletonBoneTransform(Engine::Ref<Engine::Transform> transform, const Engine::Skeleton::Bone& bone);
void SetLocalSkeletonBoneTransformUI(Engine::Ref<Engine::Transform> transform, const Engine::Skeleton::Bone& bone,
                                     Engine::SkeletonGraphic& skeleton);

} // namespace TransformExtensions

// Lets other parts of the interface follow the bones of the skeleton on its object.
class SkeletonGraphicUI : public Behaviour {
public:
    const Engine::Ref<Engine::SkeletonGraphic>& Animator() const { return m_animator; }
    Engine::Skeleton& Skeleton() const { return m_animator->skeleton(); }
    Engine::SkeletonState& AnimationState() const { return m_animator->state(); }

    void AddOverlay(Engine::Ref<Engine::UiRect> transform, std::string_view boneName);
    void RemoveOverlay(Engine::Ref<Engine::UiRect> transform);

    void OnAwake() override;
    void OnLateUpdate() override;

private:
    struct Overlay {
        Engine::Ref<Engine::UiRect> transform;
        std::size_t bone; // its place in the skeleton
    };

    Engine::Ref<Engine::SkeletonGraphic> m_animator;
    Engine::Ref<Engine::UiRect> m_transform;
    std::vector<Overlay> m_overlays;

    BOOST_DESCRIBE_CLASS(SkeletonGraphicUI, (Behaviour), (), (), ())
};

} // namespace Kesmar
