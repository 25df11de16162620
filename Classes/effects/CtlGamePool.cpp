/*
 * Keeps effects, skeletons and particle systems for reuse, so that playing them need not load
 * files. A getter takes a free node out of its pool, or makes one where that is allowed, notes it
 * in usedNodes_ and installs an exit callback that hands it back when it leaves the scene. Pools
 * are filled in stages by the initPool() overloads, and for a level's goals by
 * initWithLevelSpec(). cleanLevelSpec() and endStat() shrink the stock again.
 */
#include "Classes/effects/CtlGamePool.h"

#include <algorithm>

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/DarvCore/QCoreSpine.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/effects/particles/PyrelParticleSystemQuad.h"
#include "engine/files/FileUtils.h"
#include "engine/label/Label.h"
#include "engine/particle/ParticleSystemQuad.h"

using engine::RefPtr;

namespace {

/// The settings of one pool: its effect, how many nodes to preload and how many to keep between levels.
struct EffectPool {
    const char* name;
    int initialCount;
    // Applied when a node comes back and in endStat(), not when one is handed out, so more nodes
    // than this can be in use at once.
    int keepLimit;
};

// The same for skeletons. The pool is found by the skeleton's name alone, and the atlas matters
// only for loading, so several skeletons can share one: Candy_Init_2 and Candy_Init_5 both use
// Candy_super.
struct SkeletonPool {
    const char* skeleton;
    const char* atlas;
    int initialCount;
    int keepLimit;
};

// Created by initPool(int) for a stage other than 0. Where the limit is above the initial count,
// the pool can grow through use, for example from 1 node to 8.
constexpr EffectPool specialPieceEffects[] = {
    {"efxCrush_S_H.lumora", 1, 8},        {"efxCrush_S_H_OO.lumora", 1, 8},
    {"efxCrush_S_V.lumora", 1, 8},        {"efxCrush_S_V_OO.lumora", 1, 8},
    {"efxCrush_S_Bomb.lumora", 5, 8},     {"efxCrush_S_Bomb_OO.lumora", 5, 8},
    {"efxCrush_S_Cross.lumora", 1, 1},    {"efxCrush_S_Cross_OO.lumora", 1, 1},
    {"efxCrush_L_Cross.lumora", 1, 1},    {"efxCrush_L_Cross_OO.lumora", 1, 1},
    {"efxCrush_L_Cross_PA.lumora", 1, 1}, {"efxCrush_L_Bomb.lumora", 1, 1},
    {"efxCrush_L_Bomb_OO.lumora", 1, 1},  {"efxRainbowBlast_1.lumora", 1, 1},
    {"efxRainbowBlast_2.lumora", 1, 1},   {"efxRainbowBlast_3.lumora", 1, 1},
    {"efxRainbowBlast_4.lumora", 1, 1},   {"efxRainbowBlast_6.lumora", 1, 1},
    {"efxRainbowBlast_5.lumora", 1, 1},   {"efxRainbowBlastAll.lumora", 1, 1},
    {"efxRainbowPot.lumora", 1, 1},       {"efxRainball_bot.lumora", 1, 1},
    {"efxRainball_bot_s.lumora", 5, 10},  {"efxCrush_S_H_PA.lumora", 1, 8},
    {"efxCrush_S_H_AO.lumora", 1, 8},     {"efxCrush_S_V_PA.lumora", 1, 8},
    {"efxCrush_S_V_AO.lumora", 1, 8},     {"efxCrush_S_Cross_PA.lumora", 1, 1},
    {"efxCrush_L_Bomb_PA.lumora", 1, 1},  {"efx_BonusTime.lumora", 1, 1},
};

constexpr SkeletonPool specialPieceSkeletons[] = {
    {"Candy_Init_2", "Candy_super", 4, 10},     {"Candy_Init_5", "Candy_super", 4, 10},
    {"Candy_Init_6", "Candy_Init_6", 2, 3},     {"Candy_Init_6_debut", "Candy_Init_6_debut", 2, 3},
    {"efx_bigcross_1", "efx_bigcross_1", 1, 2}, {"efx_smallcross_1", "efx_bigcross_1", 1, 2},
};

// These get no pool of nodes. initPool() only loads them ahead of their first use.
constexpr const char* specialPieceParticles[] = {
    "smoke_yellow2.json", "boom.json",       "boomsky.json",         "boomsmoke.json",
    "lboom1.json",        "lboom.json",      "rianball_4.json",      "rianball_1.json",
    "rainball2.json",     "rianball_3.json", "big_cross_light.json",
};

// Pools that are needed only by levels with a goal of the given kind.

struct GoalEffect {
    WIN_CANDY goalKind;
    EffectPool pool;
};

// A goal can have several rows, as WIN_CANDY_BELL does, and an effect can serve several goals. If
// a level has two goals with the same effect, the first row that matches creates the pool and the
// second changes nothing.
constexpr GoalEffect goalEffects[] = {
    {WIN_CANDY_DOUGHNUT, {"efx_die_Candy_7.lumora", 5, 30}},
    {WIN_CANDY_SNOW, {"efx_die_Candy_22_0_1.lumora", 10, 30}},
    {WIN_CANDY_BELL, {"efx_die_Candy_22_0_1.lumora", 10, 30}},
    {WIN_CANDY_GRASS, {"efx_die_Candy_Rabbit.lumora", 10, 30}},
    {WIN_CANDY_RABBIT, {"efx_die_Candy_Rabbit.lumora", 10, 30}},
    {WIN_CANDY_MONSTER_1, {"efx_die_Candy_MonsterSmall_1.lumora", 1, 2}},
    {WIN_CANDY_MONSTER_2, {"efx_die_Candy_MonsterSmall_2.lumora", 1, 2}},
    {WIN_CANDY_COIN, {"goal_coin.lumora", 3, 6}},
    {WIN_CANDY_BELL, {"goal_bell.lumora", 1, 3}},
    {WIN_CANDY_PUZZLE, {"efx_die_Candy_Puzzle.lumora", 1, 3}},
};

struct GoalSkeleton {
    WIN_CANDY goalKind;
    SkeletonPool pool;
};

constexpr GoalSkeleton goalSkeletons[] = {
    {WIN_CANDY_TOAST, {"bee", "bee", 3, 10}},
    {WIN_CANDY_PIGGY, {"ghost", "ghost", 3, 10}},
    {WIN_CANDY_COIN, {"coin", "coin", 3, 6}},
    {WIN_CANDY_BELL, {"bell", "bell", 1, 3}},
    {WIN_CANDY_MONSTER_1, {"monster_goal", "monster_goal", 1, 10}},
    {WIN_CANDY_MONSTER_2, {"monster_goal", "monster_goal", 1, 10}},
    // What the master throws is no node of this pool, but the pool loads its pictures.
    {WIN_CANDY_MONSTER_BIG_2, {"flowereating", "flowereating", 1, 1}},
};

struct GoalParticles {
    WIN_CANDY goalKind;
    const char* file;
};

constexpr GoalParticles goalParticles[] = {
    {WIN_CANDY_PUZZLE, "pt_candy_27_1_1.json"}, {WIN_CANDY_PUZZLE, "pt_candy_27_1_2.json"},
    {WIN_CANDY_PUZZLE, "pt_candy_27_g1.json"},  {WIN_CANDY_PUZZLE, "pt_candy_27_g2.json"},
    {WIN_CANDY_PACMAN, "pt_candy_15_s1.json"},  {WIN_CANDY_PACMAN, "pt_candy_15_s2.json"},
    {WIN_CANDY_PACMAN, "pt_candy_15_s3.json"},  {WIN_CANDY_PACMAN, "pt_candy_15_s4.json"},
    {WIN_CANDY_PACMAN, "pt_candy_15_s5.json"},
};

// Pools that are dropped after a level. Some of them exist only if the level requested them.

constexpr const char* levelSkeletons[] = {"bee", "coin", "ghost", "bell"};

// A pool that is not named here, such as that of efx_die_Candy_Puzzle.lumora, outlives the level
// and is only cut down to its limit by endStat().
constexpr const char* levelEffects[] = {
    "goal_doughnut_new.lumora",
    "goal_doughnut_new_OO.lumora",
    "goal_doughnut_new_particle.lumora",
    "goal_bell.lumora",
    "goal_coin.lumora",
    "efx_die_Candy_7.lumora",
    "efx_die_Candy_7_OO.lumora",
    "efx_die_Candy_22_0_1.lumora",
    "efx_die_Candy_Rabbit.lumora",
    "efx_die_Candy_MonsterSmall_1.lumora",
    "efx_die_Candy_MonsterSmall_2.lumora",
    "efx_die_Candy_Haystack.lumora",
    "efx_die_Candy_Box.lumora",
};

/// Enough for a full board of four or more colours, so that clearing it loads nothing.
constexpr int burstsPerColor = 24;

/// The keep limit of effect and skeleton pools that are created on first request.
constexpr int usualKeepLimit = 3;

/// Creates a node, or returns null if a file is missing or damaged.
template <typename T>
T* make(const std::string& key, const std::string& atlas);

template <>
QCoreLayer* make(const std::string& key, const std::string& /*atlas*/) {
    return QCoreLayer::Layer(key);
}

template <>
QCoreSpine* make(const std::string& key, const std::string& atlas) {
    // The key and the atlas come without their extensions: Candy_Init_2 with Candy_super loads
    // Candy_Init_2.skel and Candy_super.atlas. The data name is set to the bare key, the form in
    // which autoReleaseSpine() needs it to find the pool.
    QCoreSpine* const node = QCoreSpine::createWithBinaryFileAndCache(key + ".skel", atlas + ".atlas", 1);
    if (node)
        node->setDataName(key);
    return node;
}

template <>
engine::ParticleSystem* make(const std::string& key, const std::string& /*atlas*/) {
    return engine::ParticleSystemQuad::create(key);
}

template <>
PyrelParticleSystem* make(const std::string& key, const std::string& /*atlas*/) {
    return PyrelParticleSystemQuad::createWithJsonFile(key);
}

}  // namespace

