/*
 * Keeps interface rectangles on the bones of an animated skeleton. AddOverlay looks a bone up by
 * name once and stores its index; OnLateUpdate then copies the pose of that bone to the rectangle
 * every time. Late updates are registered with the first overlay and end when the last one is
 * removed.
 */
#include "client/framework/graphics/skeleton_graphic_ui.h"

#include "engine/log/log.h"

#include <algorithm>

namespace Kesmar {

void TransformExtensions::SetLocalSkeletonBoneTransform(Engine::Ref<Engine::Transform> transform,
                                                        const Engine::Skeleton::Bone& bone) {
    transform->setLocalPosition(bone.position);
    transform->setLocalAngles({0, 0, bone.angle()});
    transform->setLocalScale({bone.scale().x, bone.scale().y, 1});
}

void TransformExtensions::SetLocalSkeletonBoneTransformUI(Engine::Ref<Engine::Transform> transform,
                                                          const Engine::Skeleton::Bone& bone,
                                                          Engine::SkeletonGraphic& skeleton) {
    SetLocalSkeletonBoneTransform(transform, bone);
    // Replaces the position that was just set, while angle and scale stay. With a data scale of
    // 0.01 a bone at 0.5 lands at 50.
    transform->setLocalPosition(bone.position / skeleton.data->scale);
}

void SkeletonGraphicUI::OnAwake() {
    Behaviour::OnAwake();
    m_animator = get<Engine::SkeletonGraphic>();
    m_transform = get<Engine::UiRect>();
}

void SkeletonGraphicUI::AddOverlay(Engine::Ref<Engine::UiRect> transform, std::string_view boneName) {
    if (!m_animator) OnAwake(); // somebody was faster
    const auto* bone = Skeleton().findBone(boneName);
    if (!bone) return Engine::Log::error("The skeleton has no bone " + std::string(boneName), this);
    // findBone points into the array of bones, so the difference of the pointers is the index.
    m_overlays.push_back({transform, std::size_t(bone - Skeleton().bones.data())});
    m_animator->advance(0);
    RegisterLateUpdate();
}

void SkeletonGraphicUI::RemoveOverlay(Engine::Ref<Engine::UiRect> transform) {
    const auto found = std::ranges::find(m_overlays, transform, &Overlay::transform);
    if (found == m_overlays.end()) return;
    m_overlays.erase(found);
    if (m_overlays.empty()) UnregisterLateUpdate();
}

void SkeletonGraphicUI::OnLateUpdate() {
    for (const auto& [overlay, bone] : m_overlays) {
        if (!overlay) continue;
        SetLocalSkeletonBoneTransformUI(overlay, Skeleton().bones.at(bone), *m_animator);
        const auto parent = overlay->parent();
        if (parent == m_transform) continue;
        // The position is still relative to the skeleton, so under another parent it goes through
        // the world into that parent's space. Without a parent the world position is the local
        // one.
        const Engine::Vector3 place = m_transform->toWorld().point(overlay->localPosition());
        overlay->setLocalPosition(parent ? parent->toWorld().inverse().point(place) : place);
    }
}

} // namespace Kesmar
