#pragma once

#include "engine/interface/ui_rect.h"

#include <optional>
#include <string>

namespace Kesmar {
inline namespace TransformExtensions {

// Below another rectangle at the same place in the world, at scale 1 and depth 0, or covering all of it.
void SetUIParent(Engine::Ref<Engine::UiRect> rect, Engine::Ref<Engine::UiRect> parent, bool fill);
void FillParent(Engine::Ref<Engine::UiRect> rect);

// The names from below the first down to the child: "Panel/Close". None when it is no child, empty for itself.
std::optional<std::string> FindPathToChild(Engine::Ref<Engine::Transform> transform,
                                           Engine::Ref<Engine::Transform> child);

void DestroyChildren(Engine::Ref<Engine::Transform> transform);

// Lays out everything below the rectangle now, and places its canvas anew.
void ForceRefreshLayout(Engine::Ref<Engine::UiRect> rect);

} // namespace TransformExtensions
} // namespace Kesmar
