/*
 * Builds a skeleton atlas from sprites the first time it is asked for, and again after the sprites
 * were replaced. Each atlas page gets a material, taken from a cache shared by all these assets
 * when shader and texture match.
 */
#include "client/framework/graphics/engine_skeleton_atlas_asset.h"

#include "engine/log/log.h"

#include <algorithm>

namespace Dunmere::Skeleton {

const Engine::SkeletonAtlas* EngineSkeletonAtlasAsset::GetAtlas() {
    if ((!IsLoaded() || materials.empty()) && !m_sprites.empty()) CreateAtlas();
    if (IsLoaded() && !materials.empty()) return &m_atlas;
    Engine::Log::error("Materials not set for atlas asset: " + name(), this);
    Clear();
    return nullptr;
}

void EngineSkeletonAtlasAsset::SetSprites(std::vector<Engine::Ref<Engine::Sprite>> newSprites) {
    m_sprites = std::move(newSprites);
    // Leaves no regions, which makes the next GetAtlas build from the new sprites. With an empty
    // list it logs an error and returns null.
    Clear();
}

// Compares by count and name, so an empty sprite entry makes the answer false.
bool EngineSkeletonAtlasAsset::AreRegionsUpToDate() const {
    return m_sprites.empty() ||
           (m_atlas.regions.size() == m_sprites.size() &&
            std::ranges::all_of(m_sprites, [&](const auto& sprite) { return sprite && m_atlas.find(sprite->name()); }));
}

void EngineSkeletonAtlasAsset::CreateAtlas() {
    if (!m_shader) m_shader = Engine::Shader::find("Sprites/Default");
    Clear();
    materials.clear();
    for (const auto& sprite : m_sprites) {
        if (sprite) add(*sprite);
    }
    for (Engine::SkeletonAtlas::Page& page : m_atlas.pages) {
        page.material = MaterialOf(page.texture);
        // Pushed in page order, so a material has the same index as its page.
        materials.push_back(page.material);
    }
}

EngineSkeletonAtlasAsset::Material
EngineSkeletonAtlasAsset::MaterialOf(const Engine::Ref<Engine::Texture>& texture) const {
    for (const Material& known : *s_cache) {
        if (known->shader() == m_shader && known->mainTexture() == texture) return known;
    }
    const Material material = Engine::makeAsset<Engine::Material>(texture->name(), m_shader);
    material->setMainTexture(texture);
    s_cache->push_back(material);
    return material;
}

} // namespace Dunmere::Skeleton