// Remembers where files were looked up when this pool began. dropReplaced() compares against it,
// since the same name can lead to another file once the search paths change.
CtlGamePool::CtlGamePool() : searchPaths_(engine::FileUtils::getInstance()->getSearchPaths()) {}

// ---- One pool

template <typename T>
void CtlGamePool::initCommonPool(Pools<T>& pools, const std::string& key, int initialCount, int keepLimit,
                                 const std::string& atlas) {
    // The first request for a key fixes its settings. When getEfx() later asks with a count of 0
    // and a limit of 3, a preloaded pool with a limit of 8 stays as it is.
    const auto [place, isNew] = pools.try_emplace(key);
    if (!isNew)
        return;
    place->second.keepLimit = keepLimit;
    for (int i = 0; i < initialCount; ++i) {
        T* const node = make<T>(key, atlas);
        // If the file cannot be loaded, further attempts would fail too. The pool stays, perhaps
        // empty, and the key counts as initialised.
        if (!node)
            return;
        place->second.freeNodes.emplace_back(node);
    }
}

template <typename T>
T* CtlGamePool::getPreloadedFromMap(Pools<T>& pools, const std::string& key, bool onlyPooled,
                                    const std::string& atlas) {
    const auto pool = pools.find(key);
    // Without a pool the result is null even if new nodes are allowed, so a getter that may create
    // nodes has to set up the pool first.
    if (pool == pools.end())
        return nullptr;
    std::deque<RefPtr<T>>& freeNodes = pool->second.freeNodes;
    // A free node can be running again: it was handed back when an ancestor left the scene, and
    // the ancestor has since returned. Such a node is still on show and is passed over.
    const auto ready =
        std::find_if(freeNodes.begin(), freeNodes.end(), [](const auto& node) { return !node->isRunning(); });
    RefPtr<T> node;
    if (ready != freeNodes.end()) {
        node = std::move(*ready);
        freeNodes.erase(ready);
        // A free node may still hang in its old parent, and has to leave it before the caller can
        // add it elsewhere. The local reference keeps it alive meanwhile.
        node->removeFromParent();
    } else if (!onlyPooled) {
        node = make<T>(key, atlas);
    }
    // The reference in usedNodes_ keeps the node alive until it is handed back, and takeBack()
    // accepts only nodes that are noted there.
    if (node)
        usedNodes_[node.get()] = node;
    return node.get();
}

