#pragma once

#include "base/describe.h"
#include "engine/objects/object.h"

#include <memory>

namespace Engine {

// What scene objects share: textures, materials, clips, data. One that comes from a file exists once for the whole run,
// and its fields keep what the game writes into them.
class Asset : public Object {
public:
    const std::string& name() const override { return m_name; } // that of its file
    void setName(std::string name) override { m_name = std::move(name); }

private:
    std::string m_name;
    BOOST_DESCRIBE_CLASS(Asset, (), (), (), ())
};

// An asset that is made of described fields and nothing else.
class DataAsset : public Asset {
public:
    DataAsset() = default;

private:
    BOOST_DESCRIBE_CLASS(DataAsset, (Asset), (), (), ())
};

void adopt(Asset& asset, const Class& type, std::string name);

// Makes an asset by code. It lives until it is destroyed or, if it is one of those whose Refs are counted, until
// `Resources::unloadUnused` finds no Ref to it.
template<std::derived_from<Asset> T, class... Args> Ref<T> makeAsset(std::string name, Args&&... args) {
    T* asset = new T(std::forward<Args>(args)...);
    adopt(*asset, Class::of<T>(), std::move(name));
    return asset;
}
Ref<Asset> makeAsset(std::string name, const Class& type); // throws std::invalid_argument if that is no asset

} // namespace Engine
