#pragma once

#include <cstdint>
#include <string>

#include "engine/base/Value.h"
#include "lumora/actions/TimelineInstant.h"

/// The actions of a sequence's sound and vibration channels. They do not affect any node.
namespace lumora {

/// Plays the sound with the given file name. The extension is ignored.
class ORVSoundEffect : public TimelineInstant {
public:
    static ORVSoundEffect* actionWithSoundFile(const std::string& file, float first, float second,
                                               float third);
    bool initWithSoundFile(const std::string& file, float first, float second, float third);
    ORVSoundEffect* clone() const override;
    void update(float) override;

private:
    std::string file_;
    // Stored with the sound but unused.
    float numbers_[3] = {};
};

/// Plays a sound bank event. Each parameter is a [name, value] list; shorter lists are skipped.
class ORVWiseEffect : public TimelineInstant {
public:
    static ORVWiseEffect* actionWithConfig(const std::string& bank, const std::string& event, bool flag,
                                           const engine::ValueVector& parameters, int32_t volume);
    bool initWithConfig(const std::string& bank, const std::string& event, bool flag,
                        const engine::ValueVector& parameters, int32_t volume);
    ORVWiseEffect* clone() const override;
    void update(float) override;

private:
    std::string bank_;
    std::string event_;
    bool flag_ = false;
    engine::ValueVector parameters_;
    int32_t volume_ = 0;
};

class ORVShakeEffect : public TimelineInstant {
public:
    static ORVShakeEffect* create(int32_t first, int32_t second);
    bool initWithConfig(int32_t first, int32_t second);
    ORVShakeEffect* clone() const override { return create(first_, second_); }
    void update(float) override;

private:
    int32_t first_ = 0;
    int32_t second_ = 0;
};

class ORVShake2Effect : public TimelineInstant {
public:
    static ORVShake2Effect* create(const std::string& pattern);
    bool initWithConfig(const std::string& pattern);
    ORVShake2Effect* clone() const override { return create(pattern_); }
    void update(float) override;

private:
    std::string pattern_;
};

}  // namespace lumora
