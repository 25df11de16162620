/*
 * Describes the popup that offers a free life in a tappable gift box, and a short notice for a
 * missing connection. addPopup places the box by the key "life_gift_box", and the box places its
 * button by the key "life_btn_gift". freeLife adds those two scenes after the popup, so only the
 * spelling of the keys ties them together. The popup plays "in" by itself and the box idles in
 * "wait"; "open" is not started here.
 */
#include "content/scenes/DialogFrame.h"

namespace content {

namespace {

SceneNode addLifePicture(const SceneNode& parent, const std::string& name, float x = 0, float y = 0) {
    return addPicture(parent, sheets::loading, "life_" + name + ".png", x, y, half);
}

SceneBuilder giftButton() {
    SceneBuilder scene;
    addButton(pointRoot(scene, "QCoreBtn"), 300, 300);
    return scene;
}

/// Once the box is open only the heart is left, at the origin, to fly to the lives widget.
SceneBuilder giftBox() {
    constexpr float wobble = 1.2f;
    SceneBuilder scene;
    const SceneSequence waiting = addLoop(scene, "wait", wobble);
    // Ends exactly when the heart is back at the origin: it rises from 0.2 to 0.55 seconds and
    // sinks until 0.9. A shorter timeline would cut off its return.
    const SceneSequence open = scene.sequence("open", 0.9f);
    scene.autoPlay(waiting);

    const SceneNode root = pointRoot(scene, "IG_HeartGiftBox").set("anchorPoint", point(0, 0));
    addLifePicture(root, "heart")
        .set("scale", scaled(0))
        .animate(open, "scale", popIn(0.2f, 0.45f, half))
        .animate(open, "position",
                 change(0.2f, 0.35f, position(0, 0), position(0, 120), EasingType::SineOut) +
                     change(0.55f, 0.35f, position(0, 120), position(0, 0), EasingType::SineInOut));
    const SceneNode gift = addGroup(root).set("rotation", degrees(0));
    gift.animate(waiting, "rotation", swing(wobble, 1, degrees(-4), degrees(4)));
    addLifePicture(gift, "box").animate(open, "scale", popOut(0.45f, 0.3f, half));
    addLifePicture(gift, "lid")
        .set("rotation", degrees(0))
        .set("opacity", byte(255))
        .animate(open, "position", change(0, 0.45f, position(0, 0), position(130, 170), EasingType::SineOut))
        .animate(open, "rotation", change(0, 0.45f, degrees(0), degrees(50)))
        .animate(open, "opacity", fadeOut(0.25f, 0.2f));
    addScene(root, "btnOpenGift", "life_btn_gift");
    return scene;
}

void addPopup(Scenes& scenes) {
    const DialogFrame dialog(scenes, "lyBoostHeartShow", "LyBoostHeartShow", 580);
    dialog.addTitle("free_life_title");
    dialog.addWell(20, 360);
    addRays(dialog.panel(), 0, 20, 0.7f);
    addNote(dialog.panel(), "free_life_hint", -205);

    // The gift is not on the panel, because "out" leaves it for its flight. "remove" takes it away too.
    const SceneSequence in = dialog.addEntrance("in");
    dialog.scene().autoPlay(in);
    dialog.addExit();
    const SceneNode gift = addGroup(addStage(dialog.root()), 0, 20).set("scale", scaled(1));
    // "in" and "remove" scale the gift, but "out" has no key for it, which is what lets the gift
    // outlast the panel.
    gift.animate(in, "scale", popIn(0, DialogFrame::enterSeconds))
        .animate(dialog.addExit("remove"), "scale", popOut(0, DialogFrame::leaveSeconds));
    addScene(gift, "heartGiftBox", "life_gift_box");
    addScene(addGroup(gift, 50, -40).member("nd_shouzhi_gift", ofRoot), "", "IG_Hand");
}

SceneBuilder noNetworkNotice() {
    constexpr float readingTime = 2;
    SceneBuilder scene;
    const SceneSequence init = scene.sequence("init", readingTime);
    const SceneNode notice = addStage(screenRoot(scene));
    // Both ends of the notice fit into the reading time: it grows until 0.3 seconds and shrinks
    // from 1.75 to 2.
    notice.animate(init, "scale", popIn(0, 0.3f) + popOut(readingTime - 0.25f, 0.25f));
    addPanel(notice, 500, 290);
    addLifePicture(notice, "offline", 0, 40);
    addNote(notice, "no_connection", -62, 0.9f);
    return scene;
}

Scenes freeLife() {
    Scenes scenes;
    addPopup(scenes);
    scenes.emplace("life_gift_box", giftBox());
    scenes.emplace("life_btn_gift", giftButton());
    scenes.emplace("lyWIFI", noNetworkNotice());
    return scenes;
}

// Takes the function itself and not its result, so the call is left to SceneSource.
const SceneSource source(freeLife);

}  // namespace

}  // namespace content
