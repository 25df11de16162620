/*
 * Builds a node tree from a scene file with the default loaders plus one from the caller,
 * registered under the file's own name.
 */
#include "Classes/DarvCore/IconAdScene.h"

#include "lumora/loaders/NodeLoaderLibrary.h"
#include "lumora/reader/ORVReader.h"

engine::Node* readIconAdScene(const char* className, const engine::RefPtr<lumora::NodeLoader>& loader) {
    lumora::NodeLoaderLibrary* const library = lumora::NodeLoaderLibrary::newDefaultNodeLoaderLibrary();
    library->registerNodeLoader(className, loader.get());
    return lumora::ORVReader::create(library)->readNodeGraphFromFile(className);
}
