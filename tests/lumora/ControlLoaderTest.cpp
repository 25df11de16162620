/*
 * Builds small scenes, reads them through the fixture's loaders and checks the menus, buttons,
 * check boxes, sliders, edit boxes, scroll views and tables that come out. A property holding a
 * handler name goes through Resolver, which answers with a method of Screen; Screen then appends a
 * word to one string, so comparing that string checks which calls came and in what order. Sounds
 * go into the same string. Settings that outlive a test, such as the audio implementation, have to
 * be put back at its end.
 */
#include "lumora/loaders/ControlLoaders.h"

#include <filesystem>

#include "content/SheetPacker.h"
#include "engine/base/EngineConfig.h"
#include "engine/sprite/Menu.h"
#include "engine/sprite/MenuItemImage.h"
#include "engine/sprite/Scale9Sprite.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/TextureCache.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TableView.h"
#include "engine_ext/facades/OrvAudio.h"
#include "engine_ext/ui/ORVEditBox.h"
#include "tests/lumora/LoaderTest.h"

namespace lumora {
namespace {

using namespace values;
using engine::ControlButton;
using engine::ControlEvent;
using engine::RefCounted;
using engine::Size;
using State = engine::Control::State;

/// Records which of its handlers are called. They are registered as "pressed" and "changed".
class Screen : public RefCounted {
public:
    void itemPressed(RefCounted*) { told += "item "; }
    void controlPressed(RefCounted*, int event) { told += "control" + std::to_string(event) + " "; }
    void widgetChanged(RefCounted*, int event) { told += "widget" + std::to_string(event) + " "; }
    void textChanged(RefCounted*) { told += "text "; }

    std::string told;
};

// Answers with a method of Screen whatever target it is asked about. The casts turn these methods
// into selectors on a base class, so calling one is valid only on an object that really is a
// Screen.
class Resolver : public ORVSelectorResolver {
public:
    MenuItemSelector onResolveORVCCMenuItemSelector(RefCounted*, const char* name) override {
        return find(name, static_cast<MenuItemSelector>(&Screen::itemPressed));
    }
    ControlSelector onResolveORVCCControlSelector(RefCounted*, const char* name) override {
        return find(name, static_cast<ControlSelector>(&Screen::controlPressed));
    }
    WidgetSelector onResolveORVUICheckBoxSelector(RefCounted*, const char* name) override {
        return find(name, static_cast<WidgetSelector>(&Screen::widgetChanged));
    }
    WidgetSelector onResolveORVUISliderSelector(RefCounted*, const char* name) override {
        return find(name, static_cast<WidgetSelector>(&Screen::widgetChanged));
    }
    EditBoxSelector onResolveORVUIEditBoxSelector(RefCounted*, const char* name) override {
        return find(name, static_cast<EditBoxSelector>(&Screen::textChanged));
    }

private:
    // Any name but "pressed" gives null, which lets the tests use "unknown" for a handler that
    // cannot be found. The name must not be null, as it is made into a std::string.
    template <typename Selector>
    static Selector find(const std::string& name, Selector selector) {
        return name == "pressed" ? selector : nullptr;
    }
};

// Writes sounds into a string that it does not own, so the string must outlive it. For example,
// "ui/down!1 " is the event "down" of the bank "ui" with the flag set and one parameter.
struct SoundRecorder : orvprotocol::OrvAudioImpl {
    explicit SoundRecorder(std::string* told) : told(told) {}
    using OrvAudioImpl::playAudio;
    void playAudio(const std::string& bank, const std::string& event, bool flag,
                   const std::vector<orvprotocol::AudioParam>& parameters) override {
        *told += bank + "/" + event + (flag ? "!" : "") + std::to_string(parameters.size()) + " ";
    }
    std::string* told;
};

/// Provides the 20 x 20 image "box.png".
class ControlLoaderTest : public LoaderTest {
protected:
    ControlLoaderTest() {
        folder.paint("box.png", 20, 20, [](int, int) { return engine::red; });
        scenes.resolver = &names;
    }

