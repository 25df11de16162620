/*
 * Loads small material files from a temporary folder and checks what Material makes of them. The
 * fixture writes two shaders there, and its helper builds the text of a pass that refers to them
 * by path. One test inspects the parsed techniques and states, one looks at the pixels of sprites
 * drawn with their own materials, and the last expects null for files that give no material.
 */
#include "engine/render/Material.h"

#include "engine/files/FileUtils.h"
#include "engine/render/Properties.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/TemporaryFolder.h"

namespace engine {

namespace {

class MaterialTest : public PictureTest {
protected:
    void SetUp() override {
        openPicture(20, 10);
        folder.write("plain.vert", plainVertexShader);
        // The colour comes from the uniforms alone, so a drawn pixel tells which material's values
        // reached the shader.
        folder.write("tint.frag", R"(
            precision mediump float;
            uniform vec3 u_tint;
            uniform float u_alpha;
            void main() { gl_FragColor = vec4(u_tint, u_alpha); })");
    }

    /// Returns the source of a pass that fills with the colour `tint`.
    std::string pass(const std::string& tint) {
        // File names are appended directly to folder.path(), so that path has to end in a
        // separator. Each property stands on its own line.
        return "pass { shader {\n vertexShader = " + folder.path() +
               "plain.vert\n fragmentShader = " + folder.path() + "tint.frag\n u_tint = " + tint +
               "\n u_alpha = 1\n } }\n";
    }

    TemporaryFolder folder;
};

}  // namespace

TEST_F(MaterialTest, ReadsTechniquesPassesAndRenderState) {
    // The second pass has no shader, mixes lower and upper case in its values and holds an unknown
    // key. It must still load with the known settings intact.
    folder.write(
        "a.material",
        "material glow {\n renderState { cullFace = true\n }\n technique first {\n" + pass("1, 0, 0") +
            "pass bare { renderState {\n blend = true\n blendSrc = src_alpha\n blendDst = ONE\n"
            " depthTest = true\n depthFunc = LEQUAL\n unknown = 1\n } }\n }\n technique second {} }");
    Material* const material = Material::createWithFilename(folder.path("a.material"));
    ASSERT_NE(material, nullptr);
    EXPECT_EQ(material->getName(), "glow");
    EXPECT_TRUE(material->getStateBlock().cullFace);
    ASSERT_EQ(material->getTechniques().size(), 2u);
    ASSERT_EQ(material->getTechnique()->name, "first");
    ASSERT_EQ(material->getTechnique()->passes.size(), 2u);

    EXPECT_NE(material->getTechnique()->passes.at(0)->getGLProgramState(), nullptr);
    const StateBlock& state = material->getTechnique()->passes.at(1)->stateBlock;
    EXPECT_TRUE(state.blend);
    EXPECT_EQ(state.blendFunc, BlendFunc::additive);
    EXPECT_TRUE(state.depthTest);
    EXPECT_EQ(state.depthFunc, uint32_t(GL_LEQUAL));

    material->setTechnique("second");
    EXPECT_EQ(material->getTechnique()->name, "second");
    // An unknown name leaves the current technique in place.
    material->setTechnique("third");
    EXPECT_EQ(material->getTechnique()->name, "second");
}

TEST_F(MaterialTest, SpritesDrawWithTheirOwnWhileItIsEnabled) {
    folder.write("red.material", "material {\n technique {\n" + pass("1, 0, 0") + "} }");
    folder.write("blue.material", "material {\n technique {\n" + pass("0, 0, 1") + "} }");
    const RefPtr<Node> root = Node::create();
    // The squares are green, a colour of neither material, so green means that a sprite is drawn
    // without its material.
    Sprite* const left = makeSquare(0, 0, 10, green);
    Sprite* const right = makeSquare(10, 0, 10, green);
    left->setCustomMaterial(folder.path("red.material"));
    right->setCustomMaterial(folder.path("blue.material"));
    for (Sprite* sprite : {left, right}) {
        sprite->setMaterialEnable(true);
        root->addChild(sprite);
    }
    draw(root.get());
    EXPECT_EQ(color(5, 5), red);
    EXPECT_EQ(color(15, 5), blue);

    left->setMaterialEnable(false);
    drawFrames();
    EXPECT_EQ(color(5, 5), green);
    EXPECT_EQ(color(15, 5), blue);
}

TEST_F(MaterialTest, IsNullWithoutAReadableFile) {
    // The braces are left open here, and missing.material is not written at all.
    folder.write("broken.material", "material { technique {");
    folder.write("empty.material", "");
    for (const char* name : {"broken.material", "empty.material", "missing.material"})
        EXPECT_EQ(Material::createWithFilename(folder.path(name)), nullptr) << name;
}

}  // namespace engine
