#include "content/scenes/Nodes.h"

#include "engine/ui/Control.h"

namespace content {

SceneValue scaled(float factor) {
    return scaleLock(factor, factor);
}

SceneValue wholeParent() {
    return size(100, 100, SizeUnit::Percent, SizeUnit::Percent);
}

SceneValue percentOfParent(float x, float y) {
    return position(x, y, PositionReferenceCorner::BottomLeft, PositionUnit::Percent, PositionUnit::Percent);
}

SceneValue additive() {
    constexpr int glOne = 1;  // Textures have premultiplied alpha.
    return blendFunc(glOne, glOne);
}

SceneNode screenRoot(SceneBuilder& scene, const std::string& className) {
    return scene.root(className).baseClass("QCoreLayer").set("contentSize", wholeParent());
}

SceneNode pointRoot(SceneBuilder& scene, const std::string& className) {
    return scene.root(className).baseClass("QCoreLayer").set("contentSize", size(0, 0));
}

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
    return node.set("preferedSize", size(width / scale, height / scale))
        .set("anchorPoint", point(0.5f, 0.5f))
        .set("position", position(x, y))
        .set("scale", scaled(scale));
}

SceneNode addText(const SceneNode& parent, const std::string& font, const std::string& string, float x,
                  float y, float scale) {
    constexpr int centred = 1;
    return parent.child("CCLabelBMFont")
        .set("fntFile", fntFile(font))
        .set("string", text(string))
        .set("horizontalAlignment", integerLabeled(centred))
        .set("position", position(x, y))
        .set("scale", scaled(scale));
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
    const SceneNode node = parent.child("ORVFile");
    if (!member.empty())
        node.member(member, ofRoot);
    return node.set("orvFile", orvFile(scene)).set("position", position(x, y));
}

SceneNode addButton(const SceneNode& parent, float width, float height) {
    using engine::ControlEvent;
    const int events = ControlEvent::touchDown | ControlEvent::dragExit | ControlEvent::touchUpInside |
                       ControlEvent::touchUpOutside | ControlEvent::touchCancel;
    const SceneNode pressed = addGroup(parent);
    pressed.child("CCControlButton")
        .member("btn", ofRoot)
        .set("preferedSize", size(width, height))
        .set("zoomOnTouchDown", check(false))
        .set("ccControl", blockControl("OnClickCCBButton", ofRoot, events));
    return pressed;
}

}  // namespace content
