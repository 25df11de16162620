/*
 * Turns script statements into stored instruments and phrases, or into sound files. Each statement
 * is split at its bars, and readLayer() builds every part after the first from a copy of an entry
 * in known_, so a name must be defined before it is used. For a sound, record() reads the settings
 * and lets play() descend through nested phrases to instruments, whose notes are synthesised and
 * mixed into one Take. The finished mix then gets its echo, its loop or trim, and its level, in
 * that order.
 */
#include "content/sounds/SoundScript.h"

#include <cctype>
#include <cmath>

#include "engine/base/Strings.h"

namespace content {

namespace {

// The pitch of f4, in Hz.
constexpr float keynote = 349.228f;

/// A word of the form NAME=NUMBER,NUMBER...
struct Setting {
    explicit Setting(const std::string& word) {
        const Words parts = engine::split(word, '=');
        if (parts.size() != 2 || parts[1].empty())
            throw Error("\"" + word + "\" is not a setting");
        name = parts[0];
        for (const std::string& number : engine::split(parts[1], ','))
            values.push_back(toNumber(number));
    }

    /// Stores the value if the setting has that name, and returns whether it has.
    bool sets(const char* wanted, float* value) const {
        if (name == wanted)
            *value = values.front();
        return name == wanted;
    }
    bool sets(const char* wanted, std::vector<float>* list) const {
        if (name == wanted)
            *list = values;
        return name == wanted;
    }

