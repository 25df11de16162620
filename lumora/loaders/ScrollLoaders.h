#pragma once

#include "engine/ui/ScrollView.h"
#include "lumora/loaders/NodeLoader.h"

namespace lumora {

class ScrollViewLoader : public LoaderOf<engine::ScrollView> {
public:
    ScrollViewLoader();
};

/// Loads table views. Their cells show embedded scenes until the game sets another data source.
class TableViewLoader : public ScrollViewLoader {
public:
    class TableViewDataSource;

    TableViewLoader();

protected:
    engine::Node* createNode(engine::Node* parent, ORVReader* reader) override;
};

}  // namespace lumora
