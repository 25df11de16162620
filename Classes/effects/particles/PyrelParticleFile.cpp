// Reads the JSON descriptions of PyrelParticleSystem. Times are in seconds, lengths in points and angles in
// degrees.

#include <algorithm>
#include <limits>

#include <nlohmann/json.hpp>

#include "Classes/effects/particles/NoiseModule.h"
#include "Classes/effects/particles/PyrelParticleSystem.h"
#include "Classes/effects/particles/TextureSheetAnimationModule.h"
#include "engine/app/Director.h"
#include "engine/base/LogOnce.h"
#include "engine/files/FileUtils.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/TextureCache.h"
#include "engine_ext/JsonText.h"

using namespace engine;
using nlohmann::json;

namespace {

// A steady emission keeps this fraction of the capacity alive, which leaves room for lives that vary.
constexpr double steadyFill = 0.85;

// The type is tested first because get<double>() throws on text, lists and null. Null is also what
// find() answers for a missing key, which so becomes 0.
double asNumber(const json& value) {
    return value.is_number() ? value.get<double>() : 0;
}

}  // namespace

/// The values of a description. A key that is missing or has another type reads as 0, false or empty. One
/// with another type is logged once.
class PyrelParticleSystem::Keys {
public:
    /// `file` is the name of the file, or "" for a text.
    Keys(const json& description, const std::string& file) : description_(description), file_(file) {}

    float number(const std::string& key) const {
        return static_cast<float>(asNumber(find(key, &json::is_number, "number")));
    }
    int integer(const std::string& key) const {
        using Limits = std::numeric_limits<int>;
        // The limits are applied while the value is still a double, because converting one that is
        // out of range to int is undefined. So 3e9 becomes 2147483647, and 2.9 loses its fraction
        // and becomes 2.
        return static_cast<int>(std::clamp<double>(asNumber(find(key, &json::is_number, "number")),
                                                   Limits::min(), Limits::max()));
    }
    // Comparing the json value itself with true cannot throw. Null, text and the number 1 all
    // differ from true, so only a real boolean sets a flag.
    bool flag(const std::string& key) const { return find(key, &json::is_boolean, "true or false") == true; }
    std::string text(const std::string& key) const {
        const json& value = find(key, &json::is_string, "text");
        return value.is_string() ? value.get<std::string>() : std::string();
    }

    Color4F color(const std::string& name) const {
        return {number(name + "Red"), number(name + "Green"), number(name + "Blue"), number(name + "Alpha")};
    }
    SizeRange sizes(const std::string& side) const {
        const std::string start = "startParticleSize" + side;
        const std::string finish = "finishParticleSize" + side;
        return {number(start), number(start + "Variance"), number(finish), number(finish + "Variance")};
    }
    /// An array with too few numbers keeps its last one to the end.
    ParticleCurve curve(const std::string& key) const {
        ParticleCurve curve;
        const json& numbers = find(key, &json::is_array, "list of numbers");
        // This also protects the loop below: for an empty list, numbers.size() - 1 would wrap
        // round to a huge index.
        if (!numbers.is_array() || numbers.empty())
            return curve;
        // A wrong element does not discard the list. It is reported and counts as 0 at its own
        // place.
        if (!std::all_of(numbers.begin(), numbers.end(), [](const json& value) { return value.is_number(); }))
            report("list of numbers", key);
        // With [1, 2, 5] the first three samples are 1, 2 and 5, and the rest are 5. Numbers
        // beyond the last sample are ignored.
        for (size_t i = 0; i < curve.samples.size(); i++)
            curve.samples[i] = static_cast<float>(asNumber(numbers[std::min(i, numbers.size() - 1)]));
        return curve;
    }

private:
    // Hands back a value of the wrong type too, after logging it, so callers have to test the type
    // again before they convert. An absent key and an explicit null are not logged and give
    // missing_. A description that is not a JSON object has no keys to find, so all of them count
    // as missing.
    const json& find(const std::string& key, bool (json::*isExpected)() const, const char* expected) const {
        const auto found = description_.find(key);
        if (found == description_.end() || found->is_null())
            return missing_;
        if (!((*found).*isExpected)())
            report(expected, key);
        return *found;
    }

    void report(const char* expected, const std::string& key) const {
        logOnce("The effect \"%s\" has no %s in \"%s\"", file_.c_str(), expected, key.c_str());
    }

    // Both references are borrowed: the description and the name must outlive this object.
    const json& description_;
    const std::string& file_;
    // Stays null, the default of json. It is a member because find() returns a reference, which
    // must not refer to a temporary.
    const json missing_;
};

