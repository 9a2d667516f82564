#pragma once

#include "base/json.h"

#include <cstdint>
#include <memory>
#include <typeinfo>

namespace Base {
struct Type;
}

namespace Core::GameShared {

enum class OperationType : int32_t;
struct MetaGameOperation;

// The JSON form that operations have in the save and on their way to the server: an object with all members of the
// operation's class. An operation keeps the version that it was made under, so older ones get the class they had.

struct OperationClass {
    // Throws for a type that has no class in that version.
    static const OperationClass& Find(OperationType type, int32_t metaVersion);

    std::shared_ptr<MetaGameOperation> (*Make)();
    const Base::Type* Fields;
    const std::type_info* Id;
};

void WriteOperation(const MetaGameOperation& operation, Base::JsonWriter& json);
// Throws for an unknown type and for members that do not fit.
std::shared_ptr<MetaGameOperation> ReadOperation(Base::JsonView json);

} // namespace Core::GameShared
