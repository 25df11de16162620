/*
 * Gathers the operations of the listed families into the one table through which trees call them.
 */
#include "lumora/scripting/operations/OperationFamilies.h"

namespace lumora {
namespace {

constexpr OperationFamily (*families[])() = {
    getAnimationOperations, getCallOperations,     getContentOperations,
    getNodeOperations,      getServiceOperations,  getTextOperations,
    getTimelineOperations,  getVariableOperations, getWaiterOperations,
};

behaviour::OperationTable makeTable() {
    behaviour::OperationTable table;
    for (const auto getFamily : families) {
        const OperationFamily family = getFamily();
        // The flag decides whether an operation expects a block id as its first argument.
        for (const ScriptOperation& operation : family.steps)
            operation.addTo(table, true);
        for (const ScriptOperation& operation : family.values)
            operation.addTo(table, false);
    }
    return table;
}

}  // namespace

const behaviour::OperationTable& getScriptOperations() {
    // Built on the first call and not destroyed at exit, so references to it stay valid during
    // shutdown.
    static const behaviour::OperationTable& table = *new behaviour::OperationTable(makeTable());
    return table;
}

}  // namespace lumora
