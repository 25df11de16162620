/*
 * Promotes made-up apps with plain-colored icons and checks what the map's icon and the game-over
 * strip show and which ad a tap opens. The files and list of a placement are written first, then
 * its controller is initialized, then the widget is made and put on the stage. Colors are read
 * from rendered pixels, and an opened ad is identified by its index in the placement's full list.
 * That index can differ from the icon's position in the strip, which several tests rely on.
 */
#include <gtest/gtest.h>

#include "Classes/DarvCore/TorvexGameOverIconAdLayer.h"
#include "Classes/DarvCore/TorvexMapIconAdLayer.h"
#include "engine/app/Director.h"
#include "engine/files/FileUtils.h"
#include "engine/ui/TableView.h"
#include "services/HouseAd.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/FindNodes.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/Picture.h"
#include "tests/tools/SampleContent.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexIconAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexTableViewAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvInterstitialAdLayer.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace {

using engine::Vec2;

constexpr float iconSize = 120;
constexpr float cellWidth = 140;

/// An app that the maker promotes. Its icon has one plain color.
struct App {
    std::string name;
    engine::Color4B color;
};
const App red{"red", engine::red};
const App green{"green", engine::green};
const App blue{"blue", engine::blue};

/// The widgets of the sample content, on an empty screen with its origin at (0, 0).
class IconAdTest : public testing::Test {
protected:
    // The members are built before this body runs, so the content folder already exists.
    IconAdTest() { engine::FileUtils::getInstance()->setOriginWritablePath(content_.path()); }
    // The file utilities are shared by the whole process, so the path is reset here, before the
    // content folder is destroyed with the members.
    ~IconAdTest() override { engine::FileUtils::getInstance()->setOriginWritablePath(""); }

    /// Leaves a placement as it is once the apps' files have been downloaded.
    void promote(const std::string& placement, const std::vector<App>& apps) {
        Json list = Json::array();
        for (const App& app : apps) {
            // Each app overwrites the same picture, which is therefore read back before the next
            // one is painted.
            content_.paint("promoted.png", 60, 60, [&](int, int) { return app.color; });
            const HouseAd::Picture picture{content_.read("promoted.png"), 60, 60};
            for (const auto& [name, bytes] : HouseAd{app.name, picture, picture}.makeFiles())
                content_.write("houseAds/" + name, bytes);
            // An entry has the form ["com.red","red","red"], and its position in the list is the
            // index that openByTap returns.
            list.push_back({"com." + app.name, app.name, app.name});
        }
        TorvexFile::getInstance()->setAdDataArrayString(placement, compactJsonText(list));
    }

    /// Shows a widget as if its screen had just been opened.
    void enter(const engine::RefPtr<engine::Node>& widget) {
        // Takes the widget off the stage if it was shown before, since a node can't be added while
        // it has a parent. The caller's reference keeps it alive.
        stage_.clear();
        widget->setPosition(0, 0);
        stage_.scene()->addChild(widget.get());
    }

    engine::Color4B colorAt(float x, float y) {
        // Renders the present state first, so the color belongs to the latest step.
        picture_.take();
        return picture_.pixel(int(x), int(y));
    }

    /// Returns the index of the ad that a tap opens, or -1 if it opens none.
    int openByTap(Vec2 point) {
        stage_.tap(point);
        // Gives the ad some frames to appear before looking for it.
        stage_.step(10);
        const bool isOpen = findNode<OrvInterstitialAdLayer>(stage_.scene().get()) != nullptr;
        // The controller's index is read only if an ad is open, because by itself it doesn't tell
        // whether the tap did anything.
        return isOpen ? OrvAdLayerController::getInstance()->getCurAdIndex() : -1;
    }

    LogCapture log_;
    FakeJavaSide java_;
    MemorySettings settings_;
    SampleContent content_;
    SteppedEngine stage_;
    // Refers to the stage, so it has to be declared after it.
    Picture picture_{stage_};
};

