#include "lumora/actions/EffectActions.h"

#include "engine/base/EngineConfig.h"
#include "engine/base/RefPtr.h"
#include "engine_ext/device/Vibrator.h"
#include "engine_ext/facades/OrvAudio.h"

namespace lumora {

using orvprotocol::AudioParam;
using orvprotocol::OrvAudio;

ORVSoundEffect* ORVSoundEffect::actionWithSoundFile(const std::string& file, float first, float second,
                                                    float third) {
    return engine::createWith<ORVSoundEffect>(&ORVSoundEffect::initWithSoundFile, file, first, second, third);
}

bool ORVSoundEffect::initWithSoundFile(const std::string& file, float first, float second, float third) {
    file_ = file;
    numbers_[0] = first;
    numbers_[1] = second;
    numbers_[2] = third;
    return true;
}

ORVSoundEffect* ORVSoundEffect::clone() const {
    return actionWithSoundFile(file_, numbers_[0], numbers_[1], numbers_[2]);
}

void ORVSoundEffect::update(float) {
    if (EngineConfig::getCCBAudioEnable())
        OrvAudio::getInstance()->playAudio(file_.substr(0, file_.rfind('.')));
}

ORVWiseEffect* ORVWiseEffect::actionWithConfig(const std::string& bank, const std::string& event, bool flag,
                                               const engine::ValueVector& parameters, int32_t volume) {
    return engine::createWith<ORVWiseEffect>(&ORVWiseEffect::initWithConfig, bank, event, flag, parameters,
                                             volume);
}

bool ORVWiseEffect::initWithConfig(const std::string& bank, const std::string& event, bool flag,
                                   const engine::ValueVector& parameters, int32_t volume) {
    bank_ = bank;
    event_ = event;
    flag_ = flag;
    parameters_ = parameters;
    volume_ = volume;
    return true;
}

ORVWiseEffect* ORVWiseEffect::clone() const {
    return actionWithConfig(bank_, event_, flag_, parameters_, volume_);
}

void ORVWiseEffect::update(float) {
    if (!EngineConfig::getCCBAudioEnable())
        return;
    std::vector<AudioParam> parameters;
    for (const engine::Value& parameter : parameters_) {
        const engine::ValueVector& nameAndValue = parameter.asValueVector();
        if (nameAndValue.size() >= 2) {
            AudioParam& added = parameters.emplace_back();
            added.name = nameAndValue[0].asString();
            added.value = nameAndValue[1].asFloat();
        }
    }
    OrvAudio::getInstance()->setEventVolume(bank_, event_, volume_);
    OrvAudio::getInstance()->playAudio(bank_, event_, flag_, parameters);
}

ORVShakeEffect* ORVShakeEffect::create(int32_t first, int32_t second) {
    return engine::createWith<ORVShakeEffect>(&ORVShakeEffect::initWithConfig, first, second);
}

bool ORVShakeEffect::initWithConfig(int32_t first, int32_t second) {
    first_ = first;
    second_ = second;
    return true;
}

void ORVShakeEffect::update(float) {
    Vibrator::getInstance()->vibrate(first_, second_);
}

ORVShake2Effect* ORVShake2Effect::create(const std::string& pattern) {
    return engine::createWith<ORVShake2Effect>(&ORVShake2Effect::initWithConfig, pattern);
}

bool ORVShake2Effect::initWithConfig(const std::string& pattern) {
    pattern_ = pattern;
    return true;
}

void ORVShake2Effect::update(float) {
    Vibrator::getInstance()->playVibrationSequence(pattern_);
}

}  // namespace lumora
