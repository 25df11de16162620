#pragma once

#include "engine/sprite/MenuItemImage.h"
#include "lumora/loaders/LayerLoader.h"

namespace lumora {

/// Menus start without size.
class MenuLoader : public LayerLoader {
protected:
    engine::Node* createNode(engine::Node* parent, ORVReader* reader) override;
};

/// What all menu items have.
class MenuItemLoader : public PropertyLoader {
public:
    MenuItemLoader();
};

class MenuItemImageLoader : public LoaderOf<engine::MenuItemImage, MenuItemLoader> {
public:
    MenuItemImageLoader();
};

}  // namespace lumora
