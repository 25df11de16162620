#pragma once

#include "engine/ui/Widget.h"

namespace engine {

class Sprite;

/// A picture that a tap marks with a cross, and the next one frees of it. It is as large as its background.
class CheckBox : public Widget {
public:
    enum class EventType { Selected, Unselected };
    using Listener = std::function<void(RefCounted* sender, EventType event)>;

    static CheckBox* create();
    bool init() override;

    // Pictures. A state without one of its own shows the plain one; "" takes a picture away.

    void loadBackgroundTexture(const std::string& name, TextureSource source = TextureSource::File);
    void loadSelectedBackgroundTexture(const std::string& name, TextureSource source = TextureSource::File);
    void loadDisabledBackgroundTexture(const std::string& name, TextureSource source = TextureSource::File);
    void loadCrossTexture(const std::string& name, TextureSource source = TextureSource::File);
    void loadDisabledCrossTexture(const std::string& name, TextureSource source = TextureSource::File);

    /// Tells no listener.
    void setSelected(bool selected);
    bool isSelected() const { return selected_; }

    /// Hears of each tap, after the change.
    void setEventListener(Listener listener) { listener_ = std::move(listener); }

protected:
    ~CheckBox() override;
    void updateLook() override;
    void onTap() override;

private:
    void load(RefPtr<SpriteFrame>* picture, const std::string& name, TextureSource source);

    RefPtr<SpriteFrame> backgroundFrame_;
    RefPtr<SpriteFrame> selectedFrame_;
    RefPtr<SpriteFrame> disabledFrame_;
    RefPtr<SpriteFrame> crossFrame_;
    RefPtr<SpriteFrame> disabledCrossFrame_;
    RefPtr<Sprite> background_;
    RefPtr<Sprite> cross_;
    Listener listener_;
    bool selected_ = false;
};

}  // namespace engine