template <typename T>
void CtlGamePool::takeBack(Pools<T>& pools, const std::string& key, T* node) {
    // `used` keeps the node alive until the end of this call.
    const auto used = usedNodes_.extract(node);
    const auto pool = pools.find(key);
    // The node is not in use if it was already returned once, which happens when it left the scene because an
    // ancestor was moved.
    if (used.empty() || pool == pools.end())
        return;
    std::deque<RefPtr<T>>& freeNodes = pool->second.freeNodes;
    // A node that still has a parent is kept even above the limit, and checkPoolItem() detaches it
    // later. With a limit of 3 and three free nodes, a fourth is let go if it has no parent and
    // kept if it has one.
    if (std::ssize(freeNodes) < pool->second.keepLimit || node->getParent())
        freeNodes.emplace_back(node);
}

template <typename T>
void CtlGamePool::checkPoolItem(Pools<T>& pools) {
    for (auto& [key, pool] : pools) {
        // Loop by index: removing a node can return effects among its descendants to this pool.
        for (size_t i = 0; i < pool.freeNodes.size(); ++i)
            RefPtr<T>(pool.freeNodes[i])->removeFromParent();
        // Cut only after the loop, because detaching nodes can add more to the pool. The ones at
        // the back are dropped.
        if (std::ssize(pool.freeNodes) > pool.keepLimit)
            pool.freeNodes.resize(pool.keepLimit);
    }
}

