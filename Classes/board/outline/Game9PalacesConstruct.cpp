/*
 * Draws the border of a region as sprites on one or two layers and fades it, as a whole or cell by
 * cell. The base class decides which piece belongs on which corner and calls placePiece(), which
 * cuts the piece from the pictures and adds it to a layer. The query and the layers must therefore
 * be set before build(). Whole layers fade through their own opacity, while the palace methods
 * fade the single pieces that the base class has recorded for a cell.
 */
#include "Classes/board/outline/Game9PalacesConstruct.h"

#include <cmath>

#include "Classes/board/CtlGameLose.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/game/OrvUtil.h"
#include "engine/actions/ActionColor.h"
#include "engine/actions/ActionCompound.h"

using engine::DelayTime;
using engine::FadeIn;
using engine::FadeOut;
using engine::Node;
using engine::Sequence;

namespace {

constexpr float layerFadeSeconds = 0.5f;

// The light covers 0.4 of its way per second and stops once past 0.7, after about 1.75 seconds. It
// then rests for 8 seconds.
constexpr float flashSpeed = 0.4f;
constexpr float flashEnd = 0.7f;
constexpr float flashRestSeconds = 8;

Sequence* after(float delay, engine::FiniteTimeAction* action) {
    return Sequence::create({DelayTime::create(delay), action});
}

}  // namespace

Game9PalacesConstruct* Game9PalacesConstruct::create(const std::string& first, const std::string& second,
                                                     bool framed) {
    auto* builder = new Game9PalacesConstruct(framed);
    return engine::poolIfInitialised(builder, builder->init(first, second));
}

bool Game9PalacesConstruct::init(const std::string& first, const std::string& second) {
    reset();
    auto factory = Game9PalacesFactory::load(first, second);
    if (!factory)
        return false;
    // The pictures are replaced only after both have loaded, so a failure leaves the old factory
    // in use. The pieces are forgotten in either case.
    factory_ = std::move(factory);
    return true;
}

void Game9PalacesConstruct::setLayer(Node* first, Node* second, int zOrder) {
    firstLayer_ = first;
    secondLayer_ = second;
    zOrder_ = zOrder;
}

void Game9PalacesConstruct::build() {
    OutlineBuilder::build();
    for (const auto& layer : layers()) {
        // Without cascading, the opacity of a layer would not reach the pieces on it.
        layer->setCascadeOpacityEnabled(true);
        layer->setOpacity(0);
    }
}

void Game9PalacesConstruct::reBuild() {
    if (CtlWinCondition::getInstance()->isPopGameWinLy() || CtlGameLose::getInstance()->isPopGameLose())
        return;
    // The old pieces must go first, since their corners would count as taken and the new ones
    // would be left out.
    clear();
    // The base version is called on purpose: this class's build() would make the layers
    // transparent again.
    OutlineBuilder::build();
}

void Game9PalacesConstruct::hiddenAllPalaces() {
    for (const auto& piece : allPieces())
        piece->setVisible(false);
}

void Game9PalacesConstruct::playInAni(float delay) {
    for (const auto& layer : layers())
        layer->runAction(after(delay, FadeIn::create(layerFadeSeconds)));
}

void Game9PalacesConstruct::playOutAni(float delay) {
    for (const auto& layer : layers()) {
        // Set here as well, so that layers which did not go through build() fade together with
        // their children.
        layer->setCascadeOpacityEnabled(true);
        layer->runAction(after(delay, FadeOut::create(layerFadeSeconds)));
    }
}

void Game9PalacesConstruct::palaceAppear(const Cell& cell, float fadeIn, float delay) {
    for (const auto& piece : piecesAt(cell)) {
        // The piece vanishes at once, not when the delay is over, so it stays unseen until it
        // fades in.
        piece->setOpacity(0);
        piece->runAction(after(delay, FadeIn::create(fadeIn)));
    }
}

void Game9PalacesConstruct::palaceDissapper(const Cell& cell, float fadeOut, float delay) {
    // The pieces stay on their layer and in the records at zero opacity, so their corners still
    // count as taken.
    for (const auto& piece : piecesAt(cell))
        piece->runAction(after(delay, FadeOut::create(fadeOut)));
}

void Game9PalacesConstruct::palaceInOut(const Cell& cell, float fadeIn, float fadeOut, float delay) {
    for (const auto& piece : piecesAt(cell)) {
        // A hidden piece is still opaque, and would have nothing to fade in from.
        if (!piece->isVisible())
            piece->setOpacity(0);
        piece->setVisible(true);
        piece->runAction(
            Sequence::create({DelayTime::create(delay), FadeIn::create(fadeIn), FadeOut::create(fadeOut)}));
    }
}

// The fraction is shared by all pieces of the process. If several builders were updated in one
// frame, the last would win.
void Game9PalacesConstruct::update(float dt) {
    flashClock_ += dt;
    if (flashStart_ > 0) {
        if (flashClock_ - flashStart_ < flashRestSeconds) {
            GamePalace::setFlashFract(0);
            return;
        }
        // The rest is over, and the light starts again from zero.
        flashClock_ = 0;
        flashStart_ = 0;
    }
    const float fraction = std::fmod(flashClock_ * flashSpeed, 1.0f);
    // The clock is well above zero here, so a start of 0 can stand for a moving light.
    if (fraction > flashEnd)
        flashStart_ = flashClock_;
    GamePalace::setFlashFract(fraction);
}

GamePalace* Game9PalacesConstruct::placePiece(const Cell& cell, PALACES_POS position,
                                              const engine::Vec2& offset) {
    GamePalace* piece = factory_->getPalaces(position, usesTopVariant(cell, position));
    // The scale changes only the size of the piece. The distance between pieces stays that of the
    // board.
    piece->setPosition(CtlGridMap::getInstance()->getGridPosition(cell) + offset);
    piece->setScale(scale_);
    // With two pictures, island pieces go on the second layer and hole pieces on the first. A
    // single picture uses the first layer alone.
    const auto& layer = factory_->hasTwoPictures() && isIslandPiece(position) ? secondLayer_ : firstLayer_;
    if (layer)
        layer->addChild(piece, zOrder_);
    return piece;
}

bool Game9PalacesConstruct::usesTopVariant(const Cell& cell, PALACES_POS position) const {
    if (isTop_ && isTop_(cell))
        return true;
    // In an outline without a frame, this piece sits where the upper left neighbour is inside and
    // the one above is not. It gets the top variant if the map has no tile to the upper right.
    // With two pictures the answer has no effect.
    return !isFramed() && position == PALACES_POS::holeBottomLeft &&
           !CtlGridMap::getInstance()->getTile(OrvUtil::upRight(cell));
}

std::vector<engine::RefPtr<Node>> Game9PalacesConstruct::layers() const {
    std::vector<engine::RefPtr<Node>> layers;
    if (firstLayer_)
        layers.emplace_back(firstLayer_.get());
    // A node that serves as both layers is listed once, or each fade would run on it twice.
    if (secondLayer_ && secondLayer_ != firstLayer_)
        layers.emplace_back(secondLayer_.get());
    return layers;
}