TEST_F(IconAdTest, TheMapShowsAnotherAppEachTimeItOpens) {
    promote("46", {red, green});
    TorvexIconAdController::getInstance()->init("46");
    const engine::RefPtr<TorvexMapIconAdLayer> icon = TorvexMapIconAdLayer::Layer();
    // Two apps take turns, and the third opening wraps around to the first. One widget is reused,
    // so the change must come from entering the scene, not from making the layer.
    for (const App& app : {red, green, red}) {
        enter(icon);
        stage_.step(10);
        EXPECT_EQ(colorAt(1, 1), app.color) << app.name;
        // Together with the corner at (1, 1), the pixel at (118, 118) shows that the icon fills
        // its square of 120.
        EXPECT_EQ(colorAt(iconSize - 2, iconSize - 2), app.color) << app.name;
    }
    EXPECT_TRUE(SampleContent::findMissing(log_).empty()) << log_.text();
    EXPECT_EQ(openByTap({iconSize + 1, 1}), -1);
    // The edge at 120 still belongs to the icon, while 121 does not. Red was shown last and has
    // index 0.
    EXPECT_EQ(openByTap({iconSize, 0}), 0);
}

TEST_F(IconAdTest, TheMapHidesItsIconIfThereIsNoApp) {
    TorvexIconAdController::getInstance()->init("46");
    const engine::RefPtr<TorvexMapIconAdLayer> icon = TorvexMapIconAdLayer::Layer();
    enter(icon);
    EXPECT_FALSE(icon->isVisible());
    EXPECT_EQ(openByTap({10, 10}), -1);
}

// A level below the icon's place once could not be opened, and a tap beside a dialog opened an ad.
TEST_F(IconAdTest, TheMapsIconTakesOnlyTapsWhereItCanBeSeen) {
    promote("46", {red});
    TorvexIconAdController::getInstance()->init("46");
    const engine::RefPtr<TorvexMapIconAdLayer> icon = TorvexMapIconAdLayer::Layer();
    enter(icon);
    struct Screen : engine::Layer {
        // The count is never zero after the increment, so the result is true and the layer claims
        // each touch that reaches it.
        bool onTouchBegan(engine::Touch*, engine::Event*) override { return ++taps; }
        int taps = 0;
    };
    const auto addScreen = [this](int zOrder) {
        auto* const screen = engine::create<Screen>();
        screen->setTouchEnabled(true);
        stage_.scene()->addChild(screen, zOrder);
        return screen;
    };
    // Lies below the icon, so it receives just the taps that the icon lets through.
    const Screen* const map = addScreen(-1);

    // A hidden icon must pass the tap on to the map, whose count rises to 1.
    icon->setVisible(false);
    EXPECT_EQ(openByTap({10, 10}), -1);
    EXPECT_EQ(map->taps, 1);
    icon->setVisible(true);

    Screen* const dialog = addScreen(1);
    EXPECT_EQ(openByTap({10, 10}), -1);
    // Read before the layer is removed, since the scene may hold the last reference to it.
    EXPECT_EQ(dialog->taps, 1);
    dialog->removeFromParent();

    EXPECT_EQ(openByTap({10, 10}), 0);
    // Still 1: the tap that opened the ad was claimed by the icon and didn't reach the map as
    // well.
    EXPECT_EQ(map->taps, 1);
}

TEST_F(IconAdTest, TapsOnAnOpenAdDoNotOpenItAnew) {
    promote("46", {red});
    TorvexIconAdController::getInstance()->init("46");
    enter(TorvexMapIconAdLayer::Layer());
    stage_.tap({10, 10});
    // No frame runs between this tap and the one before, so the second arrives while the ad is
    // only just opening.
    EXPECT_EQ(openByTap({10, 10}), 0);
    // A weak reference notices a replacement: opening the ad anew would leave another object with
    // the same index, and this one would be gone.
    const engine::WeakPtr<engine::Node> ad(findNode<OrvInterstitialAdLayer>(stage_.scene().get()));
    EXPECT_EQ(openByTap({10, 10}), 0);
    EXPECT_TRUE(ad);
}