template <typename T>
void CtlGamePool::dropPool(Pools<T>& pools, const std::string& key) {
    // The pool leaves the map before its nodes are detached, so a node that exits meanwhile finds
    // no pool to return to. Nodes still in use are let go in the same way when they leave the
    // scene later.
    if (const auto pool = pools.extract(key)) {
        for (const RefPtr<T>& node : pool.mapped().freeNodes)
            node->removeFromParent();
    }
}

// The exit callbacks are static and look the pool up through getInstance(), so a node carries no
// pointer to the pool that it came from.
void CtlGamePool::autoReleaseEfx(const std::string& name, QCoreLayer* layer) {
    getInstance()->takeBack(getInstance()->layers_, name, layer);
}

void CtlGamePool::autoReleaseSpine(const std::string& name, QCoreSpine* node) {
    getInstance()->takeBack(getInstance()->spines_, name, node);
}

void CtlGamePool::autoReleasePartSys(const std::string& name, engine::ParticleSystem* system) {
    getInstance()->takeBack(getInstance()->particles_, name, system);
}

void CtlGamePool::autoReleasePyrelPartSys(const std::string& name, PyrelParticleSystem* system) {
    getInstance()->takeBack(getInstance()->pyrelParticles_, name, system);
}

// ---- Getting effects

