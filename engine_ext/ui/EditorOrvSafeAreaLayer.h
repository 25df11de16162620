#pragma once

#include <vector>

#include "engine_ext/ui/OrvSafeAreaLayer.h"

/// The safe-area layer of a preview: it follows the rectangle of EditorOrvSafeAreaManager for as long as it
/// lives.
class EditorOrvSafeAreaLayer : public OrvSafeAreaLayer {
public:
    static EditorOrvSafeAreaLayer* create();
    EditorOrvSafeAreaLayer();
    bool init() override;

    void updateSafeArea(const engine::Rect& area) { applySafeArea(area); }

protected:
    ~EditorOrvSafeAreaLayer() override;
};

/// The one rectangle of all previews. Zero until it is set.
class EditorOrvSafeAreaManager {
public:
    static EditorOrvSafeAreaManager* getInstance();

    engine::Rect getSafeAreaRect() const { return area_; }
    /// Moves every live layer.
    void updateSafeAreaRect(const engine::Rect& area);

    /// Layers call these themselves. Null, and a layer that is listed already, change nothing.
    void addOrvSafeAreaLayer(EditorOrvSafeAreaLayer* layer);
    void removeOrvSafeAreaLayer(EditorOrvSafeAreaLayer* layer);

private:
    EditorOrvSafeAreaManager() = default;

    engine::Rect area_;
    std::vector<EditorOrvSafeAreaLayer*> layers_;
};
