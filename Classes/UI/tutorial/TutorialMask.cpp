/*
 * Paints a shade with holes into an off-screen texture, which the sprite itself then displays.
 * paint() lays the shade first, then the opening, the outline of the lit cells and the joints at
 * their corners. The stamps overwrite pixels instead of blending with them, so a later one wins
 * and the order matters. Places on the board pass through getScreenPoint() to reach the canvas,
 * which works because the canvas and the level screen share an origin. The canvas is kept so that
 * the whole picture can be painted again.
 */
#include "Classes/UI/tutorial/TutorialMask.h"

#include <algorithm>
#include <utility>

#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/outline/MaskOutlineBuilder.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/sprite/RenderTexture.h"
#include "engine/texture/Texture.h"
#include "engine/texture/TextureCache.h"

using namespace engine;

namespace {

constexpr char shadePicture[] = "bg_guide_1.png";
constexpr char openingPicture[] = "img_novice_1_3.png";
constexpr char outlinePicture[] = "img_novice_1_1.png";
constexpr char innerOutlinePicture[] = "img_novice_1_2.png";
constexpr char fallingDiagonalPicture[] = "img_novice_2.png";
constexpr char risingDiagonalPicture[] = "img_novice_3.png";

constexpr int shadeSide = 128;
/// Keeps the screen covered when its size is not a whole number of points.
constexpr float spareSize = 2;

/// Draws a picture around `center` in place of what is there, so that its clear parts become holes.
void stamp(const char* file, const Vec2& center, const std::optional<Size>& size = std::nullopt) {
    Sprite* const picture = Sprite::create(file);
    if (!picture)
        return;
    if (size)
        picture->setContentSize(*size);
    picture->setPosition(center);
    picture->setBlendFunc(BlendFunc::disabled);
    picture->visit(Director::getInstance()->getRenderer(), Mat4::identity, 0);
}

void paintShade(const Texture& texture) {
    // The tiles start at the lower left, and the last row and column may hang over the edge: at a
    // width of 770 pixels, x runs from 0 to 768, which makes 7 columns.
    for (int x = 0; x < texture.getPixelsWide(); x += shadeSide) {
        for (int y = 0; y < texture.getPixelsHigh(); y += shadeSide)
            stamp(shadePicture, Vec2(x, y) + Vec2(shadeSide, shadeSide) / 2);
    }
}

}  // namespace

TutorialMask* TutorialMask::create(const std::vector<Cell>& litCells, const std::optional<Opening>& opening) {
    auto* const mask = new TutorialMask(litCells, opening);
    return poolIfInitialised(mask, mask->init());
}

void TutorialMask::preload() {
    for (const char* const picture : {shadePicture, openingPicture, outlinePicture, innerOutlinePicture,
                                      fallingDiagonalPicture, risingDiagonalPicture})
        Director::getInstance()->getTextureCache()->addImage(picture);
}

Vec2 TutorialMask::getScreenPoint(const Cell& cell, const Vec2& offset) {
    // The offset is added before the conversion, so it follows any scale of the board: {45, -45}
    // leads to the cell's lower right corner, however large the board is on the screen.
    const Vec2 onBoard = CtlGridMap::getInstance()->getGridPosition(cell) + offset;
    return game::_lyGame->convertToNodeSpace(
        game::_IG_TileMap->getLyCandyNormal()->convertToWorldSpace(onBoard));
}

TutorialMask::TutorialMask(std::vector<Cell> litCells, const std::optional<Opening>& opening)
    : litCells_(std::move(litCells)), opening_(opening) {}

TutorialMask::~TutorialMask() = default;

bool TutorialMask::init() {
    const Size screen = Director::getInstance()->getWinSize();
    canvas_ = RenderTexture::create(static_cast<int>(screen.width + spareSize),
                                    static_cast<int>(screen.height + spareSize));
    if (!canvas_ || !initWithTexture(canvas_->getTexture(), {{}, canvas_->getTexture()->getContentSize()}))
        return false;
    setFlippedY(true);
    // With the anchor in the corner, a point on the canvas has the same coordinates in the level
    // screen once the mask lies at that screen's origin.
    setAnchorPoint({});
    paint();
    // The texture is empty after the app has lost its GL context.
    const auto repaint = [this](EventCustom*) {
        if (isRunning())
            paint();
    };
    Director::getInstance()->getEventDispatcher()->addCustomEventListener("event_renderer_recreated", this,
                                                                          repaint);
    return true;
}

bool TutorialMask::isLit(const Cell& cell) const {
    return std::count(litCells_.begin(), litCells_.end(), cell) > 0;
}

void TutorialMask::paint() {
    // Starts from clear, so a repaint keeps nothing of the last one. What is drawn from here to
    // end() goes to the canvas rather than the screen.
    canvas_->beginWithClear({0, 0, 0, 0});
    paintShade(*canvas_->getTexture());
    if (opening_)
        stamp(openingPicture, opening_->center, opening_->size);
    paintOutline();
    paintDiagonals();
    canvas_->end();
}

void TutorialMask::paintOutline() const {
    using PALACE_TALDRIN::Game9PalacesConstruct;
    const RefPtr<Game9PalacesConstruct> builder =
        Game9PalacesConstruct::create(outlinePicture, innerOutlinePicture, false);
    if (!builder)
        return;
    builder->setQuery([this](const Cell& cell) { return isLit(cell); });
    builder->setBlendFunc(BlendFunc::disabled);
    builder->setPositionFunc(getScreenPoint);
    builder->buildInRender(canvas_.get());
}

// Where two lit cells touch only at a corner, the outline has two pieces there, and one erases the other.
void TutorialMask::paintDiagonals() const {
    // A pair is found from its left cell alone. With just (3, 4) and (4, 5) lit, cell (3, 4) gets
    // the falling piece at its lower right corner, while (4, 5) finds nothing on its right and
    // adds no second one.
    for (const Cell& cell : litCells_) {
        if (isLit(OrvUtil::right(cell)))
            continue;
        if (!isLit(OrvUtil::down(cell)) && isLit(OrvUtil::downRight(cell)))
            stamp(fallingDiagonalPicture, getScreenPoint(cell, {board::halfCell, -board::halfCell}));
        if (!isLit(OrvUtil::up(cell)) && isLit(OrvUtil::upRight(cell)))
            stamp(risingDiagonalPicture, getScreenPoint(cell, {board::halfCell, board::halfCell}));
    }
}
