/*
 * Parses the words of motion definitions into curves and nested items, and expands the items of an
 * animation into a flat list of cues with absolute times. Motions::define() fills a table by name,
 * which addCues() searches while it works, so a motion may name another that is defined later, as
 * long as both exist before toCues() runs. Each nested item inherits the time window, part, amount
 * and direction of the cue around it. Cue::apply() then samples the curves of one cue at a moment
 * and adds the result to a Stance.
 */
#include "content/figures/tool/Motions.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <numbers>

#include "engine/base/Strings.h"

namespace content {

namespace {

using Property = Curve::Property;
using Easing = Curve::Easing;

// Stops motions that name each other in a circle. Depth counts from 0, so 17 levels pass, and a
// deeper motion is refused even if it would end.
constexpr int deepestNesting = 16;
/// Times that differ by less than this are the same moment.
constexpr float instant = 0.0005f;
// A name ends at the first of these signs, so no motion or part that an item names can contain
// one.
constexpr const char* modifierSigns = ":@*>~";

// These words are also forbidden as names of motions; see define().
const std::map<std::string, Property> properties = {
    {"x", Property::X},           {"y", Property::Y},
    {"turn", Property::Turn},     {"lean", Property::Lean},
    {"size", Property::Size},     {"width", Property::Width},
    {"height", Property::Height}, {"swell", Property::Swell},
    {"squash", Property::Squash}, {"opacity", Property::Opacity},
    {"flash", Property::Flash}};
const std::map<std::string, Easing> easings = {
    {"smooth", Easing::Smooth}, {"linear", Easing::Linear}, {"in", Easing::In}, {"out", Easing::Out}};

// Maps 0 to 0 and 1 to 1 for each easing. Halfway, Smooth and Linear give 0.5, In gives 0.25 and
// Out gives 0.75.
float ease(Easing easing, float t) {
    switch (easing) {
        case Easing::Smooth:
            return t * t * (3 - 2 * t);
        case Easing::In:
            return t * t;
        case Easing::Out:
            return t * (2 - t);
        case Easing::Linear:
            break;
    }
    return t;
}

/// Applies one of an item's modifiers to its cue.
void modify(char sign, const std::string& value, const Cue& outer, float timeUnit, Cue* cue) {
    // The cue starts as a copy of the outer one, so a part replaces the inherited one, while
    // amounts multiply and directions add up.
    switch (sign) {
        case ':':
            cue->part = value;
            break;
        case '@': {
            // With an outer start of 1 s and a unit of 2 s, "0.2-0.6" becomes 1.4 s to 2.2 s. A
            // single time moves only the start and keeps the inherited end.
            const Words times = engine::split(value, '-');
            cue->from = outer.from + toNumber(times.front()) * timeUnit;
            if (times.size() > 1)
                cue->to = outer.from + toNumber(times.back()) * timeUnit;
            break;
        }
        case '*':
            cue->amount *= toNumber(value);
            break;
        case '>':
            cue->direction += toNumber(value);
            break;
        default:
            // At least one round, because addCues() divides by the number of repeats.
            cue->repeats = std::max(1, int(toNumber(value)));
    }
}

}  // namespace

// Needs at least one key, which define() ensures, and keys in the order of their times.
float Curve::valueAt(float time) const {
    // The search is for a strictly later key. So of two keys at the same time the second one
    // counts from that moment on, which makes a jump, and the division below never has a zero
    // divisor.
    const auto next = std::find_if(keys.begin(), keys.end(), [&](const Key& key) { return key.time > time; });
    if (next == keys.begin())
        return next->value;
    const Key& last = next[-1];
    if (next == keys.end())
        return last.value;
    // With the keys 0:0 and 0.5:10, time 0.25 is halfway: Smooth gives 5 and Out gives 7.5.
    return std::lerp(last.value, next->value,
                     ease(next->easing, (time - last.time) / (next->time - last.time)));
}

bool Cue::isActive(float time) const {
    // The margin keeps rounding errors from losing the first or last moment. Two cues that follow
    // each other are therefore both active where they meet.
    return time > from - instant && time < to + instant;
}

void Cue::apply(float time, Stance* stance) const {
    // Relies on `to` being later than `from`, which addCues() checks.
    const float progress = std::max(0.0f, (time - from) / (to - from));
    // With 2 repeats, a progress of 0.75 gives 1.5 and so phase 0.5 of the second round. At the
    // end the remainder would be 0, the first value again, so the phase is set to 1 there.
    const float phase = time > to - instant ? 1 : std::fmod(progress * float(repeats), 1.0f);
    const float extent = std::abs(amount);
    const float angle = direction * std::numbers::pi_v<float> / 180;
    for (const Curve& curve : curves) {
        const float value = curve.valueAt(phase);
        switch (curve.property) {
            case Property::X:
                stance->x += value * amount * std::cos(angle);
                stance->y += value * amount * std::sin(angle);
                break;
            // Y runs at a right angle to X. It uses the amount without its sign, so that a
            // negative amount mirrors the path sideways but does not turn it upside down.
            case Property::Y:
                stance->x -= value * extent * std::sin(angle);
                stance->y += value * extent * std::cos(angle);
                break;
            case Property::Turn:
                stance->turn += value * amount;
                break;
            case Property::Lean:
                stance->lean += value * amount;
                break;
            // The value is the factor itself here, and the amount has no effect. Swell and Squash
            // hold a change instead: 0.1 with an amount of 2 swells to 1.2 times the size.
            case Property::Size:
                stance->width *= value;
                stance->height *= value;
                break;
            case Property::Width:
                stance->width *= value;
                break;
            case Property::Height:
                stance->height *= value;
                break;
            case Property::Swell:
                stance->width *= 1 + value * extent;
                stance->height *= 1 + value * extent;
                break;
            case Property::Squash:
                stance->width *= 1 + value * extent;
                stance->height *= 1 - value * extent;
                break;
            case Property::Opacity:
                stance->opacity *= value;
                break;
            case Property::Flash:
                stance->flash += value * extent;
                break;
        }
    }
}

void Motions::define(const std::string& name, const Words& words, bool isShared) {
    // define() would read such a name as a property or an easing wherever another motion uses it.
    if (properties.contains(name) || easings.contains(name))
        throw Error("\"" + name + "\" cannot be the name of a motion");
    Motion motion{{}, {}, isShared};
    Easing easing = Easing::Smooth;
    for (const std::string& word : words) {
        if (const auto property = properties.find(word); property != properties.end()) {
            motion.curves.push_back({property->second, {}});
            // An easing holds for the keys after it up to the next property. In "x 0:0 out 1:5
            // turn 0:0 1:90" only the key 1:5 eases out.
            easing = Easing::Smooth;
        } else if (const auto named = easings.find(word); named != easings.end()) {
            easing = named->second;
        } else if (std::isdigit(static_cast<unsigned char>(word.front()))) {
            const Words key = engine::split(word, ':');
            if (motion.curves.empty() || key.size() != 2)
                throw Error("\"" + word + "\" must be TIME:VALUE and follow a property");
            motion.curves.back().keys.push_back({toNumber(key[0]), toNumber(key[1]), easing});
        } else {
            motion.items.push_back(word);
        }
    }
    // Curve::valueAt() cannot work without a key.
    if (std::any_of(motion.curves.begin(), motion.curves.end(),
                    [](const Curve& c) { return c.keys.empty(); }))
        throw Error("a property of \"" + name + "\" has no keys");
    // Stored after all checks, so a faulty definition leaves an older one in place.
    motions_[name] = std::move(motion);
}

// The outermost cue spans the whole animation with a unit of one second, so times are in seconds
// here, but fractions of a round inside a motion.
std::vector<Cue> Motions::toCues(const Words& items, float seconds) const {
    Cue whole;
    whole.to = seconds;
    std::vector<Cue> cues;
    for (const std::string& item : items)
        addCues(item, whole, 1, 0, &cues);
    return cues;
}

void Motions::addCues(const std::string& item, const Cue& outer, float timeUnit, int depth,
                      std::vector<Cue>* cues) const {
    Cue cue = outer;
    size_t sign = item.find_first_of(modifierSigns);
    const std::string name = item.substr(0, sign);
    while (sign != std::string::npos) {
        // Without a further sign `next` is npos, and the length passed below is large enough to
        // take the rest of the item.
        const size_t next = item.find_first_of(modifierSigns, sign + 1);
        modify(item[sign], item.substr(sign + 1, next - sign - 1), outer, timeUnit, &cue);
        sign = next;
    }
    if (cue.to <= cue.from)
        throw Error("\"" + item + "\" ends before it starts");

    if (name.starts_with('=')) {
        cue.kind = Cue::Kind::Look;
        cue.look = name.substr(1);
        cues->push_back(cue);
        return;
    }
    // The part comes from the name here, and replaces one given with ":" or inherited.
    if (name.starts_with('+') || name.starts_with('-')) {
        cue.kind = name.starts_with('+') ? Cue::Kind::Show : Cue::Kind::Hide;
        cue.part = name.substr(1);
        cues->push_back(cue);
        return;
    }

    const auto found = motions_.find(name);
    if (found == motions_.end())
        throw Error("there is no motion \"" + name + "\"");
    if (depth > deepestNesting)
        throw Error("the motion \"" + name + "\" contains itself");
    const Motion& motion = found->second;
    // The curves go only into the stored copy, so the items inside do not inherit them. That copy
    // keeps its repeats for apply() to handle, while the items are written out round by round.
    if (!motion.curves.empty()) {
        cues->push_back(cue);
        cues->back().curves = motion.curves;
    }
    // A window from 1 s to 3 s with 4 repeats has rounds of 0.5 s. An inner "@0.5" starts at 1.75
    // s in the second round.
    const float length = (cue.to - cue.from) / float(cue.repeats);
    for (int i = 0; i < cue.repeats; ++i) {
        Cue round = cue;
        round.from = cue.from + length * float(i);
        round.to = round.from + length;
        round.repeats = 1;
        // Passed down to all deeper items. The cue with the shared motion's own curves does not
        // get it from that motion, as its part was chosen outside.
        round.isOptional = cue.isOptional || motion.isShared;
        for (const std::string& inner : motion.items)
            addCues(inner, round, length, depth + 1, cues);
    }
}

}  // namespace content
