/*
 * Checks the outline that is put together from picture pieces around the cells of a region, and
 * the mask built in a similar way. A test draws the region as text; the builder asks for its cells
 * through a query and adds pieces to a layer, which drawn() turns back into text for comparison.
 * The query reads the region at the time of the call, so a test changes the region first and then
 * calls build(), reBuild() or melt(). Other tests look at pictures, layers, fades and lifetimes.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>

#include "Classes/UI/tutorial/ShadeLayer.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/outline/Game9PalacesConstruct.h"
#include "Classes/board/outline/MaskOutlineBuilder.h"
#include "engine/sprite/LayerColor.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/Picture.h"
#include "tests/tools/TestAssets.h"

namespace {

using engine::Color4B;
using engine::Node;
using engine::RefPtr;
using engine::Vec2;
using Lines = std::vector<std::string>;
using MaskBuilder = PALACE_TALDRIN::Game9PalacesConstruct;

// The two modes differ where cells touch only diagonally: framed closes each cell with its own
// corner, plain joins the two cells.
constexpr bool framed = true;
constexpr bool plain = false;

class OutlineTest : public testing::Test {
protected:
    OutlineTest() {
        assets.paint("hole.png", 270, 270, [](int, int) { return Color4B{255, 0, 0, 255}; });
        assets.paint("island.png", 270, 270, [](int, int) { return Color4B{0, 0, 255, 255}; });
        assets.paint("single.png", 90, 30, [](int, int) { return Color4B{0, 255, 0, 255}; });
        stage.scene()->addChild(layer.get());
    }

    /// The region is drawn with "#", from the top left corner of the board.
    OutlineBuilder::Query inRegion() {
        // A negative coordinate becomes a huge unsigned number, so the one comparison with the
        // size rejects cells on both sides. Rows may differ in length.
        return [this](const Cell& cell) {
            const auto x = static_cast<size_t>(cell.x), y = static_cast<size_t>(cell.y);
            return y < region.size() && x < region[y].size() && region[y][x] == '#';
        };
    }

    // Builds the outline of `cells` on an emptied layer. Hole and island pieces both go to this
    // one layer, so that drawn() sees them all. The builder is returned for tests that change the
    // region and build further.
    RefPtr<Game9PalacesConstruct> outline(const Lines& cells, bool mode = framed) {
        region = cells;
        layer->removeAllChildren();
        const RefPtr builder(Game9PalacesConstruct::create("hole.png", "island.png", mode));
        builder->setQuery(inRegion());
        builder->setLayer(layer.get(), layer.get(), 7);
        builder->build();
        return builder;
    }

    // The cast is unchecked, so the parent may hold nothing but pieces.
    static std::vector<GamePalace*> piecesOn(const Node& parent) {
        std::vector<GamePalace*> pieces;
        for (Node* child : parent.getChildren())
            pieces.push_back(static_cast<GamePalace*>(child));
        return pieces;
    }

    /// Returns the corner point that a piece lies on, counted from the top left corner of the board.
    static Vec2 cornerOf(const Node* piece) {
        // The engine's y goes up while the rows go down, hence the swapped subtraction for y. A
        // piece half a cell left of and above the centre of the first cell gives {0, 0}; one half
        // a cell right of and below it gives {1, 1}.
        const Vec2 fromFirstCell = piece->getPosition() - CtlGridMap::getInstance()->getGridPosition({0, 0});
        return {(fromFirstCell.x + board::halfCell) / board::cellSize,
                (board::halfCell - fromFirstCell.y) / board::cellSize};
    }

    /// Returns the column and the row of its picture that a piece shows.
    static Vec2 cutOf(const GamePalace* piece) {
        // Dividing by the size of the piece itself makes this work for pictures of different
        // sizes: the pieces of "hole.png" measure 90, those of "single.png" 10.
        const Vec2 cut = piece->getTextureRect().origin / piece->getContentSize().width;
        return {std::round(cut.x), std::round(cut.y)};
    }

    GamePalace* pieceAt(const Vec2& corner) const {
        // The first match in child order wins, so the second piece on a shared corner can't be
        // reached this way.
        for (GamePalace* piece : piecesOn(*layer)) {
            if (cornerOf(piece) == corner)
                return piece;
        }
        return nullptr;
    }

    /// Draws the pieces' numbers on their corner points. Both bottom edges count as 7.
    Lines drawn() const {
        // A region of h rows and w columns has (h + 1) * (w + 1) corner points, stored row by row.
        // A corner may hold two pieces, which are sorted and joined, as in "0+8".
        std::vector<std::vector<int>> corners((region.size() + 1) * (region[0].size() + 1));
        const size_t width = region[0].size() + 1;
        for (const GamePalace* piece : piecesOn(*layer)) {
            const int code = static_cast<int>(piece->getPalacePosition());
            const Vec2 corner = cornerOf(piece);
            corners.at(size_t(corner.y) * width + size_t(corner.x)).push_back(code == 10 ? 7 : code);
        }
        Lines lines(region.size() + 1);
        for (size_t i = 0; i < corners.size(); i++) {
            std::sort(corners[i].begin(), corners[i].end());
            std::string text;
            for (const int code : corners[i])
                text += (text.empty() ? "" : "+") + std::to_string(code);
            lines[i / width] += (i % width ? " " : "") + (text.empty() ? "." : text);
        }
        return lines;
    }

    void wait(float seconds) { stage.step(static_cast<int>(seconds / SteppedEngine::frameSeconds)); }

    TestAssets assets;
    Lines region;
    SteppedEngine stage;
    RefPtr<Node> layer{Node::create()};
};

// A piece depends on the four cells around its corner point. In the fifth shape the middle point
// has cells above left and below right: framed gives 8 for the end of the first and 0 for the
// start of the second, plain gives the inner corners 11 and 15.
TEST_F(OutlineTest, ChoosesThePiecesOfEachShape) {
    const struct {
        Lines cells;
        Lines pieces;
        /// Empty if the plain outline is the same.
        Lines plainPieces = {};
    } shapes[] = {
        {{"#"}, {"0 2", "6 8"}},
        {{"##", "##"}, {"0 1 2", "14 4 12", "6 7 8"}},
        {{"###", "#.#", "###"}, {"0 1 1 2", "14 9 11 12", "14 15 17 12", "6 7 7 8"}},
        {{".#.", "###", ".#."}, {". 0 2 .", "0 17 15 2", "6 11 9 8", ". 6 8 ."}},
        {{"#.", ".#"}, {"0 2 .", "6 0+8 2", ". 6 8"}, {"0 2 .", "6 11+15 2", ". 6 8"}},
        {{".#", "#."}, {". 0 2", "0 2+6 8", "6 8 ."}, {". 0 2", "0 9+17 8", "6 8 ."}},
    };
    for (const auto& shape : shapes) {
        outline(shape.cells, framed);
        EXPECT_EQ(drawn(), shape.pieces);
        outline(shape.cells, plain);
        EXPECT_EQ(drawn(), shape.plainPieces.empty() ? shape.pieces : shape.plainPieces);
    }
}

TEST_F(OutlineTest, EndsAtTheBordersOfTheBoard) {
    const auto builder = outline({"."});
    // The query also says yes outside the board, so the builder itself must stop at the border.
    // Melting a cell out there must not change the number of pieces.
    builder->setQuery([](const Cell&) { return true; });
    builder->build();
    builder->melt({-1, 20});

    EXPECT_EQ(layer->getChildren().size(), (board::columns + 1) * (board::rows + 1));
    EXPECT_EQ(pieceAt({9, 10})->getPalacePosition(), PALACES_POS::islandBottomRight);
}

TEST_F(OutlineTest, MeltingLeavesTheOutlineOfWhatRemains) {
    for (unsigned neighbors = 0; neighbors < 256; neighbors++) {
        Lines cells = {"...", ".#.", "..."};
        for (int i = 0; i < 8; i++) {
            // Skips place 4, the cell in the middle. Bit 4 becomes place 5, which is row 1, column
            // 2: the right neighbor.
            const int place = i < 4 ? i : i + 1;
            cells[place / 3][place % 3] = neighbors >> i & 1 ? '#' : '.';
        }
        const auto builder = outline(cells);
        // The cell leaves the region before melt(), so the query already answers without it. The
        // result must equal an outline built afresh from the same region.
        region[1][1] = '.';
        builder->melt({1, 1});
        const Lines melted = drawn();

        outline(Lines(region));
        ASSERT_EQ(melted, drawn()) << testing::PrintToString(cells);
    }
}

TEST_F(OutlineTest, BuildingAgainAddsNothingAndRebuildingFollowsTheRegion) {
    const auto builder = outline({"##"});
    builder->build();
    EXPECT_EQ(drawn(), (Lines{"0 1 2", "6 7 8"}));

    layer->setOpacity(200);
    region = {".#"};
    builder->reBuild();
    EXPECT_EQ(drawn(), (Lines{". 0 2", ". 6 8"}));
    EXPECT_EQ(layer->getOpacity(), 200);
}

// A column of two cells has six corner points: the four ends take island pieces, the two side
// edges hole pieces. The hole's numbers start at 9, so the left edge, 14, is number 5 of its
// picture: column 5 % 3 = 2, row 5 / 3 = 1.
TEST_F(OutlineTest, TheHolesPiecesGoToTheFirstLayerAndTheIslandsToTheSecond) {
    const RefPtr<Node> second(Node::create());
    const auto builder = outline({"."});
    region = {"#", "#"};
    builder->setLayer(layer.get(), second.get(), 103);
    builder->setPalaceScale(0.75f);
    builder->build();

    ASSERT_EQ(layer->getChildren().size(), 2);
    EXPECT_EQ(second->getChildren().size(), 4);
    const GamePalace* leftEdge = pieceAt({0, 1});
    EXPECT_THAT(leftEdge->getTexture()->getPath(), testing::EndsWith("hole.png"));
    EXPECT_EQ(cutOf(leftEdge), Vec2(2, 1));
    EXPECT_EQ(leftEdge->getContentSize(), engine::Size(90, 90));
    EXPECT_EQ(leftEdge->getLocalZOrder(), 103);
    EXPECT_EQ(leftEdge->getScaleX(), 0.75f);
    EXPECT_THAT(piecesOn(*second)[0]->getTexture()->getPath(), testing::EndsWith("island.png"));
}

TEST_F(OutlineTest, ASinglePictureHasVariantsForTheTop) {
    const auto builder = outline({"."}, plain);
    // Changes only the pictures; the query and the layer from outline() stay in force. The single
    // picture has nine columns: 0 to 2 for the island, 3 to 5 for the hole and 6 to 8 for the top.
    // Piece 17 is number 8 of the hole, so it lies at column 3 + 2, row 2.
    ASSERT_TRUE(builder->init("single.png", ""));
    region = {".#.", "###"};
    const auto cutAt = [&](float x, float y) { return cutOf(pieceAt({x, y})); };

    builder->build();
    EXPECT_EQ(cutAt(1, 0), Vec2(0, 0));
    EXPECT_EQ(cutAt(1, 1), Vec2(5, 2));
    EXPECT_EQ(cutAt(2, 1), Vec2(6, 1)) << "the board has no tile above and to the right";

    builder->setQueryIsTop([](const Cell&) { return true; });
    builder->reBuild();
    EXPECT_EQ(cutAt(1, 0), Vec2(6, 0));
    EXPECT_EQ(cutAt(2, 0), Vec2(8, 0));
    EXPECT_EQ(cutAt(1, 1), Vec2(8, 1));
    EXPECT_EQ(cutAt(3, 2), Vec2(2, 2));
}

TEST_F(OutlineTest, IsInvisibleUntilItFadesIn) {
    const auto builder = outline({"#"});
    const GamePalace* piece = pieceAt({0, 0});
    builder->playInAni(0.5f);
    // The argument is a delay: the piece is still invisible shortly before 0.5 seconds.
    wait(0.45f);
    EXPECT_EQ(piece->getDisplayedOpacity(), 0);
    wait(0.65f);
    EXPECT_EQ(piece->getDisplayedOpacity(), 255);

    builder->playOutAni(0);
    wait(0.6f);
    EXPECT_EQ(piece->getDisplayedOpacity(), 0);
}

TEST_F(OutlineTest, AHiddenOutlineFlashesAtOneCell) {
    const auto builder = outline({"##"});
    builder->hiddenAllPalaces();
    builder->palaceInOut({0, 0}, 0.4f, 0.4f, 0);
    // This piece lies between both cells, so it flashes with the first one. The piece at {2, 0}
    // touches only the second cell and stays hidden.
    const GamePalace* shared = pieceAt({1, 0});

    wait(0.22f);
    EXPECT_TRUE(shared->isVisible());
    EXPECT_NEAR(shared->getOpacity(), 128, 25);
    EXPECT_FALSE(pieceAt({2, 0})->isVisible());
    wait(0.7f);
    EXPECT_EQ(shared->getOpacity(), 0);
}

TEST_F(OutlineTest, TheLightSweepsAndThenRests) {
    const auto builder = outline({"#"});
    // The light moves by 0.4 a second: 0.4 after 1 second, 0.72 after 1.8. It rests at 9.7 and 9.9
    // seconds in all, and half a second later a new sweep has reached 0.5 * 0.4 = 0.2.
    const std::pair<float, float> steps[] = {{1, 0.4f}, {0.8f, 0.72f}, {7.9f, 0}, {0.2f, 0}, {0.5f, 0.2f}};
    for (const auto& [seconds, fraction] : steps) {
        builder->update(seconds);
        EXPECT_NEAR(GamePalace::getFlashFract(), fraction, 0.001f);
    }
}

TEST_F(OutlineTest, OutlivesItsLayerAndItsPieces) {
    const auto builder = outline({"##"});
    // Drops the test's own reference and then the scene's, so the builder is left without a living
    // layer. The calls below must get by without one.
    layer = nullptr;
    stage.clear();

    builder->palaceInOut({0, 0}, 1, 1, 0);
    builder->melt({0, 0});
    builder->playOutAni(0);

    layer = Node::create();
    builder->reset();
    builder->setLayer(layer.get(), layer.get(), 1);
    builder->build();
    EXPECT_EQ(drawn(), (Lines{"0 1 2", "6 7 8"}));
}

TEST_F(OutlineTest, AMissingPictureGivesNoBuilder) {
    const LogCapture log;
    EXPECT_EQ(Game9PalacesConstruct::create("hole.png", "lost.png", framed), nullptr);
    EXPECT_EQ(Game9PalacesConstruct::create("lost.png", "", plain), nullptr);
    EXPECT_EQ(MaskBuilder::create("island.png", "lost.png", plain), nullptr);
}

TEST_F(OutlineTest, TheMaskIsDrawnIntoATextureAsOftenAsAskedFor) {
    Picture picture(stage, 200, 200);
    region = {"#", "#"};
    // The mask takes the island picture first, the other way round from Game9PalacesConstruct.
    const RefPtr mask(MaskBuilder::create("island.png", "hole.png", plain));
    mask->setQuery(inRegion());
    mask->setPositionFunc(
        [](const Cell& cell, const Vec2& offset) { return Vec2(50, 145 - cell.y * 90) + offset; });
    auto* texture = engine::RenderTexture::create(200, 200);
    texture->setPosition(100, 100);
    layer->addChild(texture);

    for (int round = 0; round < 2; round++) {
        // Clearing to green in each round keeps the first drawing from passing for the second. The
        // cells are centred at x = 50, so the outline ends well before x = 190.
        texture->beginWithClear({0, 1, 0, 1});
        mask->buildInRender(texture);
        texture->end();
        picture.take();
        EXPECT_EQ(picture.pixel(10, 190), engine::blue);
        EXPECT_EQ(picture.pixel(10, 100), engine::red);
        EXPECT_EQ(picture.pixel(190, 100), engine::green);
    }
}

TEST_F(OutlineTest, TheMasksPiecesCanBeNodesThatDisappear) {
    region = {"#", "#"};
    const RefPtr mask(MaskBuilder::create("island.png", "hole.png", plain));
    mask->setQuery(inRegion());
    mask->setLayer(layer.get(), 3);
    mask->build();
    const Node& corners = *layer->getChildren().at(0);
    EXPECT_EQ(corners.getChildren().size(), 4);

    // The fade is over after 0.2 + 0.1 seconds. The two corners left after clear() are those of
    // the fading cell.
    mask->disappear({0, 0}, 0.2f, 0.1f);
    mask->clear();
    wait(0.4f);
    ASSERT_EQ(corners.getChildren().size(), 2);
    EXPECT_EQ(corners.getChildren().at(0)->getOpacity(), 0);
}

TEST(ShadeLayerTest, ShadesAllButTheLatestRectangles) {
    SteppedEngine stage;
    Picture picture(stage, 100, 100);
    stage.scene()->addChild(engine::LayerColor::create({255, 255, 255, 255}));
    ShadeLayer* shade = ShadeLayer::create();
    stage.scene()->addChild(shade);

    shade->setHighlightRect({{10, 10, 20, 20}});
    // Replaces the first rectangle, so (20, 20) is shaded again: 51 is a fifth of 255. The last
    // rectangle reaches beyond the screen.
    shade->setHighlightRect({{10, 60, 20, 20}, {80, 80, 500, 500}});
    picture.take();

    EXPECT_NEAR(picture.color(20, 20).r, 51, 1);
    EXPECT_EQ(picture.color(20, 70).r, 255);
    EXPECT_EQ(picture.color(99, 99).r, 255);
}

}  // namespace
