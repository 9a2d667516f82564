/*
 * Finds regions by name and builds an atlas out of single sprites, with one page for each
 * different texture.
 */
#include "engine/motion/skeleton_atlas.h"

#include <algorithm>

namespace Engine {

const SkeletonAtlas::Region* SkeletonAtlas::find(std::string_view name) const {
    // Among regions of the same name the first one wins.
    const auto found =
        std::find_if(regions.begin(), regions.end(), [&](const Region& region) { return region.name == name; });
    return found == regions.end() ? nullptr : &*found;
}

const SkeletonAtlas* SkeletonAtlasAsset::atlas() {
    // Built on the first call and then kept, so later changes to the sprites do not show.
    // Skeletons hold pointers into the regions, which growing the list could break.
    if (m_atlas.regions.empty()) {
        for (const Ref<Sprite>& sprite : sprites) {
            if (sprite) add(*sprite);
        }
    }
    return m_atlas.regions.empty() ? nullptr : &m_atlas;
}

void SkeletonAtlasAsset::add(const Sprite& sprite) {
    std::vector<SkeletonAtlas::Page>& pages = m_atlas.pages;
    const Ref<Texture>& texture = sprite.texture();
    const auto page =
        std::find_if(pages.begin(), pages.end(), [&](const auto& known) { return known.texture == texture; });
    // The index is taken before push_back invalidates the iterator. For a new texture it equals
    // the old page count, which is where the page then goes.
    SkeletonAtlas::Region region{.page = std::size_t(page - pages.begin()), .name = sprite.name()};
    if (page == pages.end()) pages.push_back({texture->name(), texture, nullptr, texture->width(), texture->height()});

    const Rect rect = sprite.rect(), uv = sprite.uv();
    region.x = int(rect.min.x);
    region.y = int(rect.min.y);
    region.width = region.fullWidth = int(rect.size.x);
    region.height = region.fullHeight = int(rect.size.y);
    region.u = uv.min.x;
    // The top edge is the greater v, as v grows upwards here.
    region.v = uv.max().y;
    region.u2 = uv.max().x;
    region.v2 = uv.min.y;
    region.pivot = sprite.pivot();
    region.pixelsPerUnit = sprite.pixelsPerUnit();
    m_atlas.regions.push_back(std::move(region));
}

} // namespace Engine
