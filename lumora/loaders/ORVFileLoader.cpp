/*
 * Passes the node loaded for an "orvFile" property, which may be null, to setORVFileNode().
 */
#include "lumora/loaders/ORVFileLoader.h"

#include "lumora/loaders/PropertyTable.h"

namespace lumora {

ORVFileLoader::ORVFileLoader() {
    static const PropertiesOf<ORVFile> properties{
        {kind::orvFile, "orvFile", &ORVFile::setORVFileNode},
    };
    use(properties);
}

}  // namespace lumora
