#pragma once

#include "engine/content/asset.h"
#include "engine/content/field_kinds.h"

#include <memory>

namespace Engine {

// An asset that is written out inside the file of another one, with its "type", and goes when that one goes.
template<class T> class Inlaid : public Ref<T> {
public:
    Inlaid() = default;
    explicit Inlaid(std::shared_ptr<Asset> asset) : Ref<T>(as<T>(asset.get())), m_asset(std::move(asset)) {}

private:
    std::shared_ptr<Asset> m_asset;
};

namespace Content {
std::shared_ptr<Asset> readInlaid(Base::JsonView json); // throws JsonError
}

} // namespace Engine

template<class T> struct Base::CustomField<Engine::Inlaid<T>> {
    static void read(Engine::Inlaid<T>& value, JsonView json) {
        value = Engine::Inlaid<T>(Engine::Content::readInlaid(json));
        if (!value) json.fail("expected a kind of " + std::string(typeName<T>()));
    }
    static void write(const Engine::Inlaid<T>& value, JsonWriter& json) {
        CustomField<Engine::Ref<T>>::write(value, json);
    }
};
