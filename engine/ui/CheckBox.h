#pragma once

#include "engine/ui/Widget.h"

namespace engine {

class Sprite;

/// A check box. Each tap toggles a cross over the background image, which also determines the size.
class CheckBox : public Widget {
public:
    enum class EventType { Selected, Unselected };
    using Listener = std::function<void(RefCounted* sender, EventType event)>;

    static CheckBox* create();
    bool init() override;

    // Image setters. A state without its own image shows the normal one. An empty name removes the image.
    // If several sprite sheets have a frame of that name, the one of `sheet` is shown.

    void loadBackgroundTexture(const std::string& name, TextureSource source = TextureSource::File,
                               const std::string& sheet = "");
    void loadSelectedBackgroundTexture(const std::string& name, TextureSource source = TextureSource::File,
                                       const std::string& sheet = "");
    void loadDisabledBackgroundTexture(const std::string& name, TextureSource source = TextureSource::File,
                                       const std::string& sheet = "");
    void loadCrossTexture(const std::string& name, TextureSource source = TextureSource::File,
                          const std::string& sheet = "");
    void loadDisabledCrossTexture(const std::string& name, TextureSource source = TextureSource::File,
                                  const std::string& sheet = "");

    /// Sets the state without notifying the listener.
    void setSelected(bool selected);
    bool isSelected() const { return selected_; }

    /// Sets the listener, which is notified of each tap after the state has changed.
    void setEventListener(Listener listener) { listener_ = std::move(listener); }

protected:
    ~CheckBox() override;
    void updateLook() override;
    void onTap() override;

private:
    void load(RefPtr<SpriteFrame>* picture, const std::string& name, TextureSource source,
              const std::string& sheet);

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
