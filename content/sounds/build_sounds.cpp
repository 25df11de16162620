#include <cstdio>

#include "content/sounds/Synth.h"

namespace {

using content::Instrument;
using content::Recording;

const Instrument marimba{{{1, 1}, {3.9f, 0.22f}, {9.2f, 0.05f}}, 0.003f, 0.28f};
const Instrument musicBox{{{1, 1}, {2, 0.12f}, {5.4f, 0.1f}}, 0.002f, 0.5f};
const Instrument bass{{{1, 1}, {2, 0.35f}, {3, 0.08f}}, 0.012f, 0.4f};
const Instrument strings{{{1, 0.7f}, {1.004f, 0.7f}, {2.003f, 0.2f}, {3, 0.08f}}, 0.35f, 1};
const Instrument pop{{{1, 1}, {2, 0.2f}}, 0.002f, 0.035f, 14};

// A stroll in F, sixteen bars of four beats, that starts over without a seam.
Recording titleMusic() {
    constexpr float beat = 0.56f;
    Recording music(64 * beat, true);
    music.play(strings,
               "f3+a3+c4 e3+g3+c4 d3+f3+a3 d3+f3+a#3 f3+a3+c4 e3+g3+c4 d3+f3+a#3 e3+g3+c4 "
               "d3+f3+a3 c3+e3+a3 d3+f3+a#3 f3+a3+c4 d3+f3+a3 c3+e3+a3 d3+g3+a#3 e3+g3+c4",
               4 * beat, 0.035f);
    music.play(bass,
               "f2 . c3 . c2 . g2 . d2 . a2 . a#2 . f2 . f2 . c3 . c2 . g2 . a#2 . f2 . c3 . c2 . "
               "d2 . a2 . a2 . e2 . a#2 . f2 . f2 . c3 . d2 . a2 . a2 . e2 . g2 . d2 . c2 . c3 .",
               beat, 0.13f);
    music.play(marimba,
               "a4 . c5 . f5 . c5 .  g4 . c5 . e5 . d5 c5  a4 . . d5 . . a4 .  f4 . a#4 . d5 . . . "
               "a4 . c5 . f5 . g5 .  e5 . c5 . g4 . c5 .  d5 . . c5 . . a#4 .  g4 . a4 . c5 . . . "
               "f5 . . e5 d5 . a4 .  c5 . . b4 a4 . . .  a#4 . d5 . f5 . d5 .  c5 . . a4 . . f4 . "
               "f5 . . e5 d5 . a4 .  c5 . e5 . a5 . . .  g5 . f5 . d5 . a#4 .  c5 . d5 . e5 . . .",
               beat / 2, 0.12f, -0.25f);
    // Only in the second half, like an answer.
    music.play(musicBox,
               "a5 . . . f5 . . .  e5 . . . c5 . . .  . . f5 . . . a#5 .  . . c6 . a5 . . . "
               "a5 . . . f5 . . .  . . c6 . . . e6 .  . . d6 . . . a#5 .  . . g5 . c6 . . .",
               beat / 2, 0.045f, 0.4f, 32 * beat);
    music.echo(beat * 0.75f, 0.22f);
    return music;
}

Recording buttonClick() {
    Recording sound(0.3f);
    sound.play(pop, "g4", 0, 0.4f);
    sound.play(marimba, "g5", 0, 0.08f, 0, 0.02f);
    return sound;
}

const struct {
    const char* name;
    Recording (*record)();
} sounds[] = {
    {"sound_game_musicOut", titleMusic},
    {"sound_game_buttonclick", buttonClick},
};

}  // namespace

int main(int count, char** arguments) {
    if (count != 2) {
        std::fputs("usage: build_sounds FOLDER\n", stderr);
        return 2;
    }
    for (const auto& [name, record] : sounds) {
        const std::string path = std::string(arguments[1]) + "/" + name + ".ogg";
        if (!record().save(path)) {
            std::fprintf(stderr, "%s cannot be written\n", path.c_str());
            return 1;
        }
    }
    return 0;
}
