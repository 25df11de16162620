/*
 * Sends taps and single touch phases to a menu with two items and records which items call back.
 * Each item's callback appends its sender to one shared list, so the tests can compare both the
 * items and their order. The later tests remove or hide things while a touch or a callback is
 * still in progress.
 */
#include "engine/sprite/Menu.h"

#include "engine/sprite/MenuItemImage.h"
#include "engine/texture/SpriteFrame.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

/// Two items of 100 x 100, at (100, 100) and (300, 100).
class MenuTest : public EngineTest {
protected:
    MenuTest() {
        menu = Menu::create();
        scene->addChild(menu.get());
        left = addItem(100);
        right = addItem(300);
    }

    MenuItemImage* addItem(float x) {
        MenuItemImage* item = MenuItemImage::create();
        // The frame has no texture and just gives the item its touchable size.
        item->setNormalSpriteFrame(SpriteFrame::createWithTexture(nullptr, {0, 0, 100, 100}));
        item->setPosition(x, 100);
        item->setCallback([this](MenuItem* sender) { activated.push_back(sender); });
        menu->addChild(item);
        return item;
    }

    RefPtr<Menu> menu;
    RefPtr<MenuItemImage> left, right;
    std::vector<MenuItem*> activated;
};

TEST_F(MenuTest, TappedItemsCallBack) {
    tap({90, 120});
    // This point lies between the items, so the list gets no entry for it.
    tap({200, 100});
    tap({300, 100});
    EXPECT_EQ(activated, (std::vector<MenuItem*>{left.get(), right.get()}));
}

TEST_F(MenuTest, AFingerMaySlideToAnotherItemOrAway) {
    touch(Touch::Began, {100, 100});
    EXPECT_TRUE(left->isSelected());
    touch(Touch::Moved, {300, 100});
    EXPECT_FALSE(left->isSelected());
    EXPECT_TRUE(right->isSelected());
    touch(Touch::Ended, {300, 100});
    EXPECT_FALSE(right->isSelected());
    EXPECT_EQ(activated, std::vector<MenuItem*>{right.get()});

    touch(Touch::Began, {100, 100});
    touch(Touch::Moved, {200, 500});
    touch(Touch::Ended, {200, 500});
    // The one entry is left from the first slide. The second touch ended away from both items.
    EXPECT_EQ(activated.size(), 1u);
}

TEST_F(MenuTest, DisabledAndHiddenItemsTakeNothing) {
    left->setEnabled(false);
    right->setVisible(false);
    tap({100, 100});
    tap({300, 100});
    // The item is visible again, so the last tap can fail only because of the hidden scene.
    right->setVisible(true);
    scene->setVisible(false);
    tap({300, 100});
    EXPECT_TRUE(activated.empty());
}

TEST_F(MenuTest, AnItemThatGoesUnderTheFingerIsNotActivated) {
    // Hiding the menu comes last, because no later round could select an item in a hidden menu.
    const std::function<void()> ways[] = {[this] { left->setVisible(false); },
                                          [this] { left->removeFromParent(); },
                                          [this] { menu->setVisible(false); }};
    for (const std::function<void()>& goAway : ways) {
        touch(Touch::Began, {100, 100});
        EXPECT_TRUE(left->isSelected());
        goAway();
        touch(Touch::Ended, {100, 100});
        EXPECT_FALSE(left->isSelected());
        EXPECT_TRUE(activated.empty());
        // The next round needs an item that is visible and in the menu.
        left = addItem(100);
    }
}

TEST_F(MenuTest, ACallbackMayRemoveTheMenu) {
    // The callback drops the fixture's references to the menu and the item, then still uses its
    // capture. This relies on the engine keeping both alive until it returns.
    left->setCallback([this](MenuItem* sender) {
        menu->removeFromParent();
        menu = nullptr;
        left = nullptr;
        activated.push_back(sender);
    });
    tap({100, 100});
    step();
    EXPECT_EQ(activated.size(), 1u);
}

}  // namespace
}  // namespace engine
