/*
 * Checks the node loaders against a table that pairs a type name of a scene file with the C++
 * class its node must have. One test builds a one-node scene per row and compares the class of the
 * result; the other sets a long list of property names, with empty values of many kinds, on a root
 * of that type and puts the node into the running scene. Both walk the same table, so a new row is
 * covered by both without further code.
 */
#include <typeinfo>

#include "engine/label/Label.h"
#include "engine/particle/ParticleSystemQuad.h"
#include "engine/scene/BlockTouchLayer.h"
#include "engine/sprite/LayerGradient.h"
#include "engine/sprite/Menu.h"
#include "engine/sprite/MenuItemImage.h"
#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Scale9Sprite.h"
#include "engine/sprite/VideoPlayer.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/ControlButton.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TableView.h"
#include "engine_ext/clipping/MatteNode.h"
#include "engine_ext/clipping/MatteRenderNode.h"
#include "engine_ext/clipping/PolygonClippingNode.h"
#include "engine_ext/label/LabelPlus.h"
#include "engine_ext/label/OrvLabel.h"
#include "engine_ext/oparticle/OParticleSystem.h"
#include "engine_ext/particle/PyrelEngineParticleSystemQuad.h"
#include "engine_ext/sprite/KelmFrameActionSprite.h"
#include "engine_ext/sprite/SpriteI18n.h"
#include "engine_ext/sprite/TiledPolygonSprite.h"
#include "engine_ext/ui/ORVEditBox.h"
#include "engine_ext/ui/ORVNodeButton.h"
#include "engine_ext/ui/OrvSafeAreaLayer.h"
#include "lumora/bake/OrvBakeNode.h"
#include "skeleton/SkeletonNode.h"
#include "skeleton/SkeletonNode4.h"
#include "tests/lumora/LoaderTest.h"

