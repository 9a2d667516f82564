#pragma once

#include "engine/loop/per_run.h"
#include "engine/motion/skeleton_atlas.h"

#include <string>
#include <vector>

namespace Dunmere::Skeleton {

// An atlas whose regions are sprites that the game has anyway. Atlases with the same textures share their materials.
class EngineSkeletonAtlasAsset : public Engine::SkeletonAtlasAsset {
public:
    using Material = Engine::Ref<Engine::Material>;

    virtual Material PrimaryMaterial() const { return materials.empty() ? nullptr : materials.front(); }
    virtual const std::vector<Material>& Materials() const { return materials; }
    virtual int MaterialCount() const { return int(materials.size()); }
    virtual bool IsLoaded() const { return !m_atlas.regions.empty(); }
    virtual void Clear() { m_atlas = {}; }
    virtual const Engine::SkeletonAtlas* GetAtlas(); // made when somebody asks
    const Engine::SkeletonAtlas* atlas() final { return GetAtlas(); }

    void SetSprites(std::vector<Engine::Ref<Engine::Sprite>> newSprites);
    bool AreRegionsUpToDate() const;

private:
    void CreateAtlas();
    Material MaterialOf(const Engine::Ref<Engine::Texture>& texture) const;

    Engine::Ref<Engine::Shader> m_shader; // none: "Sprites/Default"
    std::vector<Engine::Ref<Engine::Sprite>> m_sprites;
    std::string m_packingTag;
    std::vector<Material> materials; // one a page

    static inline Engine::PerRun<std::vector<Material>> s_cache;

    BOOST_DESCRIBE_CLASS(EngineSkeletonAtlasAsset, (Engine::SkeletonAtlasAsset), (), (),
                         (m_shader, m_sprites, m_packingTag))
};

} // namespace Dunmere::Skeleton
