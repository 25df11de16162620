/*
 * Creates the placeholders, which start without an embedded root.
 */
#include "lumora/nodes/ORVFile.h"

namespace lumora {

ORVFile* ORVFile::create() {
    return engine::create<ORVFile>();
}

}  // namespace lumora
