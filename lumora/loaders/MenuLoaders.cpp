/*
 * Creates menus and lists the setters for menu items, with one table for the base item and another
 * for the image item on top of it.
 */
#include "lumora/loaders/MenuLoaders.h"

#include "engine/sprite/Menu.h"
#include "lumora/loaders/PropertyTable.h"
#include "lumora/reader/SelectorLookup.h"

namespace lumora {

using namespace kind;
using engine::MenuItem;
using engine::MenuItemImage;

engine::Node* MenuLoader::createNode(engine::Node* /*parent*/, ORVReader* /*reader*/) {
    engine::Menu* const menu = engine::Menu::create();
    menu->setContentSize({});
    return menu;
}

MenuItemLoader::MenuItemLoader() {
    static const PropertiesOf<MenuItem> properties{
        {check, "isEnabled", &MenuItem::setEnabled},
        {block, "block",
         [](MenuItem& item, const BlockData* handler) {
             // applyRecord() passes null when no selector was found, and the item then keeps the
             // callback it has.
             if (handler)
                 item.setCallback(bindSelector(handler->target, handler->selector));
         }},
    };
    use(properties);
}

MenuItemImageLoader::MenuItemImageLoader() {
    // The base constructor has already added its table, so this later one is searched first.
    static const PropertiesOf<MenuItemImage> properties{
        {spriteFrame, "normalSpriteFrame", unlessNull(&MenuItemImage::setNormalSpriteFrame)},
        {spriteFrame, "selectedSpriteFrame", unlessNull(&MenuItemImage::setSelectedSpriteFrame)},
        {spriteFrame, "disabledSpriteFrame", unlessNull(&MenuItemImage::setDisabledSpriteFrame)},
    };
    use(properties);
}

}  // namespace lumora
