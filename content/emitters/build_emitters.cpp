// Writes the JSON particle descriptions of a script like effects.txt, which explains its own statements.
//
//     build_emitters SCRIPT FOLDER

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>

#include <nlohmann/json.hpp>

#include "content/Script.h"
#include "engine/base/Strings.h"

using namespace content;
using nlohmann::json;

namespace {

// The values of each setting, by its name in the script.
using Settings = std::map<std::string, Words>;

// The keys that a setting's values go to, in order.
const std::map<std::string, Words> numberKeys = {
    {"count", {"maxParticles"}},
    {"burst", {"explosiveness_ratio"}},
    {"duration", {"duration"}},
    {"life", {"particleLifespan", "particleLifespanVariance"}},
    {"positions", {"positionType"}},
    {"area", {"sourcePositionVariancex", "sourcePositionVariancey"}},
    {"angle", {"angle", "angleVariance"}},
    {"speed", {"speed", "speedVariance"}},
    {"boost", {"velocityAcc", "velocityAccDamping"}},
    {"gravity", {"gravityy"}},
    {"orbit", {"rotatePerSecond", "rotatePerSecondVar"}},
    {"radius", {"startRadius", "startRadiusVar", "endRadius", "endRadiusVar"}},
    {"size",
     {"startParticleSizeWidth", "startParticleSizeWidthVariance", "finishParticleSizeWidth",
      "finishParticleSizeWidthVariance"}},
    {"spin", {"rotationStart", "rotationStartVariance", "rotationEnd", "rotationEndVariance"}},
    {"tint",
     {"startColorRed", "startColorGreen", "startColorBlue", "finishColorRed", "finishColorGreen",
      "finishColorBlue"}},
    {"opacity", {"startColorAlpha", "finishColorAlpha"}},
    {"blend", {"blendFuncSource", "blendFuncDestination"}},
    {"tiles", {"tileX"}},
};
// These settings take the points of a curve, as many as the script gives, whereas numberKeys
// limits how many values a setting may have.
const std::map<std::string, std::string> curveKeys = {
    {"growing", "sizeWidthChangeLaw"}, {"fading", "colorAChangeLaw"}, {"turning", "spinChangeLaw"}};

// Returns the 101 samples of the line through points that are evenly spread over a life.
json sampleCurve(const Words& points) {
    json samples = json::array();
    for (size_t percent = 0; percent <= 100; percent++) {
        // The place counts hundredths of a stretch between two points, so whole numbers are enough
        // to find the stretch. With the points 0, 100 and 50, 75 percent gives 75 * 2 = 150, which
        // is halfway from point 1 to point 2, and the sample is 75. A single point gives place 0
        // throughout and so a constant line.
        const size_t place = percent * (points.size() - 1);
        const float from = toNumber(points[place / 100]);
        // At 100 percent the place is the last point itself, and without the limit the next index
        // would lie past the end.
        const float to = toNumber(points[std::min(place / 100 + 1, points.size() - 1)]);
        samples.push_back(std::lround(std::lerp(from, to, static_cast<float>(place % 100) / 100)));
    }
    return samples;
}

// Fewer values than keys are accepted and leave the remaining keys out, so size=32 writes the
// start width alone. No two settings share a key, so the order in which describe() passes them
// makes no difference.
void writeSetting(const std::string& name, const Words& values, json& description) {
    if (name == "picture") {
        description["mainTexture"] = values[0];
    } else if (name == "heading") {
        description["rotationIsDir"] = toNumber(values[0]) != 0;
    } else if (curveKeys.contains(name)) {
        description[curveKeys.at(name)] = sampleCurve(values);
    } else if (numberKeys.contains(name) && values.size() <= numberKeys.at(name).size()) {
        for (size_t i = 0; i < values.size(); i++)
            description[numberKeys.at(name)[i]] = toNumber(values[i]);
    } else {
        throw Error("unknown setting, or too many values: " + name);
    }
}

// Gives each particle one tile of a picture that is a row of them.
void useTiles(json& description) {
    // The setting "tiles" must have been written already, since its key is read here. Sizes that
    // the script leaves out count as 0 and are written as such.
    const float tiles = description["tileX"];
    description.update(
        {{"moduleFlag", 2}, {"tileY", 1}, {"frameCount", tiles}, {"useRandomStartFrame", true}});
    // A particle's width is that of the whole row.
    for (const std::string& key : numberKeys.at("size"))
        description[key] = description.value(key, 0.0f) * tiles;
}

json describe(const Settings& settings) {
    json description;
    for (const auto& [name, values] : settings)
        writeSetting(name, values, description);
    // The script has no setting for the mode: giving a radius selects 1, and leaving it out
    // selects 0.
    description["emitterMode"] = settings.contains("radius") ? 1 : 0;
    description["lockAspectRatio"] = true;
    // This must come before useTiles(), which stretches the width to the whole row. With size=32
    // and tiles=4, the height stays 32 while the width becomes 128.
    description["startParticleSizeHeight"] = description.value("startParticleSizeWidth", 0.0f);
    if (settings.contains("tiles"))
        useTiles(description);
    return description;
}

// Returns the settings of the words after a statement's name. Later words override earlier ones.
Settings collect(const Words& words, const std::map<std::string, Settings>& known) {
    // A later setting replaces all values of an earlier one, so life=2,1 followed by life=3 leaves
    // no variance. Names of settings are not checked here but in writeSetting(), once a
    // description is made of them.
    Settings settings;
    for (auto word = words.begin() + 1; word != words.end(); ++word) {
        const Words parts = engine::split(*word, '=');
        // Words such as "life=" or "a=b=c" do not count as settings. They are looked up as names
        // and end in the error below unless an earlier statement is called that.
        if (parts.size() == 2 && !parts[1].empty()) {
            settings[parts[0]] = engine::split(parts[1], ',');
        } else if (known.contains(*word)) {
            for (const auto& [name, values] : known.at(*word))
                settings[name] = values;
        } else {
            throw Error("neither a setting nor the name of earlier ones: " + *word);
        }
    }
    return settings;
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) {
        std::fputs("usage: build_emitters SCRIPT FOLDER\n", stderr);
        return 2;
    }
    // Errors are reported with this place. It is the script's path until the first statement is
    // reached, which suits a script that cannot be read.
    std::string place = arguments[1];
    try {
        std::map<std::string, Settings> known;
        for (const Statement& statement : readStatements(arguments[1])) {
            place = statement.place;
            const std::string& name = statement.words[0];
            // The right side is evaluated first, so a statement can name an earlier one that has
            // its own name and extend it.
            known[name] = collect(statement.words, known);
            if (name.ends_with(".json"))
                writeFile(std::string(arguments[2]) + "/" + name, describe(known[name]).dump());
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s: %s\n", place.c_str(), error.what());
        return 1;
    }
    return 0;
}
