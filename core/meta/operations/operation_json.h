#pragma once

#include "base/json.h"

#include <memory>
#include <typeinfo>

namespace Base {
struct Type;
}

namespace Core::GameShared {

struct MetaGameOperation;

// The JSON form that operations have in the save and on their way to the server: an object with all members of the
// operation's class. An operation keeps the version that it was made under, so older ones get the class they had.

// How the objects of one class of operations are made, read and recognised.
struct OperationClass {
    std::shared_ptr<MetaGameOperation> (*Make)();
    const Base::Type* Fields;
    const std::type_info* Id;
};

void WriteOperation(const MetaGameOperation& operation, Base::JsonWriter& json);
// Throws for an unknown type and for members that do not fit.
std::shared_ptr<MetaGameOperation> ReadOperation(Base::JsonView json);

} // namespace Core::GameShared
