/*
 * Describes the dialog before a level, with its goals, a play button and a gift that hatches from
 * an egg. The scenes nest by key: the dialog places the egg, the egg holds the box, and the box
 * holds the button that takes the tap. Each has timelines of its own, so hatching the egg, opening
 * the box and growing the play button are separate steps, and the key or member names must match
 * wherever they are used.
 */
#include "content/scenes/DialogFrame.h"

namespace content {

namespace {

constexpr float giftY = -55;
constexpr float playY = -300;

SceneBuilder giftButton() {
    SceneBuilder scene;
    addButton(pointRoot(scene, "QCoreBtn"), 260, 240);
    return scene;
}

/// Adds the booster that rises from the opened box, and its count.
void addReward(const SceneNode& root, const SceneSequence& open) {
    const SceneNode reward = addGroup(root, 0, 10).set("scale", scaled(0));
    reward.animate(open, "scale", popIn(0.25f, 0.45f));
    addRays(reward, 0, 0, 0.75f);
    addGroup(reward).member("boostNd1", ofRoot).set("scale", scaled(0.72f));
    addText(reward, titleFont, "×", 74, -60, 0.6f);
    addText(reward, titleFont, "1", 112, -54, 0.85f).member("boost_gift_lbNum1", ofRoot);
    addNote(reward, "gift_yours", -138);
}

SceneBuilder giftBox() {
    constexpr float beat = 1.6f;
    SceneBuilder scene;
    const SceneSequence wait = addLoop(scene, "waitopen", beat);
    const SceneSequence open = scene.sequence("open", 0.8f);
    const SceneNode root = pointRoot(scene, "IG_BoostGiftBox");
    addReward(root, open);

    // Holds all that must go when the box opens, so that one fade removes it. The fade runs from
    // 0.2 to 0.4 seconds while the reward grows from 0.25, so the two overlap briefly.
    const SceneNode offer =
        addGroup(root).set("opacity", byte(255)).animate(open, "opacity", fadeOut(0.2f, 0.2f));
    addNote(offer, "gift_tap", -128);
    const SceneNode box = addGroup(offer, 0, -80).set("scale", scaled(1)).set("rotation", degrees(0));
    box.animate(wait, "scale", pulse(0, 0.5f, 1.1f))
        .animate(wait, "rotation", swing(0.6f, 3, degrees(0), degrees(5)))
        .animate(open, "scale", pulse(0, 0.3f, 1.2f));
    addPicture(box, sheets::common, "dialog_gift_box.png", 0, 90, half).member("boost_gift1", ofRoot);
    addPicture(box, sheets::common, "dialog_gift_lid.png", 0, 90, half)
        .member("boost_gift1_top", ofRoot)
        .set("rotation", degrees(0))
        .animate(open, "position",
                 change(0.05f, 0.35f, position(0, 90), position(70, 210), EasingType::CubicOut))
        .animate(open, "rotation", change(0.05f, 0.35f, degrees(0), degrees(35)));
    addScene(root, "btnOpenGift", "popup_btn_gift");
    return scene;
}

SceneBuilder giftEgg() {
    constexpr float crack = 0.7f;
    SceneBuilder scene;
    const SceneSequence locked = addLoop(scene, "1", 2.4f);
    const SceneSequence hatch = scene.sequence("3", crack + 0.5f);
    // Has no keys, so the egg scene shows its resting values: the box visible at full size, the
    // egg at opacity 0 and the note hidden. That is the state after hatching, so the values set
    // below must keep describing it.
    scene.sequence("waitopen", 0);
    const SceneNode root = pointRoot(scene, "IG_BoostGiftEgg");

    // A hidden box cannot be tapped.
    addScene(addGroup(root)
                 .set("visible", check(true))
                 .set("scale", scaled(1))
                 .animate(locked, "visible", hold(check(false)))
                 .animate(hatch, "scale", popIn(crack, 0.4f)),
             "giftbox", "popup_gift_box");

    const SceneNode egg = addGroup(root, 0, -115).set("opacity", byte(0)).set("rotation", degrees(0));
    egg.animate(locked, "opacity", hold(byte(255)))
        .animate(locked, "rotation", swing(0.8f, 2, degrees(0), degrees(6)))
        .animate(hatch, "opacity", fadeOut(crack + 0.1f, 0.3f))
        .animate(hatch, "rotation", swing(crack, 5, degrees(0), degrees(9)));
    // The shell parts at 0.7 seconds: the bottom half drops from 94 to 34 and the top half flies
    // to 224. Both arrive at 1.1, just as the fade of the whole egg ends.
    for (const auto& [part, flight] : {std::pair("bottom", -60.0f), std::pair("top", 130.0f)}) {
        addPicture(egg, sheets::common, std::string("dialog_egg_") + part + ".png", 0, 94, half)
            .animate(hatch, "position",
                     change(crack, 0.4f, position(0, 94), position(0, 94 + flight), EasingType::CubicOut));
    }
    addNote(root, "gift_hatches", -160)
        .set("visible", check(false))
        .animate(locked, "visible", hold(check(true)));
    return scene;
}

void addPopup(Scenes& scenes) {
    const DialogFrame dialog(scenes, "lyPopupLevel", "LyPopupLevel", 810, -15);
    dialog.addMotion();
    dialog.addLevelTitle();
    dialog.addCloseButton("btnX");
    dialog.addWell(205, 170);

    const SceneNode goals = addGroup(dialog.panel(), 0, 205).member("nd_mormal", ofRoot);
    addNote(goals, "goals_collect", 108);
    // Two groups, so that the scale of 1.3 stays on the outer one whatever is done to the member
    // inside. The four cells below lie at -129, -43, 43 and 129.
    const SceneNode row = addGroup(addGroup(goals).set("scale", scaled(1.3f))).member("nd_target", ofRoot);
    for (int i = 0; i < 4; i++)
        addScene(row, "lyGoal" + std::to_string(i + 1), "IG_CellGoal", 86 * (static_cast<float>(i) - 1.5f),
                 0);

    const SceneNode gift = addGroup(dialog.panel(), 0, giftY).member("nd_egg", ofRoot);
    addPicture(gift, sheets::effects, "efx_glow.png", 0, 10, 3)
        .member("imgBg", ofRoot)
        .set("color", color3(255, 214, 110));
    addScene(gift, "egg", "popup_gift_egg");

    // At the gift level the play button waits, small, until the gift has been opened.
    constexpr float waiting = 0.8f;
    const SceneSequence beforeGift = dialog.addEntrance("in1");
    // A plain sequence and not an entrance, because the dialog is already open by then. Its 0.6
    // seconds end with the growth of the play button, which must start from the same size that
    // "in1" holds.
    const SceneSequence afterGift = dialog.scene().sequence("in2", 0.6f);
    dialog.addTextButton("btnPlay", "orange", "btn_play", playY)
        .set("scale", scaled(1))
        .animate(beforeGift, "scale", hold(scaled(waiting)))
        .animate(afterGift, "scale", change(0.2f, 0.4f, scaled(waiting), scaled(1), EasingType::BackOut));
    addHandPlace(dialog.panel(), "shouzhi_gift", 50, giftY + 45);
    addHandPlace(dialog.panel(), "shouzhi_play", 110, playY);
}

Scenes levelPopup() {
    Scenes scenes;
    addPopup(scenes);
    scenes.emplace("popup_gift_egg", giftEgg());
    scenes.emplace("popup_gift_box", giftBox());
    scenes.emplace("popup_btn_gift", giftButton());
    return scenes;
}

const SceneSource source(levelPopup);

}  // namespace

}  // namespace content