    std::string name;
    std::vector<float> values;
};

/// Returns false if the setting is not one of an instrument.
bool apply(const Setting& setting, Instrument* to) {
    // These settings also choose the source, so the last one given wins: a noise setting followed
    // by a jaw setting makes a voice. A voice given only one of jaw and tongue keeps the default
    // of the other.
    if (setting.sets("noise", &to->resonance)) {
        to->source = Instrument::Source::Noise;
        return true;
    }
    if (setting.sets("jaw", &to->jaw) || setting.sets("tongue", &to->tongue)) {
        to->source = Instrument::Source::Voice;
        return true;
    }
    return setting.sets("partials", &to->partials) || setting.sets("attack", &to->attack) ||
           setting.sets("hold", &to->hold) || setting.sets("decay", &to->decay) ||
           setting.sets("bend", &to->bend) || setting.sets("wobble", &to->wobble) ||
           setting.sets("vibrato", &to->vibrato) || setting.sets("tremolo", &to->tremolo);
}

/// Returns the semitones from the keynote to a note such as "bb4". Only the notes of the key have names.
int readNote(const std::string& word) {
    static const std::map<std::string, int> scale = {{"c", -5}, {"d", -3}, {"e", -1}, {"f", 0},
                                                     {"g", 2},  {"a", 4},  {"bb", 5}};
    // The last character is the octave and the rest is the name. An empty word finds no name, so
    // the check below throws before it reads word.back().
    const auto note = scale.find(word.substr(0, word.size() - 1));
    if (note == scale.end() || !std::isdigit(static_cast<unsigned char>(word.back())))
        throw Error("\"" + word + "\" is not a note of F major");
    // Octaves count from 4: "bb4" is 5, "c5" is -5 + 12 = 7 and "f3" is -12.
    return note->second + 12 * (word.back() - '4');
}

// "f4+a4" gives {0, 4}. A "." gives an empty chord, a rest that still takes up its step.
std::vector<int> readChord(const std::string& word) {
    std::vector<int> chord;
    if (word != ".") {
        for (const std::string& note : engine::split(word, '+'))
            chord.push_back(readNote(note));
    }
    return chord;
}

std::vector<Words> splitAtBars(const Words& words) {
    // Starting with one part means that parts[0] exists even without words or bars; a bar at the
    // end adds an empty part, which readLayer() refuses.
    std::vector<Words> parts(1);
    for (const std::string& word : words) {
        if (word == "|")
            parts.emplace_back();
        else
            parts.back().push_back(word);
    }
    return parts;
}

}  // namespace

void SoundScript::run(const std::string& path, const std::string& folder) {
    for (const Statement& statement : readStatements(path)) {
        at(statement.place, [&] {
            for (const Words& words : expandPatterns(statement.words, 1))
                runStatement(words, folder);
        });
    }
}

void SoundScript::runStatement(const Words& words, const std::string& folder) {
    const std::string &kind = words[0], &name = words[1];
    const std::vector<Words> parts = splitAtBars({words.begin() + 2, words.end()});
    std::vector<Layer> layers;
    for (size_t i = 1; i < parts.size(); i++)
        layers.push_back(readLayer(parts[i]));

    if (kind == "sound") {
        // Sounds are handled before the check for duplicates and are not stored in known_, so a
        // sound may share its name with an instrument or a phrase.
        record(layers, parts[0]).save(folder + "/sound_" + name + ".ogg");
    } else if (known_.contains(name)) {
        throw Error(name + " is defined twice");
    } else if (kind == "phrase" && parts[0].empty() && !layers.empty()) {
        known_[name].phrase = layers;
    } else if (kind == "instrument" && layers.empty()) {
        for (const std::string& word : parts[0]) {
            if (!apply(Setting(word), &known_[name].instrument))
                throw Error("an instrument has no setting " + word);
        }
    } else {
        throw Error("an instrument with settings, or a phrase or a sound with layers is expected");
    }
}

SoundScript::Layer SoundScript::readLayer(const Words& words) const {
    if (words.empty() || !known_.contains(words[0]))
        throw Error("a layer must begin with an instrument or a phrase that is defined above it");
    // A copy, so the settings and notes below change this layer alone and not the definition.
    Layer layer = known_.at(words[0]);
    for (auto word = words.begin() + 1; word != words.end(); ++word) {
        if (word->find('=') == std::string::npos) {
            layer.chords.push_back(readChord(*word));
            continue;
        }
        const Setting setting(*word);
        // Instrument settings are tried only if the layer has no phrase. A phrase plays its own
        // layers, so the instrument beside it is never heard, and a setting such as attack is an
        // error there.
        if (!setting.sets("step", &layer.step) && !setting.sets("at", &layer.at) &&
            !setting.sets("volume", &layer.volume) && !setting.sets("side", &layer.side) &&
            !(layer.phrase.empty() && apply(setting, &layer.instrument)))
            throw Error(words[0] + " has no setting " + *word);
    }
    // A negative offset could put a note before sample 0, which the unsigned positions of
    // Recording cannot express.
    if (layer.at < 0 || layer.step < 0)
        throw Error("nothing can be played before the start");
    // A layer without notes plays once, untransposed: an instrument at the keynote, a phrase as it
    // was written.
    if (layer.chords.empty())
        layer.chords = {{0}};
    return layer;
}

Recording SoundScript::record(const std::vector<Layer>& layers, const Words& settings) {
    Placement whole;
    float decibels = 0, loopBeats = 0;
    std::vector<float> echo;
    // Beats are converted to seconds only after this loop, so the settings may come in any order.
    // An echo needs exactly two values, its delay in beats and its volume.
    for (const std::string& word : settings) {
        const Setting setting(word);
        if (!setting.sets("level", &decibels) && !setting.sets("beat", &whole.beat) &&
            !setting.sets("loop", &loopBeats) && !(setting.sets("echo", &echo) && echo.size() == 2))
            throw Error("a sound has no setting " + word);
    }

    Take take;
    for (const Layer& layer : layers)
        play(layer, whole, &take);
    Recording recording = std::move(take.recording);
    // Comes before the loop, so that echoes past the end are folded into the start too.
    if (!echo.empty())
        recording.echo(echo[0] * whole.beat, echo[1]);
    // A loop is not trimmed, since that would change its length and break the beat at the seam.
    if (loopBeats > 0)
        recording.loop(loopBeats * whole.beat);
    else
        recording.trim();
    recording.level(decibels);
    return recording;
}

void SoundScript::play(const Layer& layer, const Placement& outer, Take* take) {
    // Volumes multiply while sides and transpositions add up, so a phrase can be made softer,
    // moved or transposed as a whole.
    Placement here = outer;
    here.volume *= layer.volume;
    here.side += layer.side;
    for (size_t i = 0; i < layer.chords.size(); i++) {
        // With `at` 1, `step` 0.5 and a beat of 0.4 s, the third chord starts (1 + 2 * 0.5) * 0.4
        // = 0.8 s after the outer start.
        here.start = outer.start + (layer.at + static_cast<float>(i) * layer.step) * outer.beat;
        for (const int note : layer.chords[i]) {
            here.transposition = outer.transposition + note;
            // Each note plays the whole phrase again, transposed by it: a 4 here and a 7 inside
            // make 11.
            for (const Layer& inner : layer.phrase)
                play(inner, here, take);
            if (!layer.phrase.empty())
                continue;
            // Layers are told apart by address, so they must not move while the take lasts. A new
            // entry starts out empty, which marks a note that is not synthesised yet.
            std::vector<float>& samples = take->notes[{&layer, here.transposition}];
            if (samples.empty())
                samples = synthesize(layer.instrument, keynote * std::exp2(float(here.transposition) / 12));
            take->recording.add(samples, here.start, here.volume, here.side);
        }
    }
}

}  // namespace content
