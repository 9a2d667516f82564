/*
 * Finds resources by name, either as raw text straight from files or as objects through Assets,
 * and brings assets that are made by code into the current World.
 */
#include "engine/content/resources.h"

#include "engine/content/assets.h"
#include "engine/content/files.h"
#include "engine/drawing/assets/texture.h"
#include "engine/objects/world.h"

namespace Engine {

std::optional<std::string> Resources::text(std::string_view name) {
    // Refuses two dots anywhere, even in "a..b", so that a name cannot climb out of the resources
    // folder.
    if (name.find("..") != name.npos) return std::nullopt;
    const std::string path = Folders::content() + "/resources/" + std::string(name);
    // The order decides when several files share a name: "x.json" hides "x.txt".
    for (const char* ending : {".json", ".txt", ".zip", ".bytes"}) {
        if (auto text = Files::read(path + ending)) return text;
    }
    return std::nullopt;
}

Ref<SceneObject> Resources::blueprint(std::string_view name) { return asset<SceneObject>(name); }

void Resources::find(std::string_view name, Base::FunctionRef<bool(Object*)> take) {
    Assets::find("/resources/" + std::string(name), take);
}

void Resources::unloadUnused() {
    World::current().destroyUnused();
    Texture::freeDecoded();
}

// Assets by code

void adopt(Asset& asset, const Class& type, std::string name) { World::current().adopt(asset, type, std::move(name)); }

Ref<Asset> makeAsset(std::string name, const Class& type) {
    const std::unique_ptr<Object> made(type.make ? type.make() : nullptr);
    Asset* asset = dynamic_cast<Asset*>(made.get());
    // A type without a make function and one that makes something other than an Asset both end
    // here.
    if (!asset) throw std::invalid_argument(std::string(type.name) + " is no asset that can be made");
    adopt(*asset, type, std::move(name));
    return static_cast<Asset*>(const_cast<std::unique_ptr<Object>&>(made).release());
}

} // namespace Engine
