#pragma once

#include "Classes/effects/visual/shaders/EffectNode.h"
#include "engine/base/RefPtr.h"
#include "engine/render/RenderCommand.h"

/// A node that draws everything below it once more, as if seen through moving water. It needs no holder.
///
/// It keeps its copy of the screen in the texture of "fx_tex_noise_1.png", so that picture is of no use to
/// anything else.
class WaterWave : public EffectNode {
public:
    /// Returns null if the program or the picture cannot be loaded.
    static engine::RefPtr<WaterWave> createWaterWave();
    bool init() override;

    /// Sets the colour that the copy is multiplied by. Its alpha is the opacity of the copy.
    virtual void setColor(const engine::Color4F& color) { tint_ = color; }
    using EffectNode::setColor;

    void update(float dt) override { seconds_ += dt; }
    void draw(engine::Renderer* renderer, const engine::Mat4& transform, uint32_t flags) override;

    std::string getFragName() const override { return "wave.fsh"; }
    std::string getVertName() const override { return "wave.vsh"; }
    std::string getCachedFragKey() const override { return "waterWave"; }

protected:
    WaterWave();
    ~WaterWave() override;

private:
    void copyScreen() const;

    engine::RefPtr<engine::Texture> screenCopy_;
    engine::Color4F tint_;
    float seconds_ = 0;
    engine::CustomCommand copyCommand_;
};
