/*
 * Replaces the texture of a raw image with a smaller, blurred copy. The copy comes from the
 * texture cache, from a blur already under way for the same id, or from a new blur. It may arrive
 * frames later, so each request carries a number, and a copy is shown only if the component is
 * alive, the request is still the latest and the image still has the source texture.
 */
#include "client/framework/graphics/blur_raw_image.h"

#include "client/framework/graphics/texture_cache.h"

#include <algorithm>

using Engine::Ref;
using Engine::Texture;

namespace Kesmar {

// A texture named sky with amount 4 and down scale 2 gives Blurred_sky_4_2.
std::string BlurRawImage::GetCacheId(const Texture& texture, int amount, int downScale) {
    return "Blurred_" + texture.name() + "_" + std::to_string(amount) + "_" + std::to_string(downScale);
}

void BlurRawImage::Show(Ref<Texture> blurred) {
    m_blurredTexture = blurred;
    get<Engine::RawImage>()->setTexture(blurred);
    m_isReady = true;
}

void BlurRawImage::Blur() {
    // Does nothing while a copy is shown; ClearBlurred has to come first to get another.
    if (m_blurredTexture) return;
    const Ref<Texture> source = get<Engine::RawImage>()->texture();
    const int request = ++m_request;
    if (!source) {
        m_isReady = true;
        return;
    }
    // Callbacks must ask this before they touch the component, since it may have been destroyed by
    // the time they run.
    const auto isWanted = [self = Ref(this), request, source] {
        return self && self->m_request == request && self->get<Engine::RawImage>()->texture() == source;
    };
    const std::string id = GetCacheId(*source, m_amount, m_downScale);
    if (!m_useTextureCache) {
        BlurTexture(source, [this, isWanted, id](Ref<Texture> blurred) {
            blurred->setName(id);
            if (isWanted()) {
                Show(blurred);
            } else {
                // Without the cache nobody else holds this copy, so an unwanted one is destroyed
                // here.
                Engine::destroy(blurred);
            }
        });
        return;
    }

    const Ref<TextureCache> cache = TextureCache::Instance();
    if (const Ref<Texture> blurred = cache->Get(id)) {
        Show(blurred);
    } else if (cache->IsPreLoading(id)) {
        cache->WaitPreLoad<Texture>(id, [this, isWanted](Ref<Texture> made) {
            if (isWanted()) Show(made);
        });
    } else {
        // Marks the id before the blur starts, so that other images asking for it meanwhile wait
        // instead of blurring again.
        cache->PreLoad(id);
        BlurTexture(source, [this, isWanted, cache, id](Ref<Texture> made) {
            made->setName(id);
            cache->Cache(id, made);
            if (isWanted()) Show(made);
        });
    }
}

void BlurRawImage::ClearBlurred() {
    // Makes copies still under way count as outdated when they arrive.
    ++m_request;
    m_isReady = false;
    // A cached copy may be on other images too, so only an uncached one is destroyed.
    if (!m_useTextureCache) Engine::destroy(m_blurredTexture);
    m_blurredTexture = nullptr;
}

void BlurRawImage::ForceBlur() {
    ClearBlurred();
    Blur();
}

void BlurRawImage::BlurTexture(Ref<Texture> texture, TextureCallback callback) const {
    BlurTexture(texture, m_amount, m_downScale, m_useThreading, std::move(callback));
}

void BlurRawImage::BlurTexture(Ref<Texture> texture, int amount, int downScale, bool useThreading,
                               TextureCallback callback) {
    // Each step halves the size: 1024 with down scale 2 becomes 256. A side of 3 would become 0
    // and is held at 1.
    const int width = std::max(1, texture->width() >> downScale), height = std::max(1, texture->height() >> downScale);
    if (useThreading) {
        ResampleAndBlurAsync(*texture, TextureCache::Instance()->object(), width, height, amount, std::move(callback));
    } else {
        // Without threading the callback has run before this method returns.
        callback(ResampleAndBlur(*texture, width, height, amount));
    }
}

std::string BlurRawImage::PreLoad(Ref<Texture> texture, int amount, int downScale) {
    const std::string id = GetCacheId(*texture, amount, downScale);
    const Ref<TextureCache> cache = TextureCache::Instance();
    if (cache->IsPreLoading(id) || cache->Get(id)) return id;
    cache->PreLoad(id);
    BlurTexture(texture, amount, downScale, true, [cache, id](Ref<Texture> blurred) {
        // The cache may be gone or replaced by the time the blur ends, and then the copy has no
        // owner.
        if (cache && cache == TextureCache::Instance()) {
            blurred->setName(id);
            cache->Cache(id, blurred);
        } else {
            Engine::destroy(blurred);
        }
    });
    return id;
}

void BlurRawImage::OnDestroy() {
    if (!m_useTextureCache) Engine::destroy(m_blurredTexture);
    Behaviour::OnDestroy();
}

} // namespace Kesmar
