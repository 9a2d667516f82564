#pragma once

#include "base/describe.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

enum class ComponentType : int32_t;

// One setting of a tile or of a behaviour component that a level changes in one cell.
struct OverrideField {
    ComponentType componentType{};
    std::string name;
    std::string value;
};
BOOST_DESCRIBE_STRUCT(OverrideField, (), (componentType, name, value))

// The settings that a level changes in one cell.
struct Override {
    int32_t x = 0;
    int32_t y = 0;
    GenericList<OverrideField> fields;
};
BOOST_DESCRIBE_STRUCT(Override, (), (x, y, fields))

} // namespace Core::GameShared