QCoreLayer* CtlGamePool::getEfx(const std::string& name, bool onlyPooled) {
    // Only scene files get a pool on request. Any other name works only if its pool exists
    // already, and with `onlyPooled` no pool is created at all.
    if (!onlyPooled && name.find(".lumora") != std::string::npos)
        initQCoreLayers(name, 0, usualKeepLimit);
    QCoreLayer* const layer = getPreloadedFromMap(layers_, name, onlyPooled);
    if (layer) {
        // Installed at every handout rather than at creation, so a preloaded node that was never
        // handed out does not report back.
        layer->setCbOnExit(autoReleaseEfx);
        // The previous user's callback may capture objects that no longer exist.
        layer->registerCompletedAniCallBack(nullptr);
        // The node may carry actions, a hidden state or a scale from its last use. The position is
        // not reset, so the caller has to set it, as playEffectOnce() does.
        layer->stopAllActions();
        layer->setVisible(true);
        layer->setScale(1);
    }
    return layer;
}

QCoreSpine* CtlGamePool::getSpine(const std::string& skeleton, const std::string& atlas) {
    // Makes sure that the pool exists, since getPreloadedFromMap() returns null without one. An
    // existing pool keeps its own limit.
    initQCoreSpines(skeleton, atlas, 0, usualKeepLimit);
    QCoreSpine* const node = getPreloadedFromMap(spines_, skeleton, false, atlas);
    if (node) {
        node->setCbOnExit(autoReleaseSpine);
        // Listeners left by the previous user could refer to objects that are gone. Clearing the
        // tracks also ends the animation that was playing, so the caller has to start a new one.
        node->setCompleteListener(nullptr);
        node->setEventListener(nullptr);
        node->stopAllActions();
        node->clearTracks();
        node->setVisible(true);
    }
    return node;
}

engine::ParticleSystem* CtlGamePool::getParticleSys(const std::string& file) {
    // Hands out pooled systems only. The result is null if initPartSyss() was not called for the
    // file or if no pooled system is free, so the caller has to check it.
    engine::ParticleSystem* const system = getPreloadedFromMap(particles_, file, true);
    if (system)
        system->setCbOnExit(autoReleasePartSys);
    return system;
}

PyrelParticleSystem* CtlGamePool::getPyrelParticleSys(const std::string& file) {
    // Like getParticleSys(), this loads nothing and gives null when the pool is missing or has no
    // free system.
    PyrelParticleSystem* const system = getPreloadedFromMap(pyrelParticles_, file, true);
    if (system)
        system->setCbOnExit(autoReleasePyrelPartSys);
    return system;
}

QCoreLayer* CtlGamePool::getEfxRainbow(int color) {
    return getEfx("efxRainbowBlast_" + std::to_string(color) + ".lumora", false);
}

QCoreLayer* CtlGamePool::getCandyNormalDieEfx(int color) {
    // A colour outside 1 to 6 falls back to the first burst: both 0 and 9 give
    // "efx_die_Candy_1_1.lumora".
    const int known = color >= 1 && color <= 6 ? color : 1;
    return getEfx("efx_die_Candy_1_" + std::to_string(known) + ".lumora", false);
}

engine::Label* CtlGamePool::getScoreLabel() {
    if (scoreLabels_.empty()) {
        engine::Label* const label = engine::Label::createWithBMFont("fnt_commen.fnt", "");
        if (label)
            label->setScale(0.1f);
        return label;
    }
    engine::Label* const label = scoreLabels_.back().get();
    // pop_back() drops the reference held by the list, which may be the last one. Retaining first
    // and releasing later keeps the label alive for the caller, who gets it on the same terms as a
    // new one.
    label->retain();
    label->autorelease();
    scoreLabels_.pop_back();
    return label;
}

void CtlGamePool::collectScoreLabel(engine::Label* label) {
    constexpr size_t most = 25;
    // Null is ignored, and once 25 labels are waiting, further ones are not kept.
    if (label && scoreLabels_.size() < most)
        scoreLabels_.emplace_back(label);
}

// ---- Preloading

