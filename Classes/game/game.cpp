/*
 * Gives the session's static state its starting values and supplies two setup routines. One reads
 * the label places of the map pages into two parallel vectors, where one index yields both a
 * label's position and the bottom of its page, and sums the page heights of a cycle. The other
 * builds shader programs from source files and puts them into the engine's cache under fixed keys.
 */
#include "Classes/game/game.h"

#include "Classes/game/MapTables.h"
#include "engine/files/FileUtils.h"
#include "engine/render/GLProgram.h"

int game::_game_level_len = 1630;
int game::_game_cd_life = 30 * 60;

int game::_levelType = 0;
int game::_lvId = 0;
int game::_heroLevelId = 0;
bool game::_isMonsterMode = false;
int game::_loseCountInLevel = 0;
float game::_tileMapScale = 1;
engine::Vec2 game::_dropPos = {-1, -1};
bool game::_candyNoConnectStatus = false;

bool game::_powerSystemEnable = false;
bool game::_dropRateBalanceEnable = false;
int game::_banlance_drop_enable_lv = 0;
bool game::_needCaptureScreen = false;
std::string game::_strDirScreenshots;

engine::WeakPtr<LyMap> game::_lyMap;
engine::WeakPtr<LevelScreen> game::_lyGame;
engine::WeakPtr<BoardView> game::_IG_TileMap;
engine::WeakPtr<LyPopupLevel> game::_lyPopupLevel;
engine::WeakPtr<WylMapLayer> game::_wylMapLayer;
engine::WeakPtr<TutorialNode> game::_tutorial;
engine::WeakPtr<IG_GameTools> game::ig_GameTools;
engine::WeakPtr<engine::Node> game::_boostoutTip;

bool game::_showNextLvInMap = false;
engine::Vec2 game::_ig_mapHeart_wldpos = {-1, -1};
int game::_popPlayerMarkCnt = 0;
int game::_fbAdsShowCnt = 0;
bool game::_gameLunchShowed = false;
bool game::_isFinishPreLoad = false;
bool game::_lyPowerEnter = false;

std::vector<engine::Vec2> game::_levelLabelPosVector;
std::vector<float> game::_levelLabelHeightVector;
float game::_totalHeightOneCircle = 0;

int game::createLevelLabelVector() {
    // Starting from empty vectors and a zero height makes a repeated call rebuild the lists rather
    // than append to them.
    _levelLabelPosVector.clear();
    _levelLabelHeightVector.clear();
    _totalHeightOneCircle = 0;

    // Kind 0 gets no labels. Its height only shifts the first cycle up and is not part of the
    // cycle's total.
    for (int kind = 1; kind < map_cell_len(); kind++) {
        // Taken before this page's own height is added. With heights of 100, 500 and 600 for kinds
        // 0 to 2, the bottoms are 100 and 600, and the cycle's total is 1100.
        const float pageBottom = static_cast<float>(MAP_CELL_HEIGHT[0]) + _totalHeightOneCircle;
        _totalHeightOneCircle += static_cast<float>(MAP_CELL_HEIGHT[kind]);

        for (const engine::Vec2 place : readLevelPlaces(kind)) {
            // Both vectors grow together, which keeps their indices equal.
            _levelLabelPosVector.push_back(place + levelButtonOffset);
            _levelLabelHeightVector.push_back(pageBottom);
        }
    }
    // Kind 0 is included, so this is one more than the kinds read above.
    return map_cell_len();
}

void game::createShaderGLProgram() {
    struct Program {
        const char* key;
        /// Null to use the engine's default vertex shader.
        const char* vertexFile;
        const char* fragmentFile;
    };
    constexpr Program programs[] = {
        {"laser", nullptr, "laser.fsh"},
        {"shockwaveGlobal", "shockwave.vert", "shockwaveGlobal.frag"},
        {"shockwave", "shockwave.vert", "shockwave.frag"},
        {"ripple", "shockwave.vert", "ripple.frag"},
        {"fx_alpha", nullptr, "fx_alpha.fsh"},
        {"efx_normalMapped", nullptr, "efx_normalMapped.fsh"},
        {"distortion_lightning", "distortion_lightning.vsh", "distortion_lightning.fsh"},
    };

    const auto* files = engine::FileUtils::getInstance();
    for (const Program& program : programs) {
        const std::string fragment = files->getStringFromFile(program.fragmentFile);
        engine::GLProgram* compiled = program.vertexFile
                                          ? engine::GLProgram::createWithByteArrays(
                                                files->getStringFromFile(program.vertexFile), fragment)
                                          : engine::GLProgram::createWithFragment(fragment);
        engine::GLProgramCache::getInstance()->addGLProgram(compiled, program.key);
    }
}
