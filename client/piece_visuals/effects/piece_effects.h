#pragma once

#include "client/common.h"
#include "engine/motion/tween.h"
#include "engine/objects/transform.h"

#include <vector>

namespace Dunmere {

using Effects = std::vector<Ref<Engine::SceneObject>>; // templates, or what was made of them

// What flies off a piece that has so many hit points when it is hit.
struct HPHitFx {
    int hp = 0;
    Effects fx;
};
BOOST_DESCRIBE_STRUCT(HPHitFx, (), (hp, fx))

// Those for the hit points, or else the usual ones.
const Effects& ChooseHitFx(const std::vector<HPHitFx>& byHitPoints, const Effects& usual, int hitPoints);

// On the clock of the board, from the particles that all pieces share.
void EmitFx(const Effects& effects, Vector3 place);

// Copies from the pools, which go back there after so many seconds.
void PlacePooledFx(const Effects& effects, Ref<Engine::Transform> parent, Vector3 place, float seconds);

// A piece that goes off is gone almost at once.
Tween ShrinkInBlast(Ref<Engine::Transform> visualsRoot);

// Effects that live with a piece: those of its last life go, and new ones take their place.
void RenewIdleFx(Effects& created, const Effects& effects, Ref<Engine::Transform> parent);

} // namespace Dunmere