    Resolver names;
    engine::RefPtr<Screen> screen = engine::adopt(new Screen());
};

TEST_F(ControlLoaderTest, MenuItemsCallTheirHandler) {
    SceneBuilder builder;
    const SceneNode menu = builder.root("CCMenu");
    for (const char* const handler : {"pressed", "unknown"}) {
        menu.child("CCMenuItemImage")
            .set("normalSpriteFrame", spriteFrame("box.png"))
            .set("block", block(handler))
            .set("position", position(handler == std::string("pressed") ? 100 : 200, 100));
    }
    // It has neither image nor handler and must load all the same; being added last, it is the
    // back() checked below.
    menu.child("CCMenuItemImage").set("isEnabled", check(false));
    engine::Node* const node = read(builder, screen.get());
    scene->addChild(node);
    step();

    EXPECT_EQ(Size(), node->getContentSize());
    EXPECT_FALSE(dynamic_cast<engine::MenuItem*>(node->getChildren().back())->isEnabled());
    tap({100, 100});
    EXPECT_EQ("item ", screen->told);
    tap({200, 100});
    EXPECT_EQ("item ", screen->told);
}

// Two nodes get handlers on the screen, the screen is destroyed, and then both are triggered. This
// works only if the nodes neither keep their owner alive nor forget to notice its end.
TEST_F(ControlLoaderTest, HandlersOfADestroyedOwnerAreNotCalled) {
    SceneBuilder builder;
    const SceneNode root = builder.root("CCNode");
    root.child("CCMenuItemImage").set("block", block("pressed"));
    root.child("ORVNodeButton")
        .set("ccControl", blockControl("pressed", TargetType::Owner, ControlEvent::touchUpInside));
    const engine::RefPtr<engine::Node> node = read(builder, screen.get());
    // The reader was given the owner too. With the reader gone, a count above 1 would mean that a
    // node keeps the old screen alive, and the rest of the test would prove nothing.
    reader = nullptr;
    step();
    ASSERT_EQ(1, screen->getReferenceCount());

    // The next screen is likely to get the same address, which exposes a stale call even without a sanitizer.
    screen = nullptr;
    screen = engine::adopt(new Screen());
    // The node is not in the scene, so both handlers are triggered directly instead of by taps. A
    // stale call would leave "item " or "control32 " in the new screen's log.
    dynamic_cast<engine::MenuItem&>(*node->getChildren().front()).activate();
    dynamic_cast<engine::Control&>(*node->getChildren().back()).sendEvent(ControlEvent::touchUpInside);
    EXPECT_EQ("", screen->told);
}

// The number after the bar picks the state: 1 is normal, 2 highlighted and 3 disabled. The text
// for 4 must not replace any of these three. The button also has to load although no image
// "missing.png" was painted.
TEST_F(ControlLoaderTest, ButtonsLookDifferentInEachState) {
    const auto* const button =
        load<ControlButton>("CCControlButton", {{"title|1", string("go")},
                                                {"title|2", string("going")},
                                                {"title|3", string("gone")},
                                                {"title|4", string("nothing")},
                                                {"preferedSize", size(90, 40)},
                                                {"zoomOnTouchDown", check(false)},
                                                {"scaleRatio", floatValue(2)},
                                                {"enabled", check(false)},
                                                {"selected", check(true)},
                                                {"backgroundSpriteFrame|1", spriteFrame("missing.png")}});
    EXPECT_EQ("go", button->getTitleForState(State::Normal));
    EXPECT_EQ("going", button->getTitleForState(State::Highlighted));
    EXPECT_EQ("gone", button->getTitleForState(State::Disabled));
    EXPECT_EQ(Size(90, 40), button->getContentSize());
    EXPECT_FALSE(button->getZoomOnTouchDown());
    EXPECT_EQ(2, button->getScaleRatio());
    EXPECT_FALSE(button->isEnabled());
    EXPECT_TRUE(button->isSelected());
}

TEST_F(ControlLoaderTest, ButtonTitlesAreTranslated) {
    folder.write("texts.plist",
                 "<plist><dict><key>localization</key><dict><key>play</key><dict>"
                 "<key>en</key><string>Play!</string></dict></dict></dict></plist>");
    const auto title = [&](const Properties& properties) {
        return load<ControlButton>("CCControlButton", properties)->getTitleForState(State::Normal);
    };
    // No file "none.plist" is written, so the title falls back to the key itself.
    const std::pair<std::string, SceneValue> older{"localization", localization("older", "none.plist")};
    const std::pair<std::string, SceneValue> newer{"localizationV2", localizationV2("play", "texts.plist")};
    EXPECT_EQ("older", title({older}));
    // If the property read last simply won, the order with the older one at the end would give
    // "older".
    EXPECT_EQ("Play!", title({older, newer}));
    EXPECT_EQ("Play!", title({newer, older}));
}

TEST_F(ControlLoaderTest, NodeButtonsTellTheirEventsAndPlayTheirSounds) {
    // The audio object is shared by the whole process. The recorder points into the screen's log,
    // so sounds and handler calls end up in one sequence.
    orvprotocol::OrvAudio::getInstance()->setAudioImpl(std::make_shared<SoundRecorder>(&screen->told));
    const auto* const button = load<ORVNodeButton>(
        "ORVNodeButton",
        {{"preferedSize", size(100, 100)},
         {"ignoreAnchorPointForPosition", check(true)},
         {"position", position(100, 100)},
         {"touchMoveCancelDistance", floatValue(7)},
         {"touchMoveCancel", check(true)},
         {"swallowTouches", check(false)},
         {"wiseOnTouchDown", wise("ui", "down", true, {{"pitch", 1}})},
         {"wiseOnTouchUpInside", wise("ui", "up")},
         {"ccControl", blockControl("pressed", TargetType::Owner, ControlEvent::touchUpInside)}},
        screen.get());
    EXPECT_TRUE(button->isTouchMovedCanceled());
    EXPECT_EQ(7, button->getTouchMoveCancelDistance());
    EXPECT_FALSE(button->isSwallowsTouches());
    step();
    // The anchor is ignored for the position, so the button covers 100 to 200 on both axes and
    // this is its centre.
    tap({150, 150});
    // The press sounds first; on release the sound comes before the handler. The second sound has
    // no flag and no parameters, hence "ui/up0", and 32 is the number of touchUpInside.
    EXPECT_EQ("ui/down!1 ui/up0 control32 ", screen->told);
    // Replaces the recorder before the screen goes, as its pointer into the log would dangle in
    // later tests.
    orvprotocol::OrvAudio::getInstance()->setAudioImpl(std::make_shared<orvprotocol::OrvAudioImpl>());
}

TEST_F(ControlLoaderTest, CheckBoxesTellTheirChanges) {
    const auto* const box = load<engine::CheckBox>("UICheckBox",
                                                   {{"backgrounds", frameSet({{"box.png", ""}})},
                                                    {"frontCross", frameSet({})},
                                                    {"ignoreAnchorPointForPosition", check(true)},
                                                    {"isSelected", check(true)},
                                                    {"bright", integerLabeled(0)},
                                                    {"clickEvent", callbacks("pressed")}},
                                                   screen.get());
    EXPECT_EQ(Size(20, 20), box->getContentSize());
    EXPECT_TRUE(box->isSelected());
    EXPECT_FALSE(box->isBright());
    step();
    // The box lies at the origin with a size of 20 x 20. It starts selected, so the first tap
    // clears it and reports 1, and the second selects it again and reports 0.
    tap({10, 10});
    tap({10, 10});
    EXPECT_EQ("widget1 widget0 ", screen->told);
}

TEST_F(ControlLoaderTest, SlidersTellTheirChanges) {
    const auto* const slider =
        load<engine::Slider>("UISlider",
                             {{"contentSize", size(100, 20)},
                              {"bar", frameSet({{"box.png", ""}, {"box.png", ""}, {"box.png", ""}})},
                              {"ball", frameSet({{"box.png", ""}})},
                              {"ignoreAnchorPointForPosition", check(true)},
                              {"percent", percent(30)},
                              {"cascadeOpacityEnabled", percent(1)},
                              {"valueEvent", callbacks("pressed")}},
                             screen.get());
    EXPECT_EQ(Size(100, 20), slider->getContentSize());
    EXPECT_EQ(30, slider->getPercent());
    EXPECT_TRUE(slider->isCascadeOpacityEnabled());
    step();
    // The slider starts at the origin and is 100 wide, so a touch at x = 70 means 70 percent. A
    // touch that only begins is enough to move it away from 30.
    touch(Touch::Began, {70, 10});
    EXPECT_EQ(70, slider->getPercent());
    EXPECT_NE(std::string::npos, screen->told.find("widget0 ")) << screen->told;
}

TEST_F(ControlLoaderTest, EditBoxesTakeTheirSettings) {
    auto* const box = load<ORVEditBox>("UIEditBox",
                                       {{"text", string("Ann")},
                                        {"placeHolder", string("name")},
                                        {"inputMode", integerLabeled(3)},
                                        {"fontName", fontTTF("Verdana")},
                                        {"fontSize", floatScale(20.9f)},
                                        {"fontColor", color4(1, 2, 3, 4)},
                                        {"maxLength", integer(9)},
                                        {"password", check(false)},
                                        {"background", frameSet({{"box.png", ""}})},
                                        {"insetLeft", floatValue(1)},
                                        {"insetTop", floatValue(2)},
                                        {"insetRight", floatValue(3)},
                                        {"insetBottom", floatValue(4)},
                                        {"returnEvent", callbacks("pressed")},
                                        {"textChangedEvent", callbacks("unknown")}},
                                       screen.get());
    EXPECT_EQ("Ann", box->getText());
    EXPECT_EQ("name", box->getPlaceHolder());
    EXPECT_EQ(3, box->getInputMode());
    EXPECT_EQ(9, box->getMaxLength());
    EXPECT_EQ(-1, box->getInputFlag());
    EXPECT_EQ(1, box->getInsetLeft());
    EXPECT_EQ(2, box->getInsetTop());
    EXPECT_EQ(3, box->getInsetRight());
    EXPECT_EQ(4, box->getInsetBottom());
    // Calls the delegate directly, without any typing. The handler for changes did not resolve, so
    // this call must do nothing, while the one for the return event writes "text ".
    box->getDelegate()->editBoxTextChanged(box, "Anna");
    EXPECT_EQ("", screen->told);
    box->getDelegate()->editBoxReturn(box);
    EXPECT_EQ("text ", screen->told);

    EXPECT_EQ(ORVEditBox::passwordFlag,
              load<ORVEditBox>("UIEditBox", {{"password", check(true)}})->getInputFlag());
}

// Two sheets hold a frame of the same name, 3 x 3 in "sheet3" and 5 x 5 in "sheet5". A look-up by
// the frame's name alone could bring the wrong one.
TEST_F(ControlLoaderTest, WidgetsShowFramesOfTheSheetThatTheFileNames) {
    for (const int width : {3, 5}) {
        folder.paint("knob.png", width, width, [](int, int) { return engine::red; });
        const std::string page = "sheet" + std::to_string(width);
        content::packSheet({folder.path("knob.png")}, folder.path(page + ".png"));
        engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile(page + ".plist");
    }
    // Without the loose image, the frames can only come from the sheets.
    std::filesystem::remove(folder.path("knob.png"));
    const SceneValue frames = frameSet({{"knob.png", "sheet5.plist"}});
    for (const bool isPlain : {false, true}) {
        // The setting is global, so it is tried both ways and set back after the loop.
        EngineConfig::setIgnoreCCBPath(isPlain);
        EXPECT_EQ(Size(5, 5),
                  load<engine::CheckBox>("UICheckBox", {{"backgrounds", frames}})->getContentSize());
        const auto* const slider = load<engine::Slider>("UISlider", {{"ball", frames}});
        // The ball is the last protected child of the slider, and the background is the first of
        // the edit box below; these checks depend on that order.
        EXPECT_EQ(Size(5, 5), slider->getProtectedChildren().back()->getContentSize());
        const auto* const box = load<ORVEditBox>("UIEditBox", {{"background", frames}});
        const auto* const background =
            dynamic_cast<engine::Scale9Sprite*>(box->getProtectedChildren().front());
        ASSERT_TRUE(background && background->getSpriteFrame());
        EXPECT_EQ("sheet5.plist", background->getSpriteFrame()->getPlist());
    }
    EngineConfig::setIgnoreCCBPath(false);
}

/// Provides the 300 x 400 scene "panel".
class ScrollLoaderTest : public LoaderTest {
protected:
    // The tag 7 marks the panel, so tests can tell that a node found in a view or a cell is this
    // scene.
    ScrollLoaderTest() {
        SceneBuilder panel;
        panel.root("CCNode").set("contentSize", size(300, 400)).set("tag", integer(7));
        save("panel.lumora", panel);
    }
};

TEST_F(ScrollLoaderTest, ScrollViewsShowAnotherScene) {
    const auto* const view = load<engine::ScrollView>("CCScrollView", {{"contentSize", size(100, 200)},
                                                                       {"container", orvFile("panel")},
                                                                       {"direction", integerLabeled(1)},
                                                                       {"bounces", check(false)},
                                                                       {"clipsToBounds", check(false)},
                                                                       {"scale", floatValue(2)}});
    // The property contentSize sets the visible part, 100 x 200, while getContentSize() of the
    // view reports the size of the panel inside, 300 x 400.
    EXPECT_EQ(Size(100, 200), view->getViewSize());
    EXPECT_EQ(Size(300, 400), view->getContentSize());
    EXPECT_EQ(7, view->getContainer()->getTag());
    EXPECT_EQ(engine::ScrollArea::Direction::Vertical, view->getDirection());
    EXPECT_FALSE(view->isBounceable());
    EXPECT_FALSE(view->isClippingToBounds());
    EXPECT_EQ(2, view->getScaleX());
}

TEST_F(ScrollLoaderTest, TablesListAnotherSceneThreeTimes) {
    auto* const table = load<engine::TableView>(
        "CCTableView", {{"vordering", integerLabeled(0)}, {"tableviewOrvFile", tableviewOrvFile("panel")}});
    EXPECT_EQ(engine::TableView::VerticalFillOrder::TopDown, table->getVerticalFillOrder());
    EXPECT_EQ(Size(200, 200), table->getViewSize());
    // Each cell must exist and hold exactly one panel. A failed ASSERT leaves only this lambda,
    // and the test goes on after the call.
    const auto expectPanels = [&](int first, int last) {
        for (int i = first; i <= last; ++i) {
            ASSERT_TRUE(table->cellAtIndex(i)) << i;
            ASSERT_EQ(1u, table->cellAtIndex(i)->getChildren().size()) << i;
            EXPECT_EQ(7, table->cellAtIndex(i)->getChildren().front()->getTag());
        }
    };
    expectPanels(0, 2);

    // The file may have the size after the cells.
    const auto* const resized = load<engine::TableView>(
        "CCTableView", {{"tableviewOrvFile", tableviewOrvFile("panel")}, {"contentSize", size(200, 50)}});
    // The offset must fit the new height of 50 and not the default of 200 that held before the
    // size was read.
    EXPECT_EQ(resized->minContainerOffset(), resized->getContentOffset());

    // A cell that was scrolled out and is reused must contain only the panel for its new index.
    table->setViewSize({200, 50});
    // After the reload the low view shows cell 0. The offset 0 then shows the other end, cell 2,
    // since the cells run from the top down. A reused cell that kept its old panel would have two
    // children there.
    table->reloadData();
    expectPanels(0, 0);
    table->setContentOffset({0, 0});
    expectPanels(2, 2);
}

}  // namespace
}  // namespace lumora
