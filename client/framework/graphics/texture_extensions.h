#pragma once

#include "client/framework/tasks/coroutine_extensions.h"
#include "engine/drawing/assets/texture.h"

#include <cstdint>
#include <functional>
#include <vector>

namespace Kesmar {

// Smaller, larger and blurred copies of textures. Whoever asks for one owns it.
inline namespace TextureExtensions {

using TextureCallback = std::function<void(Engine::Ref<Engine::Texture>)>;
using Pixels = std::vector<Engine::Colour32>;

bool HasAlpha(const Engine::Texture& texture);

Engine::Ref<Engine::Texture> CropToSquareAndResample(const Engine::Texture& texture, int size); // of its middle
Engine::Ref<Engine::Texture> Resample(const Engine::Texture& texture, int width, int height);
Engine::Ref<Engine::Texture> Blur(const Engine::Texture& texture, int radius);
Engine::Ref<Engine::Texture> ResampleAndBlur(const Engine::Texture& texture, int width, int height, int radius);

// The same on another thread. The callback never comes once the host is gone.
void ResampleAndBlurAsync(const Engine::Texture& texture, Host host, int width, int height, int radius,
                          TextureCallback callback);

Pixels ResamplePixels(int width, int height, int sourceWidth, int sourceHeight, const Pixels& sourcePixels);
Pixels ResampleAndBlurPixels(Pixels sourcePixels, int sourceWidth, int sourceHeight, int width, int height, int radius);

// The widths of n boxes that blur one after the other nearly as a Gaussian does.
std::vector<int> GetBoxesForGauss(float sigma, int n);

} // namespace TextureExtensions
} // namespace Kesmar
