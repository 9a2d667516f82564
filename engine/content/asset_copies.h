#pragma once

#include "base/fields.h"
#include "engine/content/asset.h"
#include "engine/content/field_kinds.h"
#include "engine/drawing/assets/texture.h"

namespace Engine {

// A new asset with the described fields of the original, called like it with "(Clone)" behind. It refers to the same
// objects as the original.
template<std::derived_from<DataAsset> T> Ref<T> copyAsset(const T& original) {
    const auto copy = makeAsset<T>(original.name() + "(Clone)");
    Base::copy(*copy, original);
    return copy;
}

inline Ref<Texture> copyTexture(const Texture& original) {
    const auto copy = makeAsset<Texture>(original.name(), original.width(), original.height(), original.format());
    copy->setPixels(original.pixels());
    return copy;
}

} // namespace Engine
