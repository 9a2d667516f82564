/*
 * Advances the animations in update and rebuilds the mesh from the pose in lateUpdate, so what is
 * drawn includes changes made in between.
 */
#include "engine/motion/skeleton_animation.h"

#include "engine/loop/time.h"

namespace Engine {

void SkeletonAnimation::wake() {
    if (!get<MeshRenderer>()) object()->add<MeshRenderer>();
    if (data) initialise(false);
}

void SkeletonAnimation::update() { advance(Time::delta()); }

void SkeletonAnimation::lateUpdate() {
    const auto renderer = get<MeshRenderer>();
    if (!renderer || !data) return;
    if (!m_mesh) m_mesh = makeAsset<Mesh>(name());
    renderer->mesh = m_mesh;
    // Only fills a gap, so a material chosen by others stays.
    if (!renderer->sharedMaterial()) renderer->setSharedMaterial(skeleton().material());

    skeleton().build(m_mesh->vertices, m_parts, 1);
    m_mesh->parts.clear();
    m_mesh->triangles.clear();
    for (const auto& [texture, quads] : m_parts) {
        m_mesh->parts.push_back({texture, quads * 4, quads * 6});
        // Corner numbers start again at 0 for each part; its second quad gives 4, 5, 6, 4, 6, 7.
        for (std::size_t first = 0; first < quads * 4; first += 4) {
            for (const std::size_t corner : {0, 1, 2, 0, 2, 3})
                m_mesh->triangles.push_back(std::uint16_t(first + corner));
        }
    }
}

void SkeletonAnimation::destroyed() {
    // The mesh was made here, so it also ends here.
    if (m_mesh) destroy(m_mesh);
}

} // namespace Engine
