/*
 * Holds textures by id and keeps a running total of their size for the log. Cache adds to the
 * total, and Remove, which serves both Release and Destroy, subtracts the same amount. Clear
 * destroys everything still held.
 */
#include "client/framework/graphics/texture_cache.h"

#include "base/text.h"

#include <stdexcept>

namespace Kesmar {

// Counts four bytes a pixel whatever the format, so 1024 by 1024 is 4 MB. The first factor is
// widened to keep the product from overflowing an int.
std::int64_t TextureCache::GetTextureSizeInMemory(const Engine::Texture& texture) {
    return std::int64_t(texture.width()) * texture.height() * std::int64_t(sizeof(Engine::Colour32));
}

void TextureCache::LogChange(const char* what, const std::string& id) const {
    Engine::Log::info(std::string(what) + " texture " + id +
                      ", cache size: " + Base::toText(float(double(m_cacheSize) / MEGABYTE)) + " MB");
}

void TextureCache::Cache(const std::string& id, Engine::Ref<Engine::Texture> texture) {
    // Ends the announcement first, so those who wait go on even if the insertion throws.
    m_preLoading.erase(id);
    if (!m_cache.try_emplace(id, texture).second) throw std::invalid_argument("There is a texture " + id + " already");
    m_cacheSize += GetTextureSizeInMemory(*texture);
    LogChange("Cached", id);
}

Engine::Ref<Engine::Texture> TextureCache::Remove(const std::string& id, const char* what) {
    const auto found = m_cache.find(id);
    if (found == m_cache.end()) return nullptr;
    const Engine::Ref<Engine::Texture> texture = found->second;
    m_cache.erase(found);
    m_cacheSize -= GetTextureSizeInMemory(*texture);
    LogChange(what, id);
    return texture;
}

void TextureCache::Destroy(const std::string& id) { Engine::destroy(Remove(id, "Freed")); }

void TextureCache::Clear() {
    for (const auto& [id, texture] : m_cache) Engine::destroy(texture);
    m_cache.clear();
    m_cacheSize = 0;
    Engine::Log::info("Cleared texture cache");
}

void TextureCache::OnDestroy() {
    Clear();
    SingletonBehaviour::OnDestroy();
}

} // namespace Kesmar
