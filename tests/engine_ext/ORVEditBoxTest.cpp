/*
 * Checks the edit box from the tap that opens the keyboard to the text that arrives in it. A test
 * keyboard takes the place of the real one and records only what was asked and whether it is open.
 * Text and the end of typing are posted as a platform would post them and take effect with the
 * next step, so a test must run a frame before it looks at the result.
 */
#include "engine_ext/ui/ORVEditBox.h"

#include "engine/sprite/Scale9Sprite.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/ui/TextEntry.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

/// A keyboard whose keys a test presses.
class TestKeyboard : public TextEntry {
public:
    // The keyboard is installed globally while the fixture lives and taken out again by the
    // destructor.
    TestKeyboard() { install(this); }
    ~TestKeyboard() override { install(nullptr); }
    void open(const TextEntryRequest& asked) override {
        request = asked;
        opened = true;
    }
    void close() override { opened = false; }

    TextEntryRequest request;
    bool opened = false;
};

class ORVEditBoxTest : public EngineTest {
protected:
    ORVEditBoxTest() {
        box = addBox(100);
        box->setDelegate(std::make_unique<ORVEditBoxDelegate>());
        delegate = dynamic_cast<ORVEditBoxDelegate*>(box->getDelegate());
    }

    RefPtr<ORVEditBox> addBox(float y) {
        const RefPtr<ORVEditBox> added = ORVEditBox::create();
        added->setPosition(100, y);
        scene->addChild(added.get());
        return added;
    }
    void type(const std::string& text) {
        TextEntry::postText(text);
        step();
    }

    TestKeyboard keyboard;
    RefPtr<ORVEditBox> box;
    // The box owns the delegate, so this pointer must not be used once a test has given the box
    // another one.
    ORVEditBoxDelegate* delegate;
};

TEST_F(ORVEditBoxTest, ATapOpensTheKeyboardAndTextArrives) {
    std::vector<std::string> news;
    delegate->setTextChangeEvent([&](RefCounted* sender) {
        EXPECT_EQ(sender, box.get());
        news.push_back(box->getText());
    });
    box->setMaxLength(3);
    tap({100, 100});
    EXPECT_TRUE(keyboard.opened);
    EXPECT_EQ(keyboard.request.maxLength, 3);
    type("h");
    type("héll");
    type("hél");
    TextEntry::postEnd(true);
    step();
    // `héll` is cut to three characters, not bytes, as é alone takes two bytes. The next text
    // equals the one already there, so it isn't reported, and two of the three texts make news.
    EXPECT_EQ(news, (std::vector<std::string>{"h", "hél"}));
    EXPECT_FALSE(box->isEditing());
    EXPECT_FALSE(keyboard.opened);
    type("late");
    EXPECT_EQ(box->getText(), "hél");
}

TEST_F(ORVEditBoxTest, TheReturnKeyHasItsOwnCallback) {
    int returns = 0;
    delegate->setReturnEvent([&](RefCounted*) { returns++; });
    // The keyboard can also end without the return key, and this must not call the event.
    for (const bool byReturn : {true, false}) {
        tap({100, 100});
        TextEntry::postEnd(byReturn);
        step();
    }
    EXPECT_EQ(returns, 1);
}

TEST_F(ORVEditBoxTest, TypingGoesToOneBoxAtATime) {
    const RefPtr<ORVEditBox> other = addBox(300);
    tap({100, 100});
    // This text is still waiting when the second box is tapped. It was meant for the first box,
    // whose typing is over by the time it is delivered, so neither box may receive it.
    TextEntry::postText("for the first");
    tap({100, 300});
    EXPECT_FALSE(box->isEditing());
    step();
    EXPECT_EQ(other->getText(), "");
    type("second");
    EXPECT_EQ(other->getText(), "second");
    EXPECT_EQ(box->getText(), "");

    // A box that leaves the scene while it is being edited has to close the keyboard.
    other->removeFromParent();
    EXPECT_FALSE(keyboard.opened);
}

TEST_F(ORVEditBoxTest, ABoxThatEndsMayOpenAnotherInPlaceOfTheTappedOne) {
    struct Forwarder : ORVEditBoxDelegate {
        // This runs while the tap on the second box is still being handled. The tapped box must
        // notice that another one has taken the keyboard and not open it for itself.
        void editBoxEditingDidEnd(EditBox*) override { next->openKeyboard(); }
        RefPtr<EditBox> next = ORVEditBox::create();
    };
    const RefPtr<ORVEditBox> tapped = addBox(300);
    auto forwarder = std::make_unique<Forwarder>();
    // The pointer is copied before the delegate moves into the box, since `forwarder` is empty
    // afterwards.
    const RefPtr<EditBox> next = forwarder->next;
    box->setDelegate(std::move(forwarder));
    tap({100, 100});
    tap({100, 300});
    type("text");
    EXPECT_EQ(next->getText(), "text");
    EXPECT_FALSE(tapped->isEditing());
}

TEST_F(ORVEditBoxTest, ABackgroundIsLoadedIntoTheSameSprite) {
    EXPECT_EQ(box->getContentSize(), Size(100, 30));
    // There is no sprite yet that could hold the inset, and the empty name doesn't load one, so
    // the value isn't kept.
    box->setInsetLeft(5);
    box->loadBackgroundTexture("", TextureSource::SpriteFrame);
    EXPECT_EQ(box->getInsetLeft(), 0) << "no background yet";

    SpriteFrameCache* const frames = SpriteFrameCache::getInstance();
    // Nothing is drawn here, so frames without a texture will do. They are 20 x 20, so the
    // expected 100 x 30 shows that the sprite is stretched to the box.
    for (const char* const name : {"box a", "box b"})
        frames->addSpriteFrame(SpriteFrame::createWithTexture(nullptr, {0, 0, 20, 20}), name);
    box->loadBackgroundTexture("box a", TextureSource::SpriteFrame);
    box->setInsetLeft(5);
    const RefPtr<Node> sprite = box->getProtectedChildren().front();
    EXPECT_EQ(sprite->getContentSize(), Size(100, 30));
    box->loadBackgroundTexture("box b", TextureSource::SpriteFrame);
    EXPECT_EQ(box->getProtectedChildren().front(), sprite.get());
    EXPECT_EQ(box->getInsetLeft(), 5);
    EXPECT_EQ(sprite->getContentSize(), Size(100, 30));
    // The cache is shared, so the names are removed for the tests that follow.
    for (const char* const name : {"box a", "box b"})
        frames->removeSpriteFrameByName(name);
}

}  // namespace
}  // namespace engine
