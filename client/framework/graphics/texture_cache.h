#pragma once

#include "client/framework/components/singleton_behaviour.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "engine/drawing/assets/render_texture.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <typeinfo>
#include <unordered_map>
#include <unordered_set>

namespace Kesmar {

// Textures that were made at run time, so that several components of a scene share them. It owns what it holds. Who
// makes one announces it first, and others wait for it in place of making their own.
class TextureCache : public SingletonBehaviour<TextureCache, SingletonScopeScene> {
public:
    static constexpr double MEGABYTE = 1048576.0;

    void Cache(const std::string& id, Engine::Ref<Engine::Texture> texture); // throws when there is one already
    void PreLoad(const std::string& id) { m_preLoading.insert(id); }
    bool IsPreLoading(const std::string& id) const { return m_preLoading.contains(id); }

    template<class T = Engine::Texture> Engine::Ref<T> Get(const std::string& id) const {
        const auto found = m_cache.find(id);
        return found == m_cache.end() ? nullptr : Engine::as<T>(found->second);
    }

    // Calls back at once with what is there, or later when the texture has been announced.
    template<class T = Engine::Texture>
    std::shared_ptr<Coroutine> WaitPreLoad(const std::string& id, std::function<void(Engine::Ref<T>)> callback) {
        if (IsPreLoading(id)) return RunCoroutine(object(), CoWaitPreLoad<T>(id, std::move(callback)));
        callback(Get<T>(id));
        return nullptr;
    }

    // Gives the texture to the caller. Throws std::bad_cast when it is of another kind.
    template<class T = Engine::Texture> Engine::Ref<T> Release(const std::string& id) {
        const Engine::Ref<Engine::Texture> texture = Remove(id, "Released");
        const Engine::Ref<T> released = Engine::as<T>(texture);
        if (texture && !released) throw std::bad_cast();
        return released;
    }

    void Destroy(const std::string& id);
    void Clear();

    void OnDestroy() override;

private:
    template<class T> Task CoWaitPreLoad(std::string id, std::function<void(Engine::Ref<T>)> callback) {
        const auto isThere = [this, &id] { return !IsPreLoading(id); };
        co_yield Co::WaitUntil(isThere);
        callback(Get<T>(id));
    }
    static std::int64_t GetTextureSizeInMemory(const Engine::Texture& texture);
    Engine::Ref<Engine::Texture> Remove(const std::string& id, const char* what);
    void LogChange(const char* what, const std::string& id) const;

    std::unordered_map<std::string, Engine::Ref<Engine::Texture>> m_cache;
    std::unordered_set<std::string> m_preLoading;
    std::int64_t m_cacheSize = 0; // in bytes

    BOOST_DESCRIBE_CLASS(TextureCache, (Behaviour), (), (), ())
};

} // namespace Kesmar
