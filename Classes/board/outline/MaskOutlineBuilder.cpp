/*
 * Builds an outline either as sprites on two layers of its own or straight into a render texture.
 * Both ways go through the base class, which calls placePiece() for each piece, and rendering_
 * decides there whether the piece is drawn at once or added to a layer.
 */
#include "Classes/board/outline/MaskOutlineBuilder.h"

#include "Classes/board/CtlGridMap.h"
#include "engine/actions/ActionColor.h"
#include "engine/actions/ActionEase.h"
#include "engine/app/Director.h"

namespace PALACE_TALDRIN {

Game9PalacesConstruct* Game9PalacesConstruct::create(const std::string& first, const std::string& second,
                                                     bool framed) {
    auto* builder = new Game9PalacesConstruct(framed);
    return engine::poolIfInitialised(builder, builder->init(first, second));
}

bool Game9PalacesConstruct::init(const std::string& first, const std::string& second) {
    reset();
    // The factory expects the hole first, so the two names change places.
    const auto factory = Game9PalacesFactory::load(second, first);
    return factory && init(*factory);
}

bool Game9PalacesConstruct::init(const Game9PalacesFactory& factory) {
    reset();
    factory_ = factory;
    return true;
}

void Game9PalacesConstruct::setLayer(engine::Node* parent, int zOrder) {
    for (auto* layer : {&islandLayer_, &holeLayer_}) {
        *layer = engine::Node::create();
        // The members hold the nodes only weakly, so it is the parent that keeps them alive.
        parent->addChild(layer->get(), zOrder);
    }
}

void Game9PalacesConstruct::buildInRender(engine::RenderTexture* /*texture*/) {
    rendering_ = true;
    build();
    // The drawn pieces have no parent and are not needed again. If their records stayed, a later
    // drawing would find the corners taken.
    reset();
}

void Game9PalacesConstruct::disappear(const Cell& cell, float duration, float delay) {
    constexpr float easeRate = 3;
    // The delay lengthens the fade and is no pause before it. The easing cubes the progress, so at
    // half time only an eighth of the fade is done.
    for (const auto& piece : takePiecesAt(cell))
        piece->runAction(engine::EaseIn::create(engine::FadeTo::create(duration + delay, 0), easeRate));
}

GamePalace* Game9PalacesConstruct::placePiece(const Cell& cell, PALACES_POS position,
                                              const engine::Vec2& offset) {
    GamePalace* piece = factory_->getPalaces(position);
    piece->setPosition(rendering_ && positionFunc_
                           ? positionFunc_(cell, offset)
                           : CtlGridMap::getInstance()->getGridPosition(cell) + offset);
    if (rendering_) {
        piece->setBlendFunc(blend_);
        // With the identity as parent transform, the piece's own position alone decides where it
        // lands.
        piece->visit(engine::Director::getInstance()->getRenderer(), engine::Mat4::identity, 0);
    } else if (const auto& layer = isIslandPiece(position) ? islandLayer_ : holeLayer_) {
        layer->addChild(piece);
    }
    return piece;
}

}  // namespace PALACE_TALDRIN
