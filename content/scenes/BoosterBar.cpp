#include "content/scenes/DialogFrame.h"
#include "engine/ui/Control.h"

namespace content {

namespace {

// ---- The bar

/// Adds the button whose members begin with `prefix`, "in" or "out", and returns its holder. `word` is the
/// prefix with a capital.
SceneNode addBoosterButton(const SceneNode& root, const std::string& prefix, const std::string& word,
                           float x) {
    // The game shows icons at 0.3, which this makes large enough for a finger.
    const SceneNode holder =
        addGroup(root, x, 61).set("scale", scaled(1.18f)).member(prefix + "ToolNode", ofRoot);
    addPicture(holder, sheets::boosters, "boost_dish_rim.png", 0, 0, half);
    holder.child("CCControlButton")
        .member(prefix + "ToolBtn", ofRoot)
        .set("preferedSize", size(112, 103))
        .set("zoomOnTouchDown", check(false))
        .set("ccControl",
             blockControl("on" + word + "ToolBtnClick", ofRoot, engine::ControlEvent::touchUpInside));

    // The count belongs to its badge, which the game hides and reorders.
    const SceneNode badge = addPicture(holder, sheets::boosters, "boost_count.png", 34, -28, half)
                                .set("cascadeOpacityEnabled", check(true))
                                .member(prefix + "ToolLbBj", ofRoot);
    addText(badge, textFont, "0", 40, 42, 1.1f).member("lb" + word + "ToolNum", ofRoot);
    addPicture(holder, sheets::boosters, "boost_dish_empty.png", 0, 0, half)
        .member(prefix + "ToolBj", ofRoot);
    return holder;
}

SceneBuilder bar() {
    SceneBuilder scene;
    const SceneNode root = pointRoot(scene, "IG_GameTools");
    // It reaches below the safe area, because the screen may be shaking or have a gesture bar.
    constexpr float barHeight = 176, barBelow = 78;
    addPicture(root, sheets::boosters, "boost_bar.png", 0, 0, half)
        .set("anchorPoint", point(0.5f, barBelow / barHeight));
    addBoosterButton(root, "out", "Out", -72);
    addScene(addBoosterButton(root, "in", "In", 72), "inToolAnimNode", "boost_wrapped_gift");
    return scene;
}

SceneBuilder wrappedGift() {
    SceneBuilder scene;
    const SceneSequence beckon = addLoop(scene, "beckon", 2.6f);
    scene.autoPlay(beckon);
    addPicture(pointRoot(scene).set("cascadeOpacityEnabled", check(true)), sheets::boosters, "boost_gift.png",
               0, 3, half)
        .set("rotation", degrees(0))
        .animate(beckon, "scale", pulse(0, 0.6f, 1.2f * half, half))
        .animate(beckon, "rotation", swing(0.6f, 2, degrees(0), degrees(10)));
    return scene;
}

// ---- New boosters

void addGiftDialog(Scenes& scenes) {
    constexpr float iconY = 70;
    const DialogFrame dialog(scenes, "lyBoostColorShow", "LyBoostColorShow", 620);
    const SceneSequence in = dialog.addEntrance("in", 0.8f);
    dialog.scene().autoPlay(in);
    dialog.addExit();
    dialog.addTitle("booster_title", "blue");
    addRays(dialog.panel(), 0, iconY, 0.9f);
    for (const char* name : {"imgIcon", "imgIcon1"})
        addPicture(dialog.panel(), sheets::boosters, "boost_gift.png", 0, iconY).member(name, ofRoot);
    addGroup(dialog.panel(), 0, iconY)
        .member("boostNd", ofRoot)
        .set("scale", scaled(1))
        .animate(in, "scale", popIn(0.25f, 0.5f));
    addNote(dialog.panel(), "booster_hint", -100, 0.65f);
    dialog.addTextButton("btnOk", "orange", "btn_ok", -205);
}

/// The game flies this to its place, slowly at first.
SceneBuilder flyIn() {
    constexpr float seconds = 1.5f;
    constexpr float shrink = 0.5f;
    SceneBuilder scene;
    const SceneSequence init = scene.sequence("init", seconds);
    const SceneNode root = pointRoot(scene, "IG_BoostCandyEfx");
    addPicture(root, sheets::effects, "efx_halo.png", 0, 0, 0)
        .animate(init, "scale", popIn(0, 0.4f, 3) + change(seconds - shrink, shrink, scaled(3), scaled(0)))
        .animate(init, "rotation", change(0, seconds, degrees(0), degrees(90)));
    addGroup(root)
        .member("boostOutNd", ofRoot)
        .set("scale", scaled(0))
        .animate(init, "scale",
                 popIn(0, 0.4f, 1.1f) +
                     change(seconds - shrink, shrink, scaled(1.1f), scaled(0.45f), EasingType::SineIn));
    return scene;
}

Scenes boosterBar() {
    Scenes scenes;
    scenes.emplace("IG_GameTools", bar());
    scenes.emplace("boost_wrapped_gift", wrappedGift());
    scenes.emplace("IG_BoostOutShow", flyIn());
    addGiftDialog(scenes);
    return scenes;
}

const SceneSource source(boosterBar);

}  // namespace

}  // namespace content
