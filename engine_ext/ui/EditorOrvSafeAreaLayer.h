#pragma once

#include <vector>

#include "engine_ext/ui/OrvSafeAreaLayer.h"

/// The safe-area layer used in previews. It follows the rectangle of EditorOrvSafeAreaManager
/// throughout its lifetime.
class EditorOrvSafeAreaLayer : public OrvSafeAreaLayer {
public:
    static EditorOrvSafeAreaLayer* create();
    EditorOrvSafeAreaLayer();
    bool init() override;

    void updateSafeArea(const engine::Rect& area) { applySafeArea(area); }

protected:
    ~EditorOrvSafeAreaLayer() override;
};

/// Holds the safe-area rectangle that all previews share. The rectangle is zero until it is set.
class EditorOrvSafeAreaManager {
public:
    static EditorOrvSafeAreaManager* getInstance();

    engine::Rect getSafeAreaRect() const { return area_; }
    /// Sets the rectangle and applies it to every existing layer.
    void updateSafeAreaRect(const engine::Rect& area);

    /// Layers register and unregister themselves with these. Adding null or an already registered
    /// layer does nothing.
    void addOrvSafeAreaLayer(EditorOrvSafeAreaLayer* layer);
    void removeOrvSafeAreaLayer(EditorOrvSafeAreaLayer* layer);

private:
    EditorOrvSafeAreaManager() = default;

    engine::Rect area_;
    std::vector<EditorOrvSafeAreaLayer*> layers_;
};
