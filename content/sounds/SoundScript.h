#pragma once

#include <map>
#include <string>
#include <vector>

#include "content/Script.h"
#include "content/sounds/Recording.h"
#include "content/sounds/Synth.h"

namespace content {

/// Reads the scripts of this folder, whose statements families.txt explains, and records their sounds.
class SoundScript {
public:
    /// Writes each sound of the script into `folder`, and remembers its instruments and phrases for later
    /// scripts. Throws an Error that names the line if there is a mistake.
    void run(const std::string& path, const std::string& folder);

private:
    /// When and how notes are played. The values of a layer are relative to those of whatever plays it.
    struct Placement {
        float start = 0;
        float volume = 1;
        float side = 0;
        /// In semitones.
        int transposition = 0;
        /// The unit of starts and steps, in seconds.
        float beat = 1;
    };

    /// A row of notes on one instrument, or on one phrase.
    struct Layer {
        Instrument instrument;
        /// If this has layers, they are played in place of the instrument.
        std::vector<Layer> phrase;
        /// The notes of each step, in semitones above the keynote.
        std::vector<std::vector<int>> chords;
        float step = 0;
        float at = 0;
        float volume = 1;
        float side = 0;
    };

    /// A sound that is being recorded.
    struct Take {
        Recording recording;
        /// A tune repeats its few notes, so each is synthesised once for a layer and a transposition.
        std::map<std::pair<const Layer*, int>, std::vector<float>> notes;
    };

    void runStatement(const Words& words, const std::string& folder);
    Layer readLayer(const Words& words) const;
    static Recording record(const std::vector<Layer>& layers, const Words& settings);
    static void play(const Layer& layer, const Placement& outer, Take* take);

    /// The instruments and phrases by name, each as a layer without notes.
    std::map<std::string, Layer> known_;
};

}  // namespace content
