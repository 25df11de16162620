/*
 * Builds the settings dialogs of the map and of a level, the give-up, rating and exit dialogs, and
 * two small scenes that some of them embed. Each dialog function makes a DialogFrame on the same
 * map of scenes and then hangs its title, buttons and pictures on it. The switch and the heart are
 * embedded by name, so the names passed to addScene must stay equal to the keys that settings()
 * uses. The source object at the end hands settings() to the build.
 */
#include "content/scenes/DialogFrame.h"

// The settings of the map and of a level, and the dialogs that they lead to.
namespace content {

namespace {

/// The scale of a button that is less important than the others.
constexpr float minor = 0.85f;

// ---- The switches

SceneBuilder audioSwitch() {
    constexpr float pressed = 0.88f;
    constexpr float seconds = 0.25f;
    SceneBuilder scene;
    const SceneNode button = addButton(pointRoot(scene, "MySwitchBtn"), 150, 150).set("scale", scaled(1));
    // The parts start hidden. The timelines below make a knob and a symbol visible but never hide
    // the other ones, so this value is what keeps those out of sight.
    const auto addPart = [&](const std::string& frame, float y) {
        return addPicture(button, sheets::common, "common_" + frame + ".png", 0, y, half)
            .set("visible", check(false));
    };
    const SceneNode lit = addPart("knob_green", 0), dull = addPart("knob_silver", 0);
    const SceneNode note = addPart("symbol_music", 3), speaker = addPart("symbol_sound", 3);
    const SceneNode slash = addPart("symbol_off", 3);

    const Keyframes shown = hold(check(true));
    // This starts at the scale where the tap ends: a tap goes from 1 to 0.88 in 0.08 seconds, and
    // the release goes from 0.88 back to 1.
    const Keyframes springBack = change(0, seconds, scaled(pressed), scaled(1), EasingType::BackOut);
    // Two settings, two states and four timelines make 16 sequences. For music that is off they
    // are "init_music_off", "tap_music_off", "release_music_off" and "music off", the last one
    // with a space instead of the underscore.
    for (const std::string setting : {"music", "sound"}) {
        for (const std::string state : {"on", "off"}) {
            const std::string suffix = setting + "_" + state;
            const std::pair<std::string, Keyframes> timelines[] = {
                {"init_" + suffix, hold(scaled(1))},
                {"tap_" + suffix, change(0, 0.08f, scaled(1), scaled(pressed))},
                {"release_" + suffix, springBack},
                {setting + " " + state, springBack}};
            for (const auto& [name, scale] : timelines) {
                const SceneSequence timeline = scene.sequence(name, seconds);
                button.animate(timeline, "scale", scale);
                (setting == "music" ? note : speaker).animate(timeline, "visible", shown);
                (state == "on" ? lit : dull).animate(timeline, "visible", shown);
                // Unlike the knobs and symbols, the slash gets a key in both states, so "off"
                // shows it and "on" hides it.
                slash.animate(timeline, "visible", hold(check(state == "off")));
            }
        }
    }
    return scene;
}

// Both switches are instances of one scene that has the timelines of both settings. What an
// instance shows depends on the timeline that is played on it, not on anything set here.
void addSwitch(const DialogFrame& dialog, const std::string& member, const std::string& words, float x,
               float y) {
    const SceneNode column = addGroup(dialog.panel(), x, y);
    addScene(column, member, "btnMusicAndSound", 0, 20);
    addNote(column, words, -76, 0.7f, 210);
}

/// Adds what both settings dialogs have, with the switches around `y`.
void addSettings(const DialogFrame& dialog, const std::string& title, float y) {
    dialog.addMotion();
    dialog.addTitle(title, "blue");
    dialog.addCloseButton("btnClose");
    dialog.addWell(y, 240);
    addSwitch(dialog, "btnSwitchMusic", "music", -110, y);
    addSwitch(dialog, "btnSwitchSound", "sound", 110, y);
}

void addMapSettings(Scenes& scenes) {
    const DialogFrame dialog(scenes, "lySettingsOut", "LySettingsOut", 660);
    addSettings(dialog, "settings_title", 125);
    dialog.addTextButton("btnMark", "green", "btn_rate_us", -85);
    dialog.addTextButton("btnExit", "pink", "btn_exit", -215);
    // Few players get this button, so it hangs under the panel, where it leaves no gap.
    dialog.addTextButton("btnPrivate", "blue", "btn_privacy", -395).set("scale", scaled(0.75f));
}

void addLevelSettings(Scenes& scenes) {
    const DialogFrame dialog(scenes, "lySettings", "LySettings", 660);
    addSettings(dialog, "pause_title", 125);
    dialog.addTextButton("btnRetry", "green", "btn_restart", -85);
    dialog.addTextButton("btnBackToMap", "pink", "btn_quit", -215);
}

// ---- Giving up

SceneBuilder heart() {
    // The moment, in seconds, at which the whole heart gives way to its halves. The timing of the
    // breaking is derived from it.
    constexpr float snap = 0.8f;
    constexpr float scale = 0.43f;
    SceneBuilder scene;
    const SceneSequence whole = scene.sequence("whole", 0);
    // This sequence has no keys, because the values set on the nodes already are the broken state:
    // the halves are tilted and the whole heart is transparent.
    scene.sequence("broken", 0);
    const SceneSequence breaking = scene.sequence("wholeToBroken", snap + 0.4f);
    const SceneNode root = pointRoot(scene);
    for (const auto& [part, side] : {std::pair("left", -1.0f), std::pair("right", 1.0f)}) {
        // The left half leans by -7 degrees and the right one by 7. Both turn around the middle of
        // their lower edge, so they part at the top and stay together at the tip.
        const SceneValue apart = degrees(7 * side);
        addPicture(root, sheets::common, std::string("dialog_heart_") + part + ".png", 0, -38, scale * 0.9f)
            .set("anchorPoint", point(0.5f, 0))
            .set("rotation", apart)
            .animate(whole, "rotation", hold(degrees(0)))
            .animate(breaking, "rotation", change(snap, 0.4f, degrees(0), apart, EasingType::BackOut));
    }
    // The whole heart is added after the halves and covers them until it fades. While breaking, it
    // wobbles for 0.8 seconds and grows from 0.3 to 1.0 seconds, from 0.43 to 0.645. The fade runs
    // from 0.8 to 1.0, so growth and fade end together, while the halves spring apart until 1.2.
    addPicture(root, sheets::common, "dialog_heart.png", 0, 0, scale)
        .set("opacity", byte(0))
        .set("rotation", degrees(0))
        .animate(whole, "opacity", hold(byte(255)))
        .animate(breaking, "opacity", fadeOut(snap, 0.2f))
        .animate(breaking, "rotation", swing(snap, 6, degrees(0), degrees(8)))
        .animate(breaking, "scale",
                 change(0.3f, snap - 0.1f, scaled(scale), scaled(1.5f * scale), EasingType::CubicIn));
    return scene;
}

void addConfirmation(Scenes& scenes) {
    const DialogFrame dialog(scenes, "lyConfirm", "LyConfirm", 620);
    dialog.addMotion();
    dialog.addTitle("give_up_title");
    dialog.addWell(150, 140);
    // The hearts are centred on the panel, at x = -178, -89, 0, 89 and 178, as members "heart1" to
    // "heart5".
    for (int i = 0; i < 5; i++)
        addScene(dialog.panel(), "heart" + std::to_string(i + 1), "confirm_heart",
                 89 * static_cast<float>(i - 2), 148);
    addNote(dialog.panel(), "lose_life", 38, 0.8f);
    dialog.addTextButton("btnCancel", "green", "btn_keep_playing", -70, 420);
    dialog.addTextButton("btnOk", "pink", "btn_give_up", -200).set("scale", scaled(minor));
}

// ---- Rating and leaving

void addRating(Scenes& scenes) {
    const DialogFrame dialog(scenes, "lyMark", "LyMark", 680);
    // The stars put their keys on this sequence, so it must last until the last one has popped in.
    // That one starts at 0.5 + 0.1 * 2 = 0.7 and ends at 1.05 seconds, within the 1.2.
    const SceneSequence in = dialog.addEntrance("in", 1.2f);
    dialog.scene().autoPlay(in);
    dialog.addExit();
    dialog.addTitle("rate_title");
    dialog.addCloseButton("btnClose");
    for (int i = 0; i < 5; i++) {
        // The offset runs from -2 to 2 and shapes an arc: the middle star is at height 205, its
        // neighbours are at 198 and tilted by 9 degrees, and the outer ones are at 177 and tilted
        // by 18. It also delays the stars from left to right.
        const auto offset = static_cast<float>(i - 2);
        addPicture(dialog.panel(), sheets::common, "dialog_star_on.png", 94 * offset,
                   205 - 7 * offset * offset, 0.28f)
            .set("rotation", degrees(9 * offset))
            .animate(in, "scale", popIn(0.5f + 0.1f * offset, 0.35f, 0.28f));
    }
    addParagraph(dialog.panel(), noteFont, "rate_content", 0, 45, 0.75f, 460).member("lbStr", ofRoot);
    dialog.addTextButton("btnUp", "green", "btn_love_it", -100, 420);
    dialog.addTextButton("btnDown", "blue", "btn_like_it", -230, 420).set("scale", scaled(minor));
}

void addExitQuestion(Scenes& scenes) {
    const DialogFrame dialog(scenes, "lyExitGame", "LyExitGame", 740);
    dialog.addMotion();
    dialog.addTitle("exit_title");
    dialog.addCloseButton("btnCloseX");
    addPicture(dialog.panel(), sheets::common, "dialog_sad_jelly.png", 0, 160, half);
    addNote(dialog.panel(), "exit_note", -10, 0.8f);
    dialog.addTextButton("btnClose", "green", "btn_stay", -125);
    dialog.addTextButton("btnConfirm", "pink", "btn_exit", -255).set("scale", scaled(minor));
}

// emplace keeps an entry that exists already, so a scene added under a name that is taken would be
// dropped without a message.
Scenes settings() {
    Scenes scenes;
    addMapSettings(scenes);
    addLevelSettings(scenes);
    addConfirmation(scenes);
    addRating(scenes);
    addExitQuestion(scenes);
    scenes.emplace("btnMusicAndSound", audioSwitch());
    scenes.emplace("confirm_heart", heart());
    return scenes;
}

// The constructor runs before main and puts settings() on the list that the build goes through.
// Nothing else refers to the function.
const SceneSource source(settings);

}  // namespace

}  // namespace content
