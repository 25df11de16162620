/*
 * Wraps the scene builder's raw node classes and property names in functions that scenes call to
 * assemble their trees. A scene starts from screenRoot() or pointRoot(), hangs groups, stages and
 * leaf nodes below it, and can go on setting properties on the node that each call returns. Labels
 * share one path: addPhrase() and addParagraph() go through addTranslation(), which like addText()
 * ends in styleLabel().
 */
#include "content/scenes/Nodes.h"

#include "content/texts/Languages.h"
#include "engine/ui/Control.h"

namespace content {

namespace {

// Gives fixed and translated labels the same font, centring, place and scale. It leaves the text
// itself to the caller.
SceneNode styleLabel(const SceneNode& label, const Lettering& font, float x, float y, float scale) {
    constexpr int centred = 1;
    return label.set("fntFile", fntFile(font.file))
        .set("horizontalAlignment", integerLabeled(centred))
        .set("position", position(x, y))
        .set("scale", scaled(scale));
}

/// Returns what a label looks like in the languages that the bitmap fonts lack.
SceneValue deviceFont(const Lettering& font) {
    // The device's letters are larger than those of the bitmap fonts.
    constexpr float sameHeight = 0.87f;
    const auto [r, g, b, a] = font.color;
    const auto [outlineR, outlineG, outlineB, outlineA] = font.outlineColor;
    // A lettering of size 100 gives device letters of size 87. The colours and the outline width
    // are taken over unchanged.
    return fontOptConfig({.font = "Noto Sans Bold",
                          .size = font.size * sameHeight,
                          .colour = {r, g, b, a},
                          .outlineSize = font.outlineSize,
                          .outlineColour = {outlineR, outlineG, outlineB, outlineA}});
}

// The label's scale also shrinks its dimensions, so the width is divided by it first: 480 at a
// scale of 0.7 becomes about 686, which is drawn 480 wide again. `scale` must therefore not be 0.
SceneNode addTranslation(const SceneNode& parent, const Lettering& font, const std::string& key, float x,
                         float y, float scale, float width) {
    std::map<std::string, std::string> fonts;
    // Only languages with lettering get an entry, under each of their codes. The others are left
    // out of the map and depend on the device font below. If a code occurs twice, emplace() keeps
    // the first entry.
    for (const Language& language : languages()) {
        for (const std::string& code : language.codes) {
            if (language.hasLettering)
                fonts.emplace(code, font.file);
        }
    }
    // The text comes first, so that the label never loads a bitmap font that its language does not use.
    const SceneNode label = parent.child("CCLabelBMFont")
                                .set("localizationV2", localizationV2(key, sceneTexts))
                                .set("fontOptConfig", deviceFont(font))
                                .set("fontI18n", fontI18n(fonts))
                                .set("dimensions", size(width / scale, 0));
    return styleLabel(label, font, x, y, scale);
}

}  // namespace

SceneValue scaled(float factor) {
    return scaleLock(factor, factor);
}

SceneValue wholeParent() {
    return size(100, 100, SizeUnit::Percent, SizeUnit::Percent);
}

SceneValue percentOfParent(float x, float y) {
    return position(x, y, PositionReferenceCorner::BottomLeft, PositionUnit::Percent, PositionUnit::Percent);
}

// The source factor is one rather than the source alpha, because the colours are already
// multiplied by it. The second one keeps the background at full strength, so the picture can only
// brighten it.
SceneValue additive() {
    constexpr int glOne = 1;  // Textures have premultiplied alpha.
    return blendFunc(glOne, glOne);
}

SceneNode screenRoot(SceneBuilder& scene, const std::string& className) {
    return scene.root(className).baseClass("QCoreLayer").set("contentSize", wholeParent());
}

// Without width or height, the root's anchor point has nothing to shift, so a child at (0, 0) lies
// exactly on the root's position.
SceneNode pointRoot(SceneBuilder& scene, const std::string& className) {
    return scene.root(className).baseClass("QCoreLayer").set("contentSize", size(0, 0));
}

// The timeline names itself as its successor, which makes it repeat. Other timelines can lead into
// the loop by passing the result to their own then().
SceneSequence addLoop(SceneBuilder& scene, const std::string& name, float duration) {
    const SceneSequence loop = scene.sequence(name, duration);
    return loop.then(loop);
}

SceneNode addGroup(const SceneNode& parent, float x, float y) {
    return parent.child("CCNode").set("position", position(x, y)).set("cascadeOpacityEnabled", check(true));
}

SceneNode addSafeArea(const SceneNode& screen) {
    return screen.child("OrvSafeAreaLayer").set("cascadeOpacityEnabled", check(true));
}

// This does not use addGroup(), which places its node in plain units, because the centre has to
// follow the size of the safe area.
SceneNode addStage(const SceneNode& screen) {
    return addSafeArea(screen)
        .child("CCNode")
        .set("position", percentOfParent(50, 50))
        .set("cascadeOpacityEnabled", check(true));
}

SceneNode addPicture(const SceneNode& parent, const std::string& sheet, const std::string& frame, float x,
                     float y, float scale) {
    return parent.child("CCSprite")
        .set("displayFrame", spriteFrame(frame, sheet))
        .set("position", position(x, y))
        .set("scale", scaled(scale));
}

SceneNode addNineSlice(const SceneNode& parent, const std::string& sheet, const std::string& frame, float x,
                       float y, float width, float height, float border, float scale) {
    const SceneNode node = parent.child("CCScale9Sprite").set("spriteFrame", spriteFrame(frame, sheet));
    for (const char* inset : {"insetLeft", "insetTop", "insetRight", "insetBottom"})
        node.set(inset, floatValue(border));
    // The size is divided by the scale that is applied afterwards: 300 wide at a scale of 0.5 is
    // laid out as 600 and drawn as 300, while a border of 20 is drawn 10 wide. `scale` must not be
    // 0.
    return node.set("preferedSize", size(width / scale, height / scale))
        .set("anchorPoint", point(0.5f, 0.5f))
        .set("position", position(x, y))
        .set("scale", scaled(scale));
}

SceneNode addText(const SceneNode& parent, const Lettering& font, const std::string& string, float x, float y,
                  float scale) {
    return styleLabel(parent.child("CCLabelBMFont"), font, x, y, scale).set("string", text(string));
}

SceneNode addPhrase(const SceneNode& parent, const Lettering& font, const std::string& key, float x, float y,
                    float scale, float width) {
    // Turning off wrapping is all that sets a phrase apart from a paragraph.
    return addTranslation(parent, font, key, x, y, scale, width).set("enableWrap", check(false));
}

SceneNode addParagraph(const SceneNode& parent, const Lettering& font, const std::string& key, float x,
                       float y, float scale, float width) {
    return addTranslation(parent, font, key, x, y, scale, width);
}

SceneNode addSkeleton(const SceneNode& parent, const std::string& name, float x, float y, float scale) {
    return parent.child("SkeletonAnimation")
        .set("dataFile", spineSkel(name + ".skel"))
        .set("atlasFile", spineAtlas(name + ".atlas"))
        .set("position", position(x, y))
        .set("scale", scaled(scale));
}

SceneNode addScene(const SceneNode& parent, const std::string& member, const std::string& scene, float x,
                   float y) {
    // With an empty `member` the embedded scene is still added, but no member of the root refers
    // to it.
    const SceneNode node = parent.child("ORVFile");
    if (!member.empty())
        node.member(member, ofRoot);
    return node.set("orvFile", orvFile(scene)).set("position", position(x, y));
}

SceneNode addButton(const SceneNode& parent, float width, float height) {
    using engine::ControlEvent;
    // The same callback receives the start of a press and the events that end it, so the mask
    // needs both for the button to shrink and to recover.
    const int events = ControlEvent::touchDown | ControlEvent::dragExit | ControlEvent::touchUpInside |
                       ControlEvent::touchUpOutside | ControlEvent::touchCancel;
    const SceneNode pressed = addGroup(parent);
    pressed.child("CCControlButton")
        .member("btn", ofRoot)
        .set("preferedSize", size(width, height))
        .set("zoomOnTouchDown", check(false))
        .set("ccControl", blockControl("OnClickCCBButton", ofRoot, events));
    // Returns the group and not the control, so that the caller's sprites become children of the
    // node that shrinks.
    return pressed;
}

}  // namespace content
