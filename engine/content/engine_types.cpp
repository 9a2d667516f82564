#include "engine/content/types.h"
#include "engine/objects/transform.h"

namespace Engine {

const Types engineTypes = {
    type<Transform>(),
};

} // namespace Engine
