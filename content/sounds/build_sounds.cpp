#include <cstdio>
#include <functional>
#include <map>
#include <string>

#include "content/sounds/Synth.h"

namespace {

using content::Instrument;
using content::Recording;

const Instrument marimba{{{1, 1}, {3.9f, 0.22f}, {9.2f, 0.05f}}, 0.003f, 0.28f};
const Instrument musicBox{{{1, 1}, {2, 0.12f}, {5.4f, 0.1f}}, 0.002f, 0.5f};
const Instrument bass{{{1, 1}, {2, 0.35f}, {3, 0.08f}}, 0.012f, 0.4f};
const Instrument strings{{{1, 0.7f}, {1.004f, 0.7f}, {2.003f, 0.2f}, {3, 0.08f}}, 0.35f, 1};
const Instrument thud{{{1, 1}, {1.6f, 0.4f}}, 0.002f, 0.14f, -18};
const Instrument pop{{{1, 1}, {2, 0.2f}}, 0.002f, 0.035f, 14};

// A relaxed tune in F, sixteen bars of four beats, that loops seamlessly.
Recording titleMusic() {
    constexpr float beat = 0.56f;
    Recording music(64 * beat, true);
    music.play(strings,
               "f3+a3+c4 e3+g3+c4 d3+f3+a3 d3+f3+a#3 f3+a3+c4 e3+g3+c4 d3+f3+a#3 e3+g3+c4 "
               "d3+f3+a3 c3+e3+a3 d3+f3+a#3 f3+a3+c4 d3+f3+a3 c3+e3+a3 d3+g3+a#3 e3+g3+c4",
               4 * beat, 0.055f);
    music.play(bass,
               "f2 . c3 . c2 . g2 . d2 . a2 . a#2 . f2 . f2 . c3 . c2 . g2 . a#2 . f2 . c3 . c2 . "
               "d2 . a2 . a2 . e2 . a#2 . f2 . f2 . c3 . d2 . a2 . a2 . e2 . g2 . d2 . c2 . c3 .",
               beat, 0.2f);
    music.play(marimba,
               "a4 . c5 . f5 . c5 .  g4 . c5 . e5 . d5 c5  a4 . . d5 . . a4 .  f4 . a#4 . d5 . . . "
               "a4 . c5 . f5 . g5 .  e5 . c5 . g4 . c5 .  d5 . . c5 . . a#4 .  g4 . a4 . c5 . . . "
               "f5 . . e5 d5 . a4 .  c5 . . a#4 a4 . . .  a#4 . d5 . f5 . d5 .  c5 . . a4 . . f4 . "
               "f5 . . e5 d5 . a4 .  c5 . e5 . a5 . . .  g5 . f5 . d5 . a#4 .  c5 . d5 . e5 . . .",
               beat / 2, 0.19f, -0.25f);
    // The music box plays a counter-melody in the second half only.
    music.play(musicBox,
               "a5 . . . f5 . . .  e5 . . . c5 . . .  . . f5 . . . a#5 .  . . c6 . a5 . . . "
               "a5 . . . f5 . . .  . . c6 . . . e6 .  . . d6 . . . a#5 .  . . g5 . c6 . . .",
               beat / 2, 0.075f, 0.4f, 32 * beat);
    music.echo(beat * 0.75f, 0.22f);
    return music;
}

Recording buttonClick() {
    Recording sound(0.3f);
    sound.play(pop, "g4", 0, 0.4f);
    sound.play(marimba, "g5", 0, 0.08f, 0, 0.02f);
    return sound;
}

/// A short tune on the music box.
Recording chime(const std::string& notes, float step, float volume = 0.11f) {
    Recording sound(1.6f);
    sound.play(musicBox, notes, step, volume);
    sound.echo(0.11f, 0.25f);
    sound.fadeOut(0.4f);
    return sound;
}

/// The sound of a rocket flying across the board.
Recording rocket() {
    Recording sound(0.8f);
    sound.blow(0.7f, 300, 2600, 0.5f);
    sound.play(pop, "c4", 0, 0.3f);
    return sound;
}

Recording bomb(float volume) {
    Recording sound(1.2f);
    sound.play(thud, "g3", 0, volume);
    sound.blow(0.9f, 1400, 120, volume);
    sound.fadeOut(0.2f);
    return sound;
}

/// The chords of the combo sounds, which rise with each consecutive clear.
constexpr const char* comboNotes[] = {"f4+a4", "g4+a#4", "a4+c5", "a#4+d5", "c5+e5", "d5+f5", "f5+a5"};

using Recorder = std::function<Recording()>;

/// Returns the function that records each sound, keyed by file name without the extension.
std::map<std::string, Recorder> sounds() {
    std::map<std::string, Recorder> sounds = {
        {"sound_game_musicOut", titleMusic},
        {"sound_game_buttonclick", buttonClick},
        {"sound_game_collect", [] { return chime("c6", 0.1f, 0.16f); }},
        {"sound_game_collect_done", [] { return chime("c5 f5 a5 c6", 0.08f); }},
        {"sound_game_targetTip", [] { return chime("f5 c6", 0.14f); }},
        {"sound_bonustime", [] { return chime("c5+f5 c5+f5 f5+a5 a5+c6", 0.13f); }},
        {"sound_candy_merge_hor", [] { return chime("f5 a5", 0.07f); }},
        {"sound_candy_merge_ver", [] { return chime("a5 f5", 0.07f); }},
        {"sound_candy_merge_bomb", [] { return chime("f4+c5 f5", 0.09f); }},
        {"sound_candy_merge_rainbow", [] { return chime("f5 g5 a5 c6 d6 f6", 0.06f); }},
        {"sound_efx_rainbow_1", [] { return chime("c5 f5 a5 c6 f6 a6", 0.07f, 0.1f); }},
        {"sound_efx_rainbow_2", [] { return chime("a6 f6 c6 a5 f5 c5", 0.05f, 0.1f); }},
        {"sound_efx_rocket", rocket},
        {"sound_efx_bigcross", rocket},
        {"sound_efx_bomb", [] { return bomb(0.28f); }},
        {"sound_efx_bigbomb", [] { return bomb(0.4f); }},
        {"sound_efx_killall", [] { return bomb(0.4f); }},
        {"sound_die_candy_normal",
         [] {
             Recording sound(0.3f);
             sound.play(pop, "c5 f5", 0.03f, 0.3f);
             return sound;
         }},
        {"sound_play_moveWrong",
         [] {
             Recording sound(0.9f);
             sound.play(marimba, "a3 f3", 0.1f, 0.2f);
             sound.fadeOut(0.2f);
             return sound;
         }},
    };
    for (int i = 0; i < 7; i++) {
        const std::string notes = comboNotes[i];
        sounds["sound_play_combo" + std::to_string(i + 1)] = [=] { return chime(notes, 0); };
    }
    return sounds;
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 2) {
        std::fputs("usage: build_sounds FOLDER\n", stderr);
        return 2;
    }
    for (const auto& [name, record] : sounds()) {
        const std::string path = std::string(arguments[1]) + "/" + name + ".ogg";
        if (!record().save(path)) {
            std::fprintf(stderr, "%s cannot be written\n", path.c_str());
            return 1;
        }
    }
    return 0;
}
