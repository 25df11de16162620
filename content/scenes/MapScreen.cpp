#include "content/scenes/Scenes.h"
#include "engine/ui/Control.h"

namespace content {

namespace {

constexpr float mapWidth = 768;
/// How far the widgets are from the top of the safe area.
constexpr float widgetDrop = 72;

SceneNode addMapPicture(const SceneNode& parent, const std::string& name, float x = 0, float y = 0,
                        float scale = half) {
    return addPicture(parent, sheets::loading, "map_" + name + ".png", x, y, scale);
}

// ---- A level's button

/// The middle of the button's face, where the map writes the level's number.
constexpr Point face{5, 29};
/// The loading screen is still leaving for this long after the map has appeared.
constexpr float curtain = 0.35f;

/// The parts of a button. Each is hidden unless a timeline shows it, so a timeline sets the whole look.
struct ButtonParts {
    SceneNode halo;
    SceneNode body;
    SceneNode locked;
    SceneNode passed;
    SceneNode current;
    SceneNode padlock;
    SceneNode outGift;
    SceneNode inGift;
    std::vector<SceneNode> stars;
};

void show(const SceneSequence& timeline, std::initializer_list<SceneNode> parts) {
    for (const SceneNode& part : parts)
        part.animate(timeline, "visible", hold(check(true)));
}

ButtonParts addButtonParts(const SceneNode& root) {
    const auto hidden = [](const SceneNode& node) { return node.set("visible", check(false)); };
    const SceneNode halo =
        hidden(addMapPicture(root, "halo", face.x, face.y - 6, 1).set("opacity", byte(255)));
    const SceneNode body = addGroup(root, face.x, face.y).set("scale", scaled(1));
    constexpr float drop = -11;
    ButtonParts parts{
        halo,
        body,
        hidden(addMapPicture(body, "button_locked", 0, drop)),
        hidden(addMapPicture(body, "button_passed", 0, drop)).member("imgLevelOpen", ofRoot),
        hidden(addMapPicture(body, "button_current", 0, drop)).member("imgLevelNow", ofRoot),
        hidden(addMapPicture(body, "padlock").set("rotation", degrees(0)).set("opacity", byte(255))),
        hidden(addMapPicture(body, "gift_out", 0, 16).set("rotation", degrees(0))),
        hidden(addMapPicture(body, "gift_in", 0, 16).set("rotation", degrees(0))),
        {}};
    for (const Point place : {Point{-36, -36}, Point{0, -46}, Point{36, -36}}) {
        const std::string name = "sp_star" + std::to_string(parts.stars.size() + 1);
        parts.stars.push_back(addMapPicture(body, "star", place.x, place.y)
                                  .set("rotation", degrees(-place.x / 2))
                                  .member(name, ofRoot));
    }
    return parts;
}

/// The number is already written on the button, so the padlock springs off at once.
void addUnlocking(SceneBuilder& scene, const ButtonParts& parts, const std::string& name) {
    const SceneSequence unlock = scene.sequence(name, 1);
    show(unlock, {parts.locked, parts.padlock});
    parts.padlock
        .animate(unlock, "position",
                 change(0.1f, 0.7f, position(0, 0), position(30, 110), EasingType::SineOut))
        .animate(unlock, "rotation", change(0.1f, 0.8f, degrees(0), degrees(50)))
        .animate(unlock, "opacity", fadeOut(0.6f, 0.3f));
}

/// Adds the three changes that follow a won level. They look the same for every kind of level, because a page
/// that scrolls into view plays only the timelines without a suffix.
void addButtonChanges(SceneBuilder& scene, const ButtonParts& parts, const std::string& suffix,
                      const SceneSequence& now) {
    const SceneSequence pass = scene.sequence("pass" + suffix, 1.3f);
    show(pass, {parts.passed});
    parts.body.animate(pass, "scale", pulse(curtain, 0.3f, 1.15f));
    float start = curtain;
    for (const SceneNode& star : parts.stars)
        star.animate(pass, "scale", popIn(start += 0.18f, 0.35f, half));

    addUnlocking(scene, parts, "unlock" + suffix);

    const SceneSequence arrive = scene.sequence("now" + suffix, 0.3f).then(now);
    show(arrive, {parts.current});
    parts.body.animate(arrive, "scale", pulse(0, 0.3f, 1.2f));
}

SceneBuilder levelButton() {
    SceneBuilder scene;
    const ButtonParts parts = addButtonParts(pointRoot(scene, "IG_LevelNormal"));
    show(scene.sequence("pass", 0), {parts.passed});
    show(scene.sequence("unlock", 0), {parts.locked, parts.padlock});

    constexpr float beat = 1.4f;
    const SceneSequence now = addLoop(scene, "now", beat);
    show(now, {parts.current, parts.halo});
    parts.halo.animate(now, "scale", change(0, beat, scaled(0.6f), scaled(1.15f), EasingType::SineOut))
        .animate(now, "opacity", fadeOut(0.4f, beat - 0.4f));

    for (const auto& [name, gift] : {std::pair{"boostout", parts.outGift}, {"boostin_1", parts.inGift}}) {
        const SceneSequence waiting = addLoop(scene, name, beat);
        show(waiting, {parts.locked, gift});
        gift.animate(waiting, "rotation", swing(beat, 1, degrees(-7), degrees(7)));
    }
    for (const char* suffix : {"_normal", "_filbert", "_monster"})
        addButtonChanges(scene, parts, suffix, now);
    // The level then waits for the power screen.
    addUnlocking(scene, parts, "unlock_flower");
    return scene;
}

// ---- The map

/// The jelly stands on the far edge of a button, where it leaves the number free.
SceneBuilder hero() {
    SceneBuilder scene;
    const SceneSequence idle = addLoop(scene, "huxi", 6.4f);
    const SceneSequence move = scene.sequence("move", 1.9f);
    scene.autoPlay(idle);
    // The map moves the hero from 0.8 s to 1.6 s, which the jump in the air has to match.
    const SceneNode figure = addGroup(pointRoot(scene), 3, 56);
    figure.animate(move, "position",
                   change(0.8f, 0.4f, position(3, 56), position(3, 110), EasingType::SineOut) +
                       change(1.2f, 0.4f, position(3, 110), position(3, 56), EasingType::SineIn));
    addSkeleton(figure, "jelly", 0, 0, 0.6f)
        .animate(idle, "frame", {{0, skelFrame("idle", 0, true)}, {4.8f, skelFrame("wave")}})
        .animate(move, "frame", {{0, skelFrame("idle", 0, true)}, {0.7f, skelFrame("jump")}});
    return scene;
}

/// The origin is where the map ends. The last page may end up to 122 points below it, and a drag or the last
/// level can show half a screen above it.
SceneBuilder lock() {
    constexpr float width = 660;
    const SceneValue sky = color3(215, 155, 255);
    SceneBuilder scene;
    const SceneNode root = pointRoot(scene).set("anchorPoint", point(0, 0));
    // The clouds fade into the sky.
    float bottom = 130;
    for (const auto& [height, below] : {std::pair{280.0f, color3(255, 255, 255)}, {1200.0f, sky}}) {
        root.child("CCLayerGradient")
            .set("contentSize", size(width, height))
            .set("position", position(-width / 2, bottom))
            .set("startColor", sky)
            .set("endColor", below)
            .set("startOpacity", byte(255))
            .set("endOpacity", byte(255));
        bottom += height - 1;
    }
    addMapPicture(root, "clouds", 0, -17, 1);
    addMapPicture(root, "lock_glow", 0, -66, 1).member("sp_maplock2", ofRoot);
    addMapPicture(root, "lock", 0, -66).member("sp_maplock", ofRoot);
    return scene;
}

SceneBuilder map() {
    SceneBuilder scene;
    const SceneNode root = scene.root("LyMap")
                               .set("contentSize", size(mapWidth, 100, SizeUnit::Points, SizeUnit::Percent))
                               .set("ignoreAnchorPointForPosition", check(false))
                               .set("anchorPoint", point(0.5f, 0));
    const SceneNode scrolling = addGroup(root).member("ndEfx", ofRoot);
    scrolling.child("CCLayer").member("lbNumStringLayer", ofRoot);
    addScene(scrolling, "maplock", "map_lock", mapWidth / 2, 0);
    addScene(scrolling, "eleHero", "map_hero");
    return scene;
}

// ---- The widgets

SceneBuilder lives() {
    SceneBuilder scene;
    const SceneNode root = pointRoot(scene, "IG_MapHeart");
    root.child("CCControlButton")
        .member("btnLifeShop", ofRoot)
        .set("preferedSize", size(270, 90))
        .set("zoomOnTouchDown", check(false))
        .set("ccControl", blockControl("onLifeShop", ofRoot, engine::ControlEvent::touchUpInside));
    addMapPicture(root, "pill", 0, 0);
    addText(root, textFont, "00:00", 14, 3, 0.6f).member("lbLifeCD", ofRoot);
    addMapPicture(root, "plus", 104, -1).member("imgPlus", ofRoot);
    // A sprite's children are placed in its pixels.
    const SceneNode full = addMapPicture(root, "pill_full", 0, 0).member("imgPlusFull", ofRoot);
    addPhrase(full, textFont, "lives_full", 0, 0, 1.3f, 224).set("position", position(252, 70));
    addMapPicture(root, "heart", -92, 0).member("sp_lbBg", ofRoot);
    addText(root, titleFont, "5", -92, 5, 0.56f).member("lbLife", ofRoot);
    return scene;
}

SceneBuilder roundButton(const std::string& picture, const std::string& caption = "") {
    SceneBuilder scene;
    const SceneNode button = addButton(pointRoot(scene, "QCoreBtn"), 96, 96);
    addMapPicture(button, picture);
    if (!caption.empty())
        addPhrase(button, textFont, caption, 0, -44, 0.46f, 116);
    return scene;
}

SceneValue fromTop(PositionReferenceCorner corner, float x, float y = widgetDrop) {
    return position(x, y, corner);
}

SceneBuilder screen() {
    using Corner = PositionReferenceCorner;
    SceneBuilder scene;
    const SceneNode root = screenRoot(scene, "WylMapLayer");
    addScene(root, "lyMap", "lyMap").set("position", percentOfParent(50, 0));
    const SceneNode widgets = addSafeArea(root);
    addScene(widgets, "IG_MapHeart", "IG_MapHeart").set("position", fromTop(Corner::TopLeft, 156));
    addScene(widgets, "IG_MapPower", "IG_MapPower").set("position", fromTop(Corner::TopLeft, 336));
    addScene(widgets, "btnSetting", "map_btn_settings").set("position", fromTop(Corner::TopRight, 62));
    addScene(widgets, "IG_UpdateVersion", "map_btn_update")
        .set("position", fromTop(Corner::TopRight, 62, 172));
    addScene(widgets, "torvexAds", "TorvexMapIconAdLayer").set("position", fromTop(Corner::TopLeft, 16, 250));
    return scene;
}

Scenes mapScreen() {
    Scenes scenes;
    scenes.emplace("wylMapLayer", screen());
    scenes.emplace("lyMap", map());
    scenes.emplace("map_hero", hero());
    scenes.emplace("map_lock", lock());
    scenes.emplace("IG_LevelNormal", levelButton());
    scenes.emplace("IG_MapHeart", lives());
    scenes.emplace("map_btn_settings", roundButton("settings"));
    scenes.emplace("map_btn_update", roundButton("update", "btn_update"));
    return scenes;
}

const SceneSource source(mapScreen);

}  // namespace

}  // namespace content
