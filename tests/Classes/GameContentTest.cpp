/*
 * Writes small content files and checks what the game's loaders make of them: label places from
 * map pages, level types from a text and shader programs from sources. Each test includes a gap,
 * such as a missing page, a level without an entry or a source that doesn't compile, and expects
 * the rest to load regardless. The results land in globals and in a process-wide cache, which
 * outlive a single test.
 */
#include "Classes/game/MapTables.h"
#include "Classes/game/game.h"
#include "engine/render/GLProgram.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/TestAssets.h"

namespace {

/// Tests the loading of the game's content files. Only the files that a test writes exist.
class GameContentTest : public engine::PictureTest {
protected:
    TestAssets files;
};

TEST_F(GameContentTest, LabelsStandOnTheirMapPages) {
    // The page is 24 tiles of 32 high, 768 in all, the height from which the object positions are
    // turned over.
    const std::string page =
        R"(<map height="24" tileheight="32"><objectgroup name="nodeLayer">%s</objectgroup></map>)";
    const auto writePage = [&](int kind, const std::string& objects) {
        files.write("map_" + std::to_string(kind) + ".tmx",
                    std::string(page).replace(page.find("%s"), 2, objects));
    };
    writePage(1, R"(<object x="10" y="700"/><object x="20" y="600"/>)");
    // Page 2 is missing.
    writePage(3, R"(<object x="30" y="768"/>)");

    // The second run must rebuild the global lists instead of appending to them.
    for (int run = 0; run < 2; run++) {
        EXPECT_EQ(game::createLevelLabelVector(), 14);
        // The file counts y downwards and the map upwards: 768 - 700 + 50 = 118, and x moves by
        // 57, so 10 becomes 67. An object at y 768 lies on the page's lower edge and ends at 50.
        EXPECT_EQ(game::_levelLabelPosVector, (std::vector<engine::Vec2>{{67, 118}, {77, 218}, {87, 50}}));
        // One height for each label, that of its page's lower edge. Page 3 stands on the 350 of
        // the foot and two pages of 768, and the missing page 2 still takes up its space.
        EXPECT_EQ(game::_levelLabelHeightVector, (std::vector<float>{350, 350, 350 + 2 * 768}));
        EXPECT_EQ(game::_totalHeightOneCircle, 9280);
    }
}

TEST_F(GameContentTest, LevelsWithoutATypeAreNormal) {
    files.write("level_types.txt", "1 2\n3");
    // The first number in the text belongs to level 1, and a line break separates like a space.
    // Levels 0 and 4 have no entry and get type 1.
    const int expected[] = {1, 1, 2, 3, 1};
    for (int level = 0; level < 5; level++)
        EXPECT_EQ(levelsType(level), expected[level]) << level;
}

TEST_F(GameContentTest, ShaderProgramsAreCached) {
    // Compiling shaders needs a graphics context, which must exist before the programs are
    // created.
    openPicture(8, 8);
    const char* vertex = "attribute vec4 a_position; void main() { gl_Position = a_position; }";
    const char* fragment = "void main() { gl_FragColor = vec4(1.0); }";
    for (const char* name : {"shockwave.vert", "distortion_lightning.vsh"})
        files.write(name, vertex);
    for (const char* name : {"laser.fsh", "shockwaveGlobal.frag", "shockwave.frag", "fx_alpha.fsh",
                             "efx_normalMapped.fsh", "distortion_lightning.fsh"}) {
        files.write(name, fragment);
    }
    // This source can't compile, so its program must not enter the cache, nor keep the other
    // programs out of it.
    files.write("ripple.frag", "broken");

    auto* cache = engine::GLProgramCache::getInstance();
    // Null, unless an earlier test of this process has started the game: the cache cannot be emptied.
    const engine::RefPtr<engine::GLProgram> earlierRipple = cache->getGLProgram("ripple");

    game::createShaderGLProgram();
    for (const char* key :
         {"laser", "shockwaveGlobal", "shockwave", "fx_alpha", "efx_normalMapped", "distortion_lightning"}) {
        EXPECT_TRUE(cache->getGLProgram(key)) << key;
    }
    // Comparing with the earlier entry holds in both situations: null stays null, and a program
    // from an earlier test stays the same.
    EXPECT_EQ(cache->getGLProgram("ripple"), earlierRipple.get());
}

}  // namespace
