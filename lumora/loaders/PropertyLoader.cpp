/*
 * Registers property tables and offers properties to them before NodeLoader gets a turn. use()
 * records a table and merges its types into a mask, the inline apply() in the header tests that
 * mask, and applyStored() does the search. The two handlers here pack their several arguments into
 * one value, because a table setter receives a single value pointer.
 */
#include "lumora/loaders/PropertyLoader.h"

#include <algorithm>

#include "lumora/loaders/PropertyTable.h"

namespace lumora {

void PropertyLoader::use(const PropertyTable& table) {
    tables_.push_back(&table);
    types_ |= table.getTypes();
}

bool PropertyLoader::applyStored(ORVNodeProperty::PropertyType type, engine::Node* node,
                                 const std::string& name, const void* value, ORVReader* reader) const {
    // The reverse order lets a subclass's table, registered later, win over those of its bases. A
    // result of false, for example because the node is of another class, moves the search on to
    // the next table.
    return std::any_of(tables_.rbegin(), tables_.rend(), [&](const PropertyTable* table) {
        return table->apply(type, name, node, value, reader);
    });
}

void PropertyLoader::onHandlePropTypeSkelFrame(engine::Node* node, engine::Node* parent,
                                               const std::string& name, const std::string& animation,
                                               float progress, bool loop, ORVReader* reader) {
    if (!apply(kind::skelFrame, node, name, {animation, progress, loop}, reader))
        NodeLoader::onHandlePropTypeSkelFrame(node, parent, name, animation, progress, loop, reader);
}

void PropertyLoader::onHandlePropTypeBakeAnimation(engine::Node* node, engine::Node* parent,
                                                   const std::string& name, const std::string& animation,
                                                   float start, bool loop, ORVReader* reader) {
    if (!apply(kind::bakeAnimation, node, name, {animation, start, loop}, reader))
        NodeLoader::onHandlePropTypeBakeAnimation(node, parent, name, animation, start, loop, reader);
}

}  // namespace lumora