// Allocated once and never deleted, so no destructor runs at exit and static objects that are
// destroyed then can still use the cache.
FileCache<json>& PyrelParticleSystem::s_mapJson = *new FileCache<json>();

const json* PyrelParticleSystem::loadDescription(const std::string& file) {
    if (const json* const known = s_mapJson.find(file))
        return known;
    const FileUtils& files = *FileUtils::getInstance();
    const std::string text = files.getStringFromFile(file);
    json description;
    if (!parseJsonText(text, &description)) {
        // FileUtils names a file that is missing.
        if (files.isRegularFile(file))
            logOnce("The effect \"%s\" cannot be used: %s", file.c_str(), findJsonFault(text).c_str());
        // A failure is not stored, so the next call reads and parses the file again.
        return nullptr;
    }
    if (!description.contains("maxParticles"))
        logOnce("The effect \"%s\" shows nothing: it has no \"maxParticles\"", file.c_str());
    return s_mapJson.add(file, std::move(description));
}

bool PyrelParticleSystem::initWithJsonFile(const std::string& file) {
    // Set before anything is read, because Keys names the file in its messages and notifyExit()
    // passes it to the callback.
    file_ = file;
    const json* const description = loadDescription(file);
    return description && initWithJsonData(*description);
}

bool PyrelParticleSystem::initWithJsonString(const std::string& text) {
    // The parsed description dies with this call, so the steps of initWithJsonData() must copy
    // what they need and keep no reference to it. As file_ is not set here, notifyExit() does not
    // run the callback for a system made from text.
    json description;
    return parseJsonText(text, &description) && initWithJsonData(description);
}

bool PyrelParticleSystem::initWithJsonData(const json& description) {
    const Keys keys(description, file_);
    // These values come before initWithTotalParticles(), because the override in
    // PyrelParticleSystemQuad builds its shader state there from the shader type, the alpha
    // texture's name and the colour power.
    mainTextureName_ = keys.text("mainTexture");
    alphaTextureName_ = keys.text("alphaTexture");
    colorPower_ = keys.number("colorPower");
    shaderType_ = keys.integer("shaderType");
    if (!initWithTotalParticles(std::min(keys.integer("maxParticles"), maxParticles)))
        return false;

    readLooks(keys);
    readEmission(keys);
    if (keys.integer("emitterMode") == gravityMode)
        readGravityMode(keys);
    else
        readRadiusMode(keys);
    readModules(keys);
    // Modules are enabled last, so that the whole description has been applied by the time
    // onEnable() runs.
    for (const auto& [flag, module] : modules_)
        module->onEnable(true);
    return true;
}

void PyrelParticleSystem::readLooks(const Keys& keys) {
    setBlendFunc({static_cast<uint32_t>(keys.integer("blendFuncSource")),
                  static_cast<uint32_t>(keys.integer("blendFuncDestination"))});
    colors_ = {keys.color("startColor"), keys.color("startColorVariance"), keys.color("finishColor"),
               keys.color("finishColorVariance")};
    const SizeRange width = keys.sizes("Width");
    startSize_ = width.start;
    startSizeVar_ = width.startVar;
    endSize_ = width.end;
    endSizeVar_ = width.endVar;
    height_ = keys.sizes("Height");
    // The member starts at 1 for systems without a description. It has to be cleared here for the
    // height's own range and curve to count.
    aspectRatio_.reset();
    // A start width of 20 and a start height of 30 lock the ratio at 1.5, so a particle that grows
    // to a width of 40 becomes 60 high. A start width of 0 cannot be divided by, and the ratio is
    // then 1.
    if (keys.flag("lockAspectRatio"))
        aspectRatio_ = width.start == 0 ? 1 : height_.start / width.start;
    startSpin_ = keys.number("rotationStart");
    startSpinVar_ = keys.number("rotationStartVariance");
    endSpin_ = keys.number("rotationEnd");
    endSpinVar_ = keys.number("rotationEndVariance");
    rotationIsDir_ = keys.flag("rotationIsDir");
    frameRate_ = static_cast<float>(keys.integer("frameRate"));

    widthLaw_ = keys.curve("sizeWidthChangeLaw");
    heightLaw_ = keys.curve("sizeHeightChangeLaw");
    spinLaw_ = keys.curve("spinChangeLaw");
    alphaLaw_ = keys.curve("colorAChangeLaw");
}

