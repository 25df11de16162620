#pragma once

#include <string>

#include "engine/base/RefVector.h"
#include "engine/render/Vertex.h"
#include "engine/scene/Node.h"

/// The custom event that an effect dispatches when it has run its course. Its user data is the EffectNode.
inline const std::string EVENT_EFFECTNODE_EXIT = "EVENT_EFFECTNODE_EXIT";

/// The base class of shader effects: a node that draws nothing itself, and owns a shader program and the
/// values of its uniforms. A holder (CaptureNode or LayerEffect) updates it and draws a picture through it.
class EffectNode : public engine::Node {
public:
    /// Takes the program from the program cache, or else compiles it, and enables the effect. If the program
    /// cannot be built, that is logged and the effect runs without changing the picture.
    bool init() override;

    /// Brings the uniforms up to date. The holder calls it before each draw.
    virtual void setupUniforms() {}

    virtual void setEffectEnable(bool enabled) { enabled_ = enabled; }
    virtual bool isEffectEnable() const { return enabled_; }

    /// Return the files of the two shaders. An empty vertex shader name stands for "default.vsh".
    virtual std::string getFragName() const = 0;
    virtual std::string getVertName() const = 0;
    /// Returns the program's key in the program cache.
    virtual std::string getCachedFragKey() const = 0;

    /// Updates the enabled effects of a holder's list, in order. It works on a copy, because an effect that
    /// ends may be removed from the list.
    static void updateAll(engine::RefVector<EffectNode> effects, float dt);

    /// Returns a white rectangle of this size that shows the whole of a texture that has been drawn into.
    static engine::TexturedRect capturedPicture(const engine::Size& size);

protected:
    /// The seconds between the ticks of the timers that effects run.
    static constexpr float timerInterval = 1.0f / 30;

    /// Switches the effect off and dispatches EVENT_EFFECTNODE_EXIT, which may destroy it.
    void exitEffect();

private:
    bool enabled_ = false;
};
