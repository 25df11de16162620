/*
 * Keeps operations in a map, whose entries do not move, so trees can hold pointers from find()
 * while others are added.
 */
#include "behaviour/OperationTable.h"

#include <cassert>

namespace behaviour {

void OperationTable::add(Operation operation) {
    // Copied first, because the operation itself is moved away in the next statement.
    std::string name = operation.name;
    [[maybe_unused]] const bool isNew = operations_.emplace(std::move(name), std::move(operation)).second;
    assert(isNew && "two operations have the same name");
}

const Operation* OperationTable::find(std::string_view name) const {
    const auto found = operations_.find(name);
    return found == operations_.end() ? nullptr : &found->second;
}

}  // namespace behaviour
