// The pieces and tiles that are scenes, and what decorates the other pieces.

#include <bitset>

#include "content/scenes/Bursts.h"

namespace content {

namespace {

/// The scale at which a frame of 120 pixels fills a cell.
constexpr float cellScale = 0.75f;
constexpr float halfCell = 45;

/// Returns a root that fades with the piece or tile that holds it.
SceneNode fadingRoot(SceneBuilder& scene) {
    return pointRoot(scene).set("cascadeOpacityEnabled", check(true));
}

/// Adds a frame that fills a cell, and returns the group around it, whose scale at rest is 1.
SceneNode addFace(const SceneNode& parent, const std::string& frame) {
    const SceneNode face = addGroup(parent).set("scale", scaled(1)).set("rotation", degrees(0));
    addPicture(face, sheets::candies, frame, 0, 0, cellScale);
    return face;
}

/// For "scale": squashes by `amount` and wobbles back.
Keyframes jiggle(float start, float amount) {
    const SceneValue squashed = scaleLock(1 + amount, 1 - amount);
    return change(start, 0.07f, scaled(1), squashed, EasingType::SineOut) +
           change(start + 0.08f, 0.5f, squashed, scaled(1), {EasingType::ElasticOut, 0.4f});
}

/// For "rotation": swings to both sides, less and less, within 0.4 seconds.
Keyframes wiggle(float start, float angle) {
    Keyframes keyframes = hold(degrees(0));
    for (const float share : {0.0f, 1.0f, -0.8f, 0.5f, -0.25f, 0.0f}) {
        if (start > 0)
            keyframes.push_back({start, degrees(angle * share), EasingType::SineInOut});
        start += 0.08f;
    }
    return keyframes;
}

/// For "rotation": one whole turn.
Keyframes spin(float duration) {
    return change(0, duration, degrees(0), degrees(360));
}

/// Adds a sparkle that shows for half a second of the timeline.
void addTwinkle(const SceneNode& parent, const SceneSequence& timeline, float x, float y, float start) {
    addPicture(parent, sheets::candies, "piece_glint.png", x, y, 0)
        .animate(timeline, "scale", pulse(start, 0.5f, cellScale, 0))
        .animate(timeline, "rotation", change(start, 0.5f, degrees(-45), degrees(45)));
}

/// Adds the timeline "tap", after which the piece returns to `idle`.
void addTap(SceneBuilder& scene, const SceneNode& face, const SceneSequence& idle) {
    const SceneSequence tap = scene.sequence("tap", 0.6f).then(idle);
    face.animate(tap, "scale", jiggle(0, 0.14f)).animate(tap, "rotation", wiggle(0, 8));
}

// ---- Pieces

/// A piece that twinkles at (x, y) every few seconds, in the timeline `idleName`.
SceneBuilder stillPiece(const std::string& frame, const std::string& idleName, float x, float y) {
    SceneBuilder scene;
    const SceneSequence idle = addLoop(scene, idleName, 4.5f);
    const SceneNode face = addFace(fadingRoot(scene), frame);
    addTwinkle(face, idle, x, y, 3);
    addTap(scene, face, idle);
    scene.autoPlay(idle);
    return scene;
}

/// A hat wobbles as it appears, which is also when it has lost a layer.
SceneBuilder hat(int layers) {
    SceneBuilder scene;
    const SceneSequence appear = scene.sequence("init", 0.6f);
    addFace(fadingRoot(scene), "piece_hat_" + std::to_string(layers) + ".png")
        .animate(appear, "scale", jiggle(0, 0.18f));
    scene.autoPlay(appear);
    return scene;
}

SceneBuilder leaf(int layers) {
    SceneBuilder scene;
    const SceneNode face = addFace(fadingRoot(scene), "piece_leaf_" + std::to_string(layers) + ".png");
    // The three idles differ in length, so that a bed of leaves does not sway in step.
    for (int i = 1; i <= 3; i++) {
        const float seconds = 2.6f + 0.7f * static_cast<float>(i);
        const SceneSequence idle = addLoop(scene, "init_" + std::to_string(i), seconds);
        face.animate(idle, "rotation", swing(seconds, 1, degrees(0), degrees(i == 2 ? -5 : 5)))
            .animate(idle, "scale", swing(seconds, 2, scaled(1), scaled(0.96f)));
        if (i == 1)
            addTap(scene, face, idle);
    }
    return scene;
}

SceneBuilder doughnutMaker() {
    SceneBuilder scene;
    const SceneSequence bake = scene.sequence("efx", 0.6f);
    const SceneSequence finish = scene.sequence("finish", 0.6f);
    const SceneNode face = addFace(fadingRoot(scene), "piece_maker.png")
                               .animate(bake, "scale", jiggle(0, 0.22f))
                               .animate(finish, "scale", jiggle(0, 0.1f));
    addPicture(face, sheets::candies, "piece_maker_shut.png", 0, 0, cellScale)
        .set("opacity", byte(0))
        .animate(finish, "opacity", fadeIn(0, 0.25f));
    addPicture(face, sheets::effects, "burst_puff_white.png", 0, 0, 0)
        .animate(bake, "position", change(0, 0.5f, position(0, 40), position(0, 80), EasingType::SineOut))
        .animate(bake, "scale", pulse(0, 0.5f, 0.55f, 0));
    return scene;
}

/// The game shows a clock at `cellScale`.
SceneBuilder clock(int colour) {
    SceneBuilder scene;
    const SceneSequence reduce = scene.sequence("reduce", 0.45f);
    const SceneSequence end = scene.sequence("end", 0.45f);
    const SceneNode root = fadingRoot(scene);
    addPicture(root, sheets::candies, "candy_12_" + std::to_string(colour) + ".png")
        .member("clockSp", ofRoot)
        .animate(reduce, "rotation", wiggle(0, 14))
        .animate(end, "rotation", wiggle(0, 30));
    addText(root, titleFont, "+8", 24, -34, 0.66f)
        .member("_lbCloNum", ofRoot)
        .animate(reduce, "scale", pulse(0, 0.4f, 1, 0.66f));
    return scene;
}

/// Adds golden rays that turn once in the timeline.
SceneNode addHalo(const SceneNode& parent, const SceneSequence& timeline, float seconds, float scale) {
    return addPicture(parent, sheets::effects, "efx_halo.png", 0, 0, scale)
        .animate(timeline, "rotation", spin(seconds));
}

/// A clock's moves, on their way to the counter.
SceneBuilder bonusMoves() {
    SceneBuilder scene;
    const SceneSequence fly = scene.sequence("init", 1);
    const SceneNode group =
        addGroup(pointRoot(scene)).animate(fly, "scale", popIn(0, 0.25f) + popOut(0.85f, 0.15f));
    addHalo(group, fly, 3, 0.9f);
    addText(group, titleFont, "+8", 0, 0, 0.9f).member("_lbNum", ofRoot);
    scene.autoPlay(fly);
    return scene;
}

/// A monster's count of lives: in the corner of a small one, or at the foot of a big one.
SceneBuilder monsterLives() {
    struct Counter {
        std::string name;
        float x, y, scale;
    };
    SceneBuilder scene;
    const SceneNode root = fadingRoot(scene);
    for (const auto& [name, x, y, scale] : {Counter{"small", 2, -35, 0.85f}, Counter{"big", 0, -72, 1.25f}}) {
        const SceneSequence rest = scene.sequence(name, 0.1f);
        const SceneSequence beat = scene.sequence("beat_" + name, 0.2f);
        const SceneNode plate = addGroup(root, x, y)
                                    .set("scale", scaled(0))
                                    .animate(rest, "scale", hold(scaled(scale)))
                                    .animate(beat, "scale", pulse(0, 0.2f, scale * 1.3f, scale));
        addPicture(plate, sheets::candies, "piece_lives.png", 0, 0, cellScale);
        addText(plate, titleFont, "0", 12, 0, 0.36f).member(name, ofRoot);
    }
    return scene;
}

// ---- Around candies and special pieces

/// The game puts a piece that is about to be cleared into the node `member`, where it trembles.
SceneBuilder trembling(const std::string& timeline, const std::string& member) {
    constexpr float seconds = 0.36f;
    SceneBuilder scene;
    const SceneSequence tremble = addLoop(scene, timeline, seconds);
    addGroup(fadingRoot(scene))
        .member(member, ofRoot)
        .animate(tremble, "rotation", swing(seconds, 3, degrees(-6), degrees(6)))
        .animate(tremble, "position", swing(seconds, 4, position(-2, 1), position(2, -1)))
        .animate(tremble, "scale", swing(seconds, 1, scaled(1), scaled(1.1f)));
    return scene;
}

/// The rings that a waiting special piece sends out, stretched in the direction in which it will fire.
SceneBuilder charging(float width, float height) {
    constexpr float seconds = 0.45f;
    SceneBuilder scene;
    const SceneSequence wait = addLoop(scene, "wait_for_dead", seconds);
    addPicture(pointRoot(scene), sheets::effects, "burst_ring_gold.png", 0, 0, 0)
        .animate(wait, "scale",
                 change(0, seconds, scaled(0.6f), scaleLock(width, height), EasingType::SineOut))
        .animate(wait, "opacity", fadeOut(0.15f, 0.3f));
    return scene;
}

/// The light under special pieces that touch.
SceneBuilder connectGlow() {
    constexpr float seconds = 6;
    SceneBuilder scene;
    const SceneSequence glow = addLoop(scene, "init", seconds);
    addHalo(pointRoot(scene), glow, seconds, 0.9f)
        .animate(glow, "scale", swing(seconds, 6, scaled(0.85f), scaled(1)));
    scene.autoPlay(glow);
    return scene;
}

SceneBuilder connectSparkles() {
    SceneBuilder scene;
    const SceneSequence sparkle = addLoop(scene, "init", 1.45f);
    const SceneNode root = pointRoot(scene);
    addTwinkle(root, sparkle, -36, 34, 0);
    addTwinkle(root, sparkle, 38, -30, 0.3f);
    addTwinkle(root, sparkle, 34, 38, 0.6f);
    addTwinkle(root, sparkle, -38, -36, 0.9f);
    scene.autoPlay(sparkle);
    return scene;
}

// ---- Tiles

/// One end of a portal, at the height `y` in its cell. Each timeline gives it the look of another pair.
SceneBuilder portal(float y) {
    constexpr int colours = 6;
    constexpr float seconds = 1.6f;
    const std::string pairs = "0123456789ABCDE";
    const auto frameOf = [](size_t pair) {
        return "tile_portal_" + std::to_string(pair % colours + 1) + "_" +
               std::to_string(pair / colours + 1) + ".png";
    };
    SceneBuilder scene;
    const SceneNode ring = addPicture(fadingRoot(scene), sheets::candies, frameOf(0), 0, y, cellScale);
    for (size_t pair = 0; pair < pairs.size(); pair++) {
        const SceneSequence look = addLoop(scene, std::string("init_") + pairs[pair], seconds);
        ring.animate(look, "displayFrame", hold(spriteFrame(frameOf(pair), sheets::candies)))
            .animate(look, "scale", swing(seconds, 1, scaled(cellScale), scaleLock(0.78f, 0.82f)));
    }
    return scene;
}

/// Arrows that sink from the height `y`, into a portal or out of it.
SceneBuilder portalFlow(float y) {
    constexpr float seconds = 1.1f;
    SceneBuilder scene;
    const SceneSequence flow = addLoop(scene, "init_0", seconds);
    const SceneNode arrows =
        addGroup(fadingRoot(scene))
            .animate(flow, "position", change(0, seconds, position(0, y), position(0, y - 26)))
            .animate(flow, "opacity", swing(seconds, 1, byte(0), byte(255)));
    for (const float x : {-30.0f, 30.0f})
        addPicture(arrows, sheets::candies, "tile_portal_arrow.png", x, 0, cellScale);
    return scene;
}

/// Paper looks like a soap bubble. In the top row it is taller, to reach into the floor's lip.
SceneBuilder paper() {
    SceneBuilder scene;
    const SceneNode stretched = addGroup(fadingRoot(scene)).set("scale", scaled(1));
    const SceneNode face = addFace(stretched, "tile_bubble.png");
    for (const std::string size : {"", " big"}) {
        const SceneSequence rest = scene.sequence("init" + size, 0.1f);
        const SceneSequence wobble = scene.sequence("efx" + size, 1.2f);
        face.animate(wobble, "scale", swing(1.2f, 2, scaled(1), scaleLock(1.04f, 0.95f)));
        if (size.empty())
            continue;
        for (const SceneSequence& timeline : {rest, wobble}) {
            stretched.animate(timeline, "scale", hold(scaleLock(1, 1.1f)))
                .animate(timeline, "position", hold(position(0, 4.5f)));
        }
    }
    return scene;
}

SceneBuilder puzzleSlot() {
    SceneBuilder scene;
    scene.sequence("init", 0.1f);
    const SceneSequence filled = scene.sequence("init copy", 0.3f);
    const SceneSequence out = scene.sequence("out", 0.6f);
    const SceneNode root = fadingRoot(scene);
    addPicture(root, sheets::candies, "tile_puzzle_slot.png", 0, 0, cellScale)
        .set("opacity", byte(255))
        .animate(out, "opacity", hold(byte(0)));
    addPicture(root, sheets::candies, "tile_puzzle_seam.png", 0, halfCell, cellScale)
        .member("nd_line1", ofRoot);
    addPicture(root, sheets::candies, "tile_puzzle_seam.png", -halfCell, 0, cellScale)
        .set("rotation", degrees(90))
        .member("nd_line2", ofRoot);
    // The game fades nd_puzzle itself, so the timelines move its parent.
    const SceneNode part =
        addGroup(root)
            .set("scale", scaled(1))
            .animate(filled, "scale", change(0, 0.25f, scaled(0.88f), scaled(1), EasingType::BackOut))
            .animate(out, "scale", change(0, 0.6f, scaled(1), scaled(1.25f), EasingType::SineOut));
    addGroup(part).member("nd_puzzle", ofRoot);
    addFlash(root, filled, "mint");
    return scene;
}

/// A jigsaw part on its way to a slot, or its shadow. `sides` tells where the slot has neighbours.
SceneBuilder flyingPuzzle(const std::string& sides) {
    constexpr float riseSeconds = 0.2f;
    constexpr float flySeconds = 0.66f;
    constexpr float raised = cellScale * 1.15f;
    SceneBuilder scene;
    const SceneNode part =
        addPicture(fadingRoot(scene), sheets::candies, "tile_puzzle_" + sides + ".png", 0, 0, cellScale);
    for (const std::string suffix : {"", "_s"}) {
        const SceneSequence rise = scene.sequence("init" + suffix, riseSeconds);
        const SceneSequence fly = scene.sequence("fly" + suffix, flySeconds);
        part.animate(rise, "scale", change(0, riseSeconds, scaled(0.5f), scaled(raised), EasingType::BackOut))
            .animate(fly, "scale",
                     change(0, flySeconds, scaled(raised), scaled(cellScale), EasingType::CubicIn))
            .animate(fly, "rotation", change(0, flySeconds, degrees(0), degrees(360), EasingType::SineInOut));
        if (suffix.empty())
            continue;
        const SceneValue touching = position(0, 0), apart = position(12, -22);
        part.animate(rise, "position", change(0, riseSeconds, touching, apart))
            .animate(fly, "position", change(0, flySeconds, apart, touching, EasingType::CubicIn));
        for (const SceneSequence& timeline : {rise, fly})
            part.animate(timeline, "color", hold(color3(0, 0, 0)))
                .animate(timeline, "opacity", hold(byte(90)));
    }
    return scene;
}

void addPieces(Scenes& scenes) {
    const auto add = [&](const std::string& name, SceneBuilder scene) {
        scenes.emplace("Candy_Init_" + name, std::move(scene));
    };
    add("7_0", stillPiece("piece_doughnut.png", "init", -22, 24));
    for (const char* const name : {"10_7_1", "10_7_2"})
        add(name, stillPiece("piece_silver.png", "efx", -24, 24));
    add("Puzzle", stillPiece("piece_puzzle.png", "init", -24, 12));
    add("Monster", monsterLives());
    add("HVB", trembling("wait_for_dead", "spineNd"));
    add("2_OO", charging(1.4f, 0.6f));
    add("3_OO", charging(0.6f, 1.4f));
    add("5_OO", charging(1.15f, 1.15f));
    for (int colour = 1; colour <= 6; colour++) {
        const std::string number = std::to_string(colour);
        add("7_" + number, stillPiece("piece_jar_" + number + ".png", "init", -27, 14));
        add("12_" + number, clock(colour));
    }
    for (int layers = 1; layers <= 3; layers++)
        add("7_0_" + std::to_string(layers), hat(layers));
    for (int layers = 1; layers <= 2; layers++)
        add("46_0_" + std::to_string(layers), leaf(layers));
    // A maker's file is named after its interval.
    for (int interval = 2; interval <= 5; interval++)
        add("34_0_" + std::to_string(interval), doughnutMaker());
}

Scenes boardPieces() {
    Scenes scenes;
    addPieces(scenes);
    scenes.emplace("goal_candy_12", bonusMoves());
    scenes.emplace("efx_shake_Candy_1", trembling("init", "candyNd"));
    scenes.emplace("Spe_Efx_Layer", connectGlow());
    scenes.emplace("Spe_Efx_Layer_OO", connectSparkles());

    scenes.emplace("efx_portal_A", portal(-55));
    scenes.emplace("efx_portal_A_OO", portalFlow(-24));
    scenes.emplace("efx_portal_B", portal(58));
    scenes.emplace("efx_portal_B_OO", portalFlow(50));
    scenes.emplace("Tile_Init_Paper", paper());
    scenes.emplace("Tile_Init_Puzzle", puzzleSlot());
    for (unsigned sides = 0; sides < 16; sides++) {
        const std::string digits = std::bitset<4>(sides).to_string();
        scenes.emplace("Tile_Fly_Puzzle_" + digits, flyingPuzzle(digits));
    }
    return scenes;
}

const SceneSource source(boardPieces);

}  // namespace

}  // namespace content