void PyrelParticleSystem::readEmission(const Keys& keys) {
    angle_ = keys.number("angle");
    angleVar_ = keys.number("angleVariance");
    duration_ = keys.number("duration");
    explosiveness_ = keys.number("explosiveness_ratio");
    const int type = keys.integer("positionType");
    positionType_ = type == positionRelative || type == positionGrouped ? type : positionFree;
    posVar_ = {keys.number("sourcePositionVariancex"), keys.number("sourcePositionVariancey")};
    depthVar_ = keys.number("sourcePositionVariancez");
    life_ = keys.number("particleLifespan");
    lifeVar_ = keys.number("particleLifespanVariance");
    // A capacity of 200 and a lifespan of 2 seconds give 200 / 2 * 0.85 = 85 births a second,
    // which keeps about 170 particles alive. This needs totalParticles_, so the capacity must be
    // set before this step.
    emissionRate_ = static_cast<float>(static_cast<float>(totalParticles_) / life_ * steadyFill);
}

void PyrelParticleSystem::readGravityMode(const Keys& keys) {
    gravity_ = {keys.number("gravityx"), keys.number("gravityy")};
    speed_ = keys.number("speed");
    speedVar_ = keys.number("speedVariance");
    radialAccel_ = keys.number("radialAcceleration");
    radialAccelVar_ = keys.number("radialAccelVariance");
    tangentialAccel_ = keys.number("tangentialAcceleration");
    tangentialAccelVar_ = keys.number("tangentialAccelVariance");

    speedXLaw_ = keys.curve("speedXOffset");
    speedYLaw_ = keys.curve("speedYOffset");
    speedZLaw_ = keys.curve("speedZOffset");
    // The key is looked up exactly as spelled here. With another spelling, descriptions that use
    // this one would read as 0.
    maxDepthSpeedFactor_ = keys.number("maxSpeendZOffset");
    speedBoost_ = keys.number("velocityAcc");
    speedBoostDamping_ = keys.number("velocityAccDamping");

    maxWind_ = {keys.number("maxWindX"), keys.number("maxWindY")};
    windLaw_ = keys.curve("windOffset");
    const float windCycle = keys.number("windCycle");
    // The speed is in samples per second: a cycle of 4 seconds covers a quarter of the curve each
    // second. A cycle of 0, which a missing key also gives, counts as 1 second.
    windIndexSpeed_ = ParticleCurve::lastPercent / (windCycle == 0 ? 1 : windCycle);
}

void PyrelParticleSystem::readRadiusMode(const Keys& keys) {
    emitterMode_ = radiusMode;
    startRadius_ = keys.number("startRadius");
    startRadiusVar_ = keys.number("startRadiusVar");
    endRadius_ = keys.number("endRadius");
    endRadiusVar_ = keys.number("endRadiusVar");
    rotatePerSecond_ = keys.number("rotatePerSecond");
    rotatePerSecondVar_ = keys.number("rotatePerSecondVar");
}

void PyrelParticleSystem::readModules(const Keys& keys) {
    const auto wants = [flags = keys.integer("moduleFlag")](ParticleSystemModuleFlag flag) {
        return (flags & static_cast<int>(flag)) != 0;
    };
    if (wants(ParticleSystemModuleFlag::textureSheetAnimation)) {
        auto sheet = std::make_unique<TextureSheetAnimationModule>();
        sheet->texture = loadMainImage();
        sheet->tilesAcross = keys.integer("tileX");
        sheet->tilesDown = keys.integer("tileY");
        sheet->firstTile = keys.integer("startFrame");
        sheet->tileCount = keys.integer("frameCount");
        sheet->startsAtTop = keys.integer("flipTileY") == 1;
        sheet->useRandomStartFrame = keys.flag("useRandomStartFrame");
        addModule(std::move(sheet));
    }
    if (wants(ParticleSystemModuleFlag::noise)) {
        auto noise = std::make_unique<NoiseModule>();
        noise->settings = {keys.number("noise_frequency"), keys.integer("noise_octaves"),
                           keys.number("noise_lacunarity"), keys.number("noise_persistence")};
        noise->strength = keys.number("noise_strength");
        addModule(std::move(noise));
    }
}

Texture* PyrelParticleSystem::loadMainImage() const {
    // The texture cache answers a frame's name with the picture that stands in for missing files.
    const bool isFrame = SpriteFrameCache::getInstance()->findSpriteFrameByName(mainTextureName_) &&
                         !FileUtils::getInstance()->isRegularFile(mainTextureName_);
    // A regular file wins over a sprite frame of the same name. For a frame, the null makes
    // autoUpdateTexture() in the drawing class add it by name instead.
    if (mainTextureName_.empty() || isFrame)
        return nullptr;
    return Director::getInstance()->getTextureCache()->addImage(mainTextureName_);
}
