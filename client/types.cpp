#include "client/types.h"

#include "client/framework/types.h"

const std::vector<const Engine::Types*> clientTypes = {
    &frameworkTypes,
};
