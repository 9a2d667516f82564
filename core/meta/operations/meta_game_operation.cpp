/*
 * Stamps a new operation with its type name, rules version and creation time, and declares how its
 * empty texts look in JSON.
 */
#include "core/meta/operations/meta_game_operation.h"

#include "base/clock.h"
#include "base/fields.h"

namespace Core::GameShared {

MetaGameOperation::MetaGameOperation(OperationType operationType, int32_t version)
    : type(Base::enumName(operationType)), metaVersion(version),
      timestamp((Base::now() - Base::Epoch).nearest(Base::Millisecond)) {}

void MetaGameOperation::describe(Base::Record& record) {
    // Numbers are not marked.
    for (const Base::Field& field : record.fields())
        if (field.type->kind == Base::Kind::Text) record.emptyAsNull({field.name});
}

} // namespace Core::GameShared
