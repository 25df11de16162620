#pragma once

#include <string>
#include <vector>

#include "engine/texture/TextureCache.h"
#include "lumora/bake/OrvBakeNode.h"
#include "lumora/bake/OrvSpineBakeManage.h"
#include "tests/engine/PictureTest.h"
#include "tests/lumora/bake/SquareFigure.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"

/// Plays small animations of squares on a view of 100 x 100 points, and keeps what the nodes tell.
class BakeNodeTest : public engine::PictureTest {
protected:
    BakeNodeTest() {
        openPicture(100, 100);
        assets.paint("white.png", 2, 2, [](int, int) { return engine::white; });
    }
    ~BakeNodeTest() override { OrvSpineBakeManage::destoryInstance(); }

    /// Adds a node that plays from a new bake file of these animations.
    engine::RefPtr<OrvBakeNode> addFigure(const std::vector<SquareAnimation>& animations,
                                          const std::string& file = "figure") {
        writeBakeFile(assets.path(file + ".obk"), animations);
        OrvBakeNode* const node = OrvBakeNode::create();
        node->setBakeDataFile(file + ".obk");
        node->setTexture(director->getTextureCache()->addImage("white.png"));
        node->setOBNListener([this](const std::string& animation, OBN_STATE state) {
            heard.push_back(animation + " " + std::to_string(state));
        });
        scene->addChild(node);
        return node;
    }

    /// Returns the colour in the middle of a square whose lower left corner is at (x, y), in a new picture.
    engine::Color3B squareAt(int x, int y) {
        drawFrames();
        return color(x + SquareSlot::size / 2, y + SquareSlot::size / 2);
    }

    LogCapture log;
    TestAssets assets;
    std::vector<std::string> heard;  ///< "ANIMATION STATE"
};
