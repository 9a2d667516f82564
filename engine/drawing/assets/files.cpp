/*
 * Turns files into textures, sprites and materials; both ways to a sprite can look up the texture
 * that Assets has under the file's own name.
 */
#include "engine/drawing/assets/files.h"

#include "engine/content/tree_reader.h"
#include "engine/drawing/assets/material.h"
#include "engine/drawing/assets/sprite.h"

#include <stdexcept>

namespace Engine {

// Pictures are twice as fine as the screen for which the game is laid out, where 100 pixels are a unit.
constexpr float PixelsPerUnit = 200;

Ref<Object> readTexture(const Assets::File& file) {
    const auto bytes = Assets::read(file.path);
    if (!bytes) throw std::runtime_error("the file cannot be read");
    const Ref<Texture> texture = Texture::decodeWhenNeeded(file.path, *bytes);
    // Without a slash rfind gives npos, and npos + 1 is 0, so the whole name stays; "art/belt"
    // becomes "belt".
    if (texture) texture->setName(file.name.substr(file.name.rfind('/') + 1));
    return texture;
}

Ref<Object> makeSprite(const Assets::File& file) {
    const auto texture = Assets::get<Texture>(file.name);
    if (!texture) return nullptr;
    // The pivot is the middle, and a picture of 400 by 200 pixels is 2 by 1 units large.
    return makeAsset<Sprite>(texture->name(), texture, Rect{{}, texture->size()}, Vector2(0.5f, 0.5f), PixelsPerUnit);
}

Ref<Object> readSprite(const Assets::File& file) {
    const auto sprite = as<Sprite>(readAsset(file, Class::of<Sprite>()));
    const auto texture = sprite->texture() ? sprite->texture() : Assets::get<Texture>(file.name);
    if (!texture) throw std::runtime_error("the sprite has no texture");
    // A rectangle without a size stands for the whole picture.
    const Rect rect = sprite->rect().size == Vector2() ? Rect{{}, texture->size()} : sprite->rect();
    sprite->show(texture, rect);
    return sprite;
}

Ref<Object> readMaterial(const Assets::File& file) { return readAsset(file, Class::of<Material>()); }

} // namespace Engine
