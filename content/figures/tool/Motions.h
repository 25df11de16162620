#pragma once

#include <map>
#include <string>
#include <vector>

#include "content/Script.h"

namespace content {

/// How far a part is from its place and look in the drawing. Lengths are in the drawing's units, with y down,
/// and angles are in degrees clockwise.
struct Stance {
    float x = 0;
    float y = 0;
    float turn = 0;
    float lean = 0;
    float width = 1;
    float height = 1;
    float opacity = 1;
    /// How much of the part's own picture is added to it as light.
    float flash = 0;
};

/// The course of one property over a motion, whose time runs from 0 to 1.
struct Curve {
    enum class Property { X, Y, Turn, Lean, Size, Width, Height, Swell, Squash, Opacity, Flash };
    enum class Easing { Smooth, Linear, In, Out };
    struct Key {
        float time;
        float value;
        /// How the value gets here from the key before.
        Easing easing;
    };

    Property property;
    std::vector<Key> keys;

    float valueAt(float time) const;
};

/// One thing that happens to a part, and to the parts within it, during an animation.
struct Cue {
    enum class Kind { Move, Show, Hide, Look };

    Kind kind = Kind::Move;
    std::string part = "all";
    /// The word that a Look cue adds to the look.
    std::string look;
    /// In seconds.
    float from = 0;
    float to = 0;

    std::vector<Curve> curves;
    /// Multiplies the motion's extent. A negative amount swaps left and right.
    float amount = 1;
    /// Turns the motion's path, in degrees clockwise.
    float direction = 0;
    int repeats = 1;
    /// The shared motions may name parts that a drawing does not have.
    bool isOptional = false;

    bool isActive(float time) const;
    /// Adds the motion to `stance`. Before its start a motion holds its first values, and after its end its
    /// last.
    void apply(float time, Stance* stance) const;
};

/// Motions by name. README.md in the folder above describes the notation. Mistakes in it throw an Error.
class Motions {
public:
    /// Defines a motion, or replaces one, from the words that follow its name.
    void define(const std::string& name, const Words& words, bool isShared);

    /// Translates the items of an animation that lasts `seconds`.
    std::vector<Cue> toCues(const Words& items, float seconds) const;

private:
    struct Motion {
        std::vector<Curve> curves;
        Words items;
        bool isShared = false;
    };

    /// Adds the cues of one item. Its times count from the start of `outer`, in units of `timeUnit` seconds.
    void addCues(const std::string& item, const Cue& outer, float timeUnit, int depth,
                 std::vector<Cue>* cues) const;

    std::map<std::string, Motion> motions_;
};

}  // namespace content