void CtlGamePool::initPool(int stage) {
    if (allLoaded_)
        return;
    // These six pools hold 6 * 24 = 144 nodes in all. A later stage creates them itself if stage 0
    // has not run. Repeating a stage costs little, because initCommonPool() skips keys that it
    // knows.
    if (!dieEffectsLoaded_) {
        for (int color = 1; color <= 6; ++color)
            initQCoreLayers("efx_die_Candy_1_" + std::to_string(color) + ".lumora", burstsPerColor, 81);
    }
    if (stage == 0) {
        dieEffectsLoaded_ = true;
        return;
    }
    for (const auto& [name, initialCount, keepLimit] : specialPieceEffects)
        initQCoreLayers(name, initialCount, keepLimit);
}

void CtlGamePool::initPool() {
    // This has to be the last stage. Once it has run, both overloads return at once, so a call of
    // initPool(int) after it would load nothing.
    if (allLoaded_)
        return;
    for (const auto& [skeleton, atlas, initialCount, keepLimit] : specialPieceSkeletons)
        initQCoreSpines(skeleton, atlas, initialCount, keepLimit);
    for (const char* const file : specialPieceParticles)
        preloadPyrelPartSysJson(file);
    allLoaded_ = true;
}

void CtlGamePool::initWithLevelSpec() {
    // The level's data has to be loaded by now. Each table is searched to its end, without
    // stopping at the first match, because a goal kind can have more than one row.
    for (const LevelGoal& goal : CtlLevelData::getInstance()->getWinCondition()) {
        for (const auto& [kind, pool] : goalSkeletons) {
            if (kind == goal.kind)
                initQCoreSpines(pool.skeleton, pool.atlas, pool.initialCount, pool.keepLimit);
        }
        for (const auto& [kind, pool] : goalEffects) {
            if (kind == goal.kind)
                initQCoreLayers(pool.name, pool.initialCount, pool.keepLimit);
        }
        for (const auto& [kind, file] : goalParticles) {
            if (kind == goal.kind)
                preloadPyrelPartSysJson(file);
        }
    }
}

// Names whose pool was not created in this level are skipped by dropPool().
void CtlGamePool::cleanLevelSpec() {
    for (const char* const skeleton : levelSkeletons)
        dropPool(spines_, skeleton);
    for (const char* const effect : levelEffects)
        dropPool(layers_, effect);
}

void CtlGamePool::endStat() {
    checkPoolItem(layers_);
    checkPoolItem(spines_);
    checkPoolItem(particles_);
}

bool CtlGamePool::dropReplaced() {
    // With unchanged paths the loaded nodes still match their files and are kept. Otherwise the
    // contents are replaced in place, so getInstance() and the exit callbacks stay valid. Nodes
    // still on show are then unknown to the new pool, and takeBack() ignores them when they leave.
    if (searchPaths_ == engine::FileUtils::getInstance()->getSearchPaths())
        return false;
    *this = CtlGamePool();
    return true;
}

void CtlGamePool::initQCoreLayers(const std::string& name, int initialCount, int keepLimit) {
    initCommonPool(layers_, name, initialCount, keepLimit);
}

void CtlGamePool::initQCoreSpines(const std::string& skeleton, const std::string& atlas, int initialCount,
                                  int keepLimit) {
    initCommonPool(spines_, skeleton, initialCount, keepLimit, atlas);
}

// Needed before getParticleSys(), which never creates a system itself. The initial count is
// therefore also the number that can be in use at once.
void CtlGamePool::initPartSyss(const std::string& file, int initialCount, int keepLimit) {
    initCommonPool(particles_, file, initialCount, keepLimit);
}

void CtlGamePool::initPyrelPartSyss(const std::string& file, int initialCount, int keepLimit) {
    initCommonPool(pyrelParticles_, file, initialCount, keepLimit);
}

// Creates no pool: the new system is not kept, and getPyrelParticleSys() still gives null for the
// file unless initPyrelPartSyss() was called for it.
void CtlGamePool::preloadPyrelPartSysJson(const std::string& file) {
    // Creating a system also puts its picture into the texture cache.
    if (PyrelParticleSystem::loadDescription(file))
        PyrelParticleSystemQuad::createTextured(file);
}