namespace lumora {
namespace {

using namespace values;

// typeid of a class gives an object that lives until the program ends, so the pairs may hold
// references to it, but the class must be complete, hence the many includes. Two names can share a
// class: CCLabelBMFont and CCLabelTTF must both give a Label.
const std::pair<const char*, const std::type_info&> nodeTypes[] = {
    {"CCNode", typeid(engine::Node)},
    {"CCLayer", typeid(engine::Layer)},
    {"CCLayerColor", typeid(engine::LayerColor)},
    {"CCLayerGradient", typeid(engine::LayerGradient)},
    {"CCSprite", typeid(engine::Sprite)},
    {"CCLabelBMFont", typeid(engine::Label)},
    {"CCLabelTTF", typeid(engine::Label)},
    {"CCScale9Sprite", typeid(engine::Scale9Sprite)},
    {"CCScrollView", typeid(engine::ScrollView)},
    {"CCMenu", typeid(engine::Menu)},
    {"CCMenuItemImage", typeid(engine::MenuItemImage)},
    {"CCControlButton", typeid(engine::ControlButton)},
    {"CCParticleSystemQuad", typeid(engine::ParticleSystemQuad)},
    {"SkeletonAnimation", typeid(skeleton::SkeletonNode)},
    {"SkeletonAnimation4", typeid(skeleton::SkeletonNode4)},
    {"KelmFrameActionSprite", typeid(KelmFrameActionSprite)},
    {"PyrelParticleSystem", typeid(PyrelEngineParticleSystemQuad)},
    {"OParticleSystem", typeid(OPX::OParticleSystem)},
    {"ORVNodeButton", typeid(ORVNodeButton)},
    {"CCProgressTimer", typeid(engine::ProgressTimer)},
    {"UICheckBox", typeid(engine::CheckBox)},
    {"UISlider", typeid(engine::Slider)},
    {"UIEditBox", typeid(ORVEditBox)},
    {"CCTableView", typeid(engine::TableView)},
    {"CCBlockTouchLayer", typeid(engine::BlockTouchLayer)},
    {"TiledPolygonSprite", typeid(TiledPolygonSprite)},
    {"OrvBakeNode", typeid(OrvBakeNode)},
    {"ORVPolygonClippingNode", typeid(PolygonClippingNode)},
    {"ORVPolygonClippingNode2", typeid(PolygonClippingNode)},
    {"MatteNode", typeid(MatteNode)},
    {"MatteRenderNode", typeid(MatteRenderNode)},
    {"OrvSafeAreaLayer", typeid(OrvSafeAreaLayer)},
    {"CCOrvLabel", typeid(OrvLabel)},
    {"CCSpriteI18n", typeid(SpriteI18n)},
    {"CCVideoPlayer", typeid(engine::VideoPlayer)},
    {"CCLabelPlus", typeid(LabelPlus)},
};

// Adds nothing to LoaderTest; it only gives these tests a suite name of their own.
class NodeTypesLoaderTest : public LoaderTest {};

TEST_F(NodeTypesLoaderTest, EveryTypeMakesItsNode) {
    for (const auto& [type, nodeClass] : nodeTypes) {
        // The tag shows that the loader also applied a property and did not just create the node.
        const engine::Node* const node = load<engine::Node>(type, {{"tag", integer(7)}});
        // Ends the whole test at the first type without a node, because the checks below
        // dereference it; the type is printed to tell the rows apart.
        ASSERT_TRUE(node) << type;
        // Node is polymorphic, so typeid(*node) is the class of the object itself. A subclass of
        // the expected class fails too, and comparing the names instead of the type_info objects
        // makes a failure print both.
        EXPECT_STREQ(nodeClass.name(), typeid(*node).name());
        EXPECT_EQ(7, node->getTag());
    }
}

// A file can pair any property name with an empty value of any type, so the loaders must accept all of them.
TEST_F(NodeTypesLoaderTest, EmptyValuesOfEveryKindDoNoHarm) {
    // Some names carry a tail after an underscore or a bar. color_ has nothing there and
    // opacity_-1 has a negative number, so code that reads an index from the name also meets an
    // absent one and one below zero.
    const char* const names[] = {"backgroundSpriteFrame|1",
                                 "backgrounds",
                                 "backFontI18n",
                                 "bakeAnimation",
                                 "bakeDataFile",
                                 "ball",
                                 "bar",
                                 "block",
                                 "ccControl",
                                 "clickEvent",
                                 "color_",
                                 "color_0",
                                 "color_9",
                                 "container",
                                 "dataFile",
                                 "atlasFile",
                                 "dimensions",
                                 "displayFrame",
                                 "fntFile",
                                 "fontI18n",
                                 "fontName",
                                 "fontOptConfig",
                                 "fontSize",
                                 "frameIndex",
                                 "frontBMFntFile",
                                 "frontCross",
                                 "background",
                                 "labelConfig",
                                 "localization",
                                 "localizationV2",
                                 "materialBall",
                                 "maxLength",
                                 "normalSpriteFrame",
                                 "opacity_0",
                                 "opacity_-1",
                                 "pbVertsFile",
                                 "percent",
                                 "PolygonFile",
                                 "polygonVerts",
                                 "preferedSize",
                                 "returnEvent",
                                 "skin",
                                 "spriteFrame",
                                 "spriteFrameI18n",
                                 "string",
                                 "tableviewOrvFile",
                                 "text",
                                 "textChangedEvent",
                                 "texture",
                                 "title|1",
                                 "totalParticles",
                                 "valueEvent",
                                 "vector",
                                 "wiseOnTouchDown",
                                 "MaterialFile",
                                 "EmissionModuleBurst"};
    for (const auto& [type, nodeClass] : nodeTypes) {
        // All kinds and names go onto one root per type: 61 kinds times 56 names make 3416 calls
        // of set. A failure therefore names the type, but not the property behind it.
        SceneBuilder builder;
        const SceneNode root = builder.root(type);
        for (int kind = 0; kind <= 61; ++kind) {
            // Kind 49 is the one number from 0 to 61 that is not tried.
            if (kind != 49) {
                for (const char* const name : names)
                    root.set(name, nothing(ORVNodeProperty::PropertyType(kind)));
            }
        }
        engine::Node* const node = read(builder);
        ASSERT_TRUE(node) << type;
        // Reading alone would not show harm that comes only when the node enters a scene or takes
        // part in a frame. Earlier nodes are not taken out here, so later steps run with them as
        // well.
        scene->addChild(node);
        step();
    }
}

}  // namespace
}  // namespace lumora