TEST_F(IconAdTest, TheStripSlidesInAndOpensTheTappedApp) {
    promote("48", {red, green, blue});
    TorvexTableViewAdController::getInstance()->init("48");
    const engine::RefPtr<TorvexGameOverIconAdLayer> strip = TorvexGameOverIconAdLayer::Layer();
    // A screen may open more than once, and its strip must not keep what it showed before.
    for (int i = 0; i < 2; i++) {
        enter(strip);
        const auto* const table = findNode<engine::TableView>(strip.get());
        ASSERT_TRUE(table);
        // The strip starts outside its place by the width of its three cells, 3 * 140 = 420.
        EXPECT_EQ(table->getContentOffset().x, -3 * cellWidth);
        stage_.step(int(0.5f / SteppedEngine::frameSeconds));
        // Half a second is not quite enough for the slide, and five more frames complete it. This
        // bounds its duration from both sides.
        EXPECT_LT(table->getContentOffset().x, 0);
        stage_.step(5);
        EXPECT_EQ(table->getContentOffset().x, 0);
    }
    // The cells' centers lie at 70, 210 and 350, so the apps must appear in the order of the list.
    EXPECT_EQ(colorAt(cellWidth * 0.5f, 1), red.color);
    EXPECT_EQ(colorAt(cellWidth * 1.5f, 1), green.color);
    EXPECT_EQ(colorAt(cellWidth * 2.5f, 1), blue.color);
    EXPECT_TRUE(SampleContent::findMissing(log_).empty()) << log_.text();
    EXPECT_EQ(openByTap({cellWidth * 1.5f, 10}), 1);
}

// An app whose files came after the strip was made once took the place of the next one.
TEST_F(IconAdTest, TheStripOpensTheTappedAppEvenIfAnotherHasArrivedSince) {
    promote("48", {red, blue});
    const std::string list = R"([["com.red","1","red"],["com.green","2","green"],["com.blue","3","blue"]])";
    // Replaces the list of the two apps by one that also names green, whose files don't exist yet.
    // The strip therefore shows red and blue in its two cells.
    TorvexFile::getInstance()->setAdDataArrayString("48", list);
    TorvexTableViewAdController::getInstance()->init("48");
    const engine::RefPtr<TorvexGameOverIconAdLayer> strip = TorvexGameOverIconAdLayer::Layer();
    enter(strip);
    stage_.step(60);

    // Green's files arrive now, while the list of placement 48 stays as it is.
    promote("", {green});
    TorvexTableViewAdController::getInstance()->getTorvex()->updateIconCcbiPathArray();
    // The second cell still shows blue, which has index 2 in the list. Looking up the cell's
    // position among the apps now available would open green instead.
    EXPECT_EQ(openByTap({cellWidth * 1.5f, 10}), 2);
}

TEST_F(IconAdTest, TheStripOpensTheTappedAppEvenIfANewListHasMovedIt) {
    promote("48", {red, blue});
    TorvexTableViewAdController::getInstance()->init("48");
    const engine::RefPtr<TorvexGameOverIconAdLayer> strip = TorvexGameOverIconAdLayer::Layer();
    enter(strip);
    stage_.step(60);

    promote("48", {blue, red});
    TorvexTableViewAdController::getInstance()->init("48");
    // The strip still shows blue in its second cell, but the new list has blue at index 0. The tap
    // must follow the app and not the cell's old index.
    EXPECT_EQ(openByTap({cellWidth * 1.5f, 10}), 0);
}

TEST_F(IconAdTest, TheStripIsHiddenWithoutApps) {
    TorvexTableViewAdController::getInstance()->init("48");
    const engine::RefPtr<TorvexGameOverIconAdLayer> strip = TorvexGameOverIconAdLayer::Layer();
    enter(strip);
    EXPECT_FALSE(strip->isVisible());
}

}  // namespace
