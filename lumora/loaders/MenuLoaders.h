#pragma once

#include "engine/sprite/MenuItemImage.h"
#include "lumora/loaders/LayerLoader.h"

namespace lumora {

/// Creates menus with a content size of zero.
class MenuLoader : public LayerLoader {
protected:
    engine::Node* createNode(engine::Node* parent, ORVReader* reader) override;
};

/// Loads the properties common to all menu items.
class MenuItemLoader : public NodeLoader {
public:
    MenuItemLoader();
};

class MenuItemImageLoader : public LoaderOf<engine::MenuItemImage, MenuItemLoader> {
public:
    MenuItemImageLoader();
};

}  // namespace lumora
