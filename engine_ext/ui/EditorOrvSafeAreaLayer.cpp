/*
 * Keeps preview layers in step with one shared rectangle. A layer registers in its constructor and
 * leaves in its destructor, so the manager can hold plain pointers. It fetches the current
 * rectangle in init(), and the manager pushes later changes to it.
 */
#include "engine_ext/ui/EditorOrvSafeAreaLayer.h"

#include <algorithm>

EditorOrvSafeAreaLayer* EditorOrvSafeAreaLayer::create() {
    return engine::create<EditorOrvSafeAreaLayer>();
}

EditorOrvSafeAreaLayer::EditorOrvSafeAreaLayer() {
    EditorOrvSafeAreaManager::getInstance()->addOrvSafeAreaLayer(this);
}

EditorOrvSafeAreaLayer::~EditorOrvSafeAreaLayer() {
    EditorOrvSafeAreaManager::getInstance()->removeOrvSafeAreaLayer(this);
}

bool EditorOrvSafeAreaLayer::init() {
    updateSafeArea(EditorOrvSafeAreaManager::getInstance()->getSafeAreaRect());
    return true;
}

EditorOrvSafeAreaManager* EditorOrvSafeAreaManager::getInstance() {
    // This is never deleted, so layers that are destroyed late can still unregister.
    static EditorOrvSafeAreaManager* const instance = new EditorOrvSafeAreaManager;
    return instance;
}

void EditorOrvSafeAreaManager::updateSafeAreaRect(const engine::Rect& area) {
    // Keep the rectangle for layers that are created later.
    area_ = area;
    for (EditorOrvSafeAreaLayer* const layer : layers_)
        layer->updateSafeArea(area);
}

void EditorOrvSafeAreaManager::addOrvSafeAreaLayer(EditorOrvSafeAreaLayer* layer) {
    if (layer && std::find(layers_.begin(), layers_.end(), layer) == layers_.end())
        layers_.push_back(layer);
}

void EditorOrvSafeAreaManager::removeOrvSafeAreaLayer(EditorOrvSafeAreaLayer* layer) {
    std::erase(layers_, layer);
}
