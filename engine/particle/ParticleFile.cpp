// Loads the property lists that particle editors export.

#include "engine/app/Director.h"
#include "engine/base/Base64.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/Inflate.h"
#include "engine/base/LogOnce.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/files/PropertyList.h"
#include "engine/particle/ParticleEmitter.h"
#include "engine/texture/Image.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/TextureCache.h"

namespace engine {

namespace {

// 64 * 2^20 = 67,108,864 bytes, passed to inflateBytes() as the limit for an embedded image.
constexpr size_t maxTextureBytes = 64 << 20;

float number(const ValueMap& dictionary, std::string_view key) {
    return entryOf(dictionary, key).asFloat();
}

// Appends the channel names to `name`, so "startColor" reads startColorRed, startColorGreen,
// startColorBlue and startColorAlpha.
Color4F color(const ValueMap& dictionary, const std::string& name) {
    return {number(dictionary, name + "Red"), number(dictionary, name + "Green"),
            number(dictionary, name + "Blue"), number(dictionary, name + "Alpha")};
}

// Looks for the texture in the property list's folder, ignoring any folder that the editor saved in the name.
std::string texturePath(const std::string& name, const std::string& folder) {
    // With the folder "fx/", the name "old/fire.png" becomes "fx/fire.png". No separator is added,
    // so the folder must end with one. An empty folder leaves the name whole, and an empty name
    // stays empty, which tells readTexture() that no file is named.
    return name.empty() || folder.empty() ? name : folder + std::string(lastPathComponent(name));
}

// Suppresses the log messages about missing files for its lifetime.
class QuietLookup {
public:
    // Saves the current setting, so that the destructor restores it instead of just turning the
    // messages on, even after an early return.
    QuietLookup() : notified_(FileUtils::getInstance()->isNotifyMissing()) {
        FileUtils::getInstance()->setNotifyMissing(false);
    }
    ~QuietLookup() { FileUtils::getInstance()->setNotifyMissing(notified_); }
    // A copy would restore the setting a second time, at the end of its own lifetime.
    QuietLookup(const QuietLookup&) = delete;
    QuietLookup& operator=(const QuietLookup&) = delete;

private:
    const bool notified_;
};

}  // namespace

bool ParticleEmitter::initWithFile(const std::string& file) {
    const FileUtils* const files = FileUtils::getInstance();
    // Both names must be set before initWithDictionary(), because the cache key of an embedded
    // texture and the log messages use plistPath_.
    plistFile_ = file;
    plistPath_ = files->fullPathForFilename(file);
    const ValueMap description = files->getValueMapFromFile(plistPath_);
    const bool isValid = initWithDictionary(description, std::string(directoryOf(file)));
    // FileUtils names a file that is missing or damaged.
    if (!description.empty() && (!isValid || totalParticles_ == 0))
        logOnce("The effect \"%s\" shows nothing: its maxParticles, emitterType or textureImageData is wrong",
                plistPath_.c_str());
    // A system with 0 particles is logged above but still counts as loaded.
    return isValid;
}

// Stops at the first part that fails and does not undo the settings read before it, so a system
// may be left partly set up when this returns false.
bool ParticleEmitter::initWithDictionary(const ValueMap& dictionary, const std::string& textureFolder) {
    if (!initWithTotalParticles(entryOf(dictionary, "maxParticles").asInt()))
        return false;
    readLooks(dictionary);
    if (!readMotion(dictionary))
        return false;
    // Needs life_ from readMotion(). 150 particles with a lifespan of 3 give a rate of 50, which
    // keeps the system at its maximum.
    emissionRate_ = static_cast<float>(totalParticles_) / life_;
    opacityModifyRGB_ = false;
    return readTexture(dictionary, textureFolder);
}

void ParticleEmitter::readLooks(const ValueMap& dictionary) {
    blend_ = {static_cast<uint32_t>(entryOf(dictionary, "blendFuncSource").asInt()),
              static_cast<uint32_t>(entryOf(dictionary, "blendFuncDestination").asInt())};
    colors_ = {color(dictionary, "startColor"), color(dictionary, "startColorVariance"),
               color(dictionary, "finishColor"), color(dictionary, "finishColorVariance")};
    startSize_ = number(dictionary, "startParticleSize");
    startSizeVar_ = number(dictionary, "startParticleSizeVariance");
    endSize_ = number(dictionary, "finishParticleSize");
    endSizeVar_ = number(dictionary, "finishParticleSizeVariance");
    startSpin_ = number(dictionary, "rotationStart");
    startSpinVar_ = number(dictionary, "rotationStartVariance");
    endSpin_ = number(dictionary, "rotationEnd");
    endSpinVar_ = number(dictionary, "rotationEndVariance");
}

// Reads the settings that both modes share, then those of just one mode. The fields of the other
// mode keep their former values.
bool ParticleEmitter::readMotion(const ValueMap& dictionary) {
    setPosition(number(dictionary, "sourcePositionx"), number(dictionary, "sourcePositiony"));
    posVar_ = {number(dictionary, "sourcePositionVariancex"), number(dictionary, "sourcePositionVariancey")};
    angle_ = number(dictionary, "angle");
    angleVar_ = number(dictionary, "angleVariance");
    duration_ = number(dictionary, "duration");
    life_ = number(dictionary, "particleLifespan");
    lifeVar_ = number(dictionary, "particleLifespanVariance");
    const Value& flipped = entryOf(dictionary, "yCoordFlipped");
    // A file without this key gets 1, while an explicit 0 is kept.
    yCoordFlipped_ = flipped.isNull() ? 1 : flipped.asInt();

    emitterMode_ = entryOf(dictionary, "emitterType").asInt();
    if (emitterMode_ == gravityMode) {
        gravity_ = {number(dictionary, "gravityx"), number(dictionary, "gravityy")};
        speed_ = number(dictionary, "speed");
        speedVar_ = number(dictionary, "speedVariance");
        radialAccel_ = number(dictionary, "radialAcceleration");
        radialAccelVar_ = number(dictionary, "radialAccelVariance");
        tangentialAccel_ = number(dictionary, "tangentialAcceleration");
        tangentialAccelVar_ = number(dictionary, "tangentialAccelVariance");
        rotationIsDir_ = entryOf(dictionary, "rotationIsDir").asBool();
        return true;
    }

    // In files that have a configuration name, the radii and the rotation speed are truncated to integers.
    const bool cuts = !entryOf(dictionary, "configName").asString().empty();
    // With a configName, a maxRadius of 80.9 becomes 80; without one it stays 80.9. The variances
    // go through number() and keep their fractions in both cases.
    const auto maybeCut = [&](std::string_view key) {
        const Value& value = entryOf(dictionary, key);
        return cuts ? static_cast<float>(value.asInt()) : value.asFloat();
    };
    startRadius_ = maybeCut("maxRadius");
    startRadiusVar_ = number(dictionary, "maxRadiusVariance");
    endRadius_ = maybeCut("minRadius");
    endRadiusVar_ = number(dictionary, "minRadiusVariance");
    rotatePerSecond_ = maybeCut("rotatePerSecond");
    rotatePerSecondVar_ = number(dictionary, "rotatePerSecondVariance");
    // Gravity mode has returned already, so an emitterType other than radiusMode makes the whole
    // load fail here.
    return emitterMode_ == radiusMode;
}

// Tries a cached sprite frame if the kind prefers those, then the named image, then the embedded
// data. Returns false only if the embedded data is needed but cannot be used: a missing image file
// is logged, and the system loads without it.
bool ParticleEmitter::readTexture(const ValueMap& dictionary, const std::string& textureFolder) {
    const QuietLookup quiet;
    const std::string name = texturePath(entryOf(dictionary, "textureFileName").asString(), textureFolder);
    const std::string embedded = entryOf(dictionary, "textureImageData").asString();

    SpriteFrame* const frame =
        kind_.prefersSpriteFrames ? SpriteFrameCache::getInstance()->findSpriteFrameByName(name) : nullptr;
    if (frame) {
        setTextureWithRect(frame->getTexture(), frame->getRectInPixels(), frame->isRotated(),
                           frame->getOffsetInPixels(), frame->getOriginalSizeInPixels());
        return true;
    }
    // The texture cache may substitute a default for a missing image, which must not override
    // the embedded one.
    const bool asksCache =
        !name.empty() && (embedded.empty() || FileUtils::getInstance()->isRegularFile(name));
    TextureCache* const textures = Director::getInstance()->getTextureCache();
    Texture* const texture = asksCache ? textures->addImage(name) : nullptr;
    // The embedded data is the fallback when the named file was not found or the cache returned no
    // texture for it.
    if (!embedded.empty() && !texture)
        return readEmbeddedTexture(embedded, name);
    // The default picture counts as missing so that it gets logged, but it is still a texture and
    // is shown below.
    const bool isMissing =
        !texture || texture == textures->getTextureForKey(EngineConfig::getDefaultEmptyPic());
    if (!name.empty() && isMissing)
        logOnce("The effect \"%s\" has no picture \"%s\"", plistPath_.c_str(), name.c_str());
    if (texture)
        setTexture(texture);
    return true;
}

bool ParticleEmitter::readEmbeddedTexture(const std::string& data, const std::string& name) {
    TextureCache* const textures = Director::getInstance()->getTextureCache();
    // The key includes the property list's path, because different effects may embed different
    // images under the same name. Loading the same effect again finds the texture by this key and
    // skips the decoding.
    const std::string key = plistPath_ + name;
    Texture* const known = plistPath_.empty() ? nullptr : textures->getTextureForKey(key);
    if (known) {
        setTexture(known);
        return true;
    }

    const std::vector<uint8_t> packed = decodeBase64(data);
    // The data is Base64 text around a compressed image. Inflating can fail, so `bytes` is tested
    // before the image reads from it.
    const auto bytes = inflateBytes(packed.data(), packed.size(), maxTextureBytes);
    const RefPtr<Image> image = adopt(new Image());
    if (!bytes || !image->initWithImageData(bytes->data(), bytes->size()))
        return false;
    if (!plistPath_.empty()) {
        setTexture(textures->addImage(image.get(), key));
        return true;
    }
    // Without a file there is no unique cache key, so this texture is not cached.
    const RefPtr<Texture> texture = adopt(new Texture());
    texture->initWithImage(image.get());
    setTexture(texture.get());
    return true;
}

}  // namespace engine
