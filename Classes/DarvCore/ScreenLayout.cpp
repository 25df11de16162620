#include "Classes/DarvCore/ScreenLayout.h"

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/scene/Scene.h"

using engine::Director;
using engine::Node;
using engine::Rect;
using engine::Size;
using engine::Vec2;
using engine::View;

namespace {

constexpr Size design{640, 1136};
/// Surfaces that are taller than this show all of the design's width.
constexpr float tallRatio = 1.775f;
/// The shape of the screens on a surface that lies on its side.
constexpr float uprightRatio = 4.0f / 3;

/// What the last layout was made for.
Rect safeArea;

/// Moves and scales a node of the scene with its anchor point, whatever its position stands for.
void transform(Node* node, float scale, Vec2 offset) {
    const Vec2 anchor = node->isIgnoreAnchorPointForPosition() ? node->getAnchorPointInPoints() : Vec2();
    node->setPosition((node->getPosition() + anchor) * scale + offset - anchor);
    node->setScale(node->getScaleX() * scale, node->getScaleY() * scale);
}

}  // namespace

void ScreenLayout::apply(View* view) {
    const Size surface = view->getFrameSize();
    const bool liesOnItsSide = surface.width > surface.height;
    if (liesOnItsSide)
        view->setFrameSize({surface.height / uprightRatio, surface.height});
    const auto [width, height] = view->getFrameSize();
    view->setDesignResolutionSize(design.width, design.height,
                                  height / width > tallRatio ? engine::ResolutionPolicy::FixedWidth
                                                             : engine::ResolutionPolicy::FixedHeight);
    if (liesOnItsSide)
        view->setFrameSize(surface);
    safeArea = view->getSafeAreaRect();
}

bool ScreenLayout::update() {
    View* const view = Director::getInstance()->getView();
    if (view->getFrameSize().width <= 0 || view->getFrameSize().height <= 0)
        return false;
    const Size oldSize = view->getVisibleSize();
    const Rect oldSafeArea = safeArea;
    const float oldScale = view->getScaleX();
    const Vec2 oldCorner = view->pixelsToPoints(0, 0);
    apply(view);
    if (view->getVisibleSize() == oldSize && safeArea == oldSafeArea)
        return false;

    engine::Scene* const scene = Director::getInstance()->getRunningScene();
    scene->setContentSize(view->getVisibleSize());
    const float scale = oldScale / view->getScaleX();
    const Vec2 offset = view->pixelsToPoints(0, 0) - oldCorner * scale;
    for (Node* const node : scene->getChildren())
        transform(node, scale, offset);
    return true;
}
