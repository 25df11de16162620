#pragma once

#include <deque>
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/RefPtr.h"

namespace engine {
class Label;
class Node;
class ParticleSystem;
}  // namespace engine

class PyrelParticleSystem;
class QCoreLayer;
class QCoreSpine;

/// Effects that are loaded ahead of their use. A node taken here comes back by itself when it leaves the
/// scene; the pool keeps it alive until then.
class CtlGamePool {
public:
    static CtlGamePool* getInstance();

    // ---- Taking effects. Each is visible and plays nothing. Null when it cannot be loaded.

    /// An effect from a scene file (".lumora"), at scale 1, without completion callback. With `onlyPooled`
    /// nothing is loaded: null when none is ready.
    QCoreLayer* getEfx(const std::string& name, bool onlyPooled = false);
    /// Both names without extension. The scale is as it was left.
    QCoreSpine* getSpine(const std::string& skeleton, const std::string& atlas);
    // Only from files that have a pool.
    engine::ParticleSystem* getParticleSys(const std::string& file);
    PyrelParticleSystem* getPyrelParticleSys(const std::string& file);

    // The effects of a piece colour.
    QCoreLayer* getEfxRainbow(int color);
    /// Colours other than 1 to 6 count as 1.
    QCoreLayer* getCandyNormalDieEfx(int color);

    /// The label collected last, as it was left, or a new one of scale 0.1. Null without its font.
    engine::Label* getScoreLabel();
    /// Keeps the label for getScoreLabel(), while there is room. Null is ignored.
    void collectScoreLabel(engine::Label* label);

    // ---- Loading ahead. What is loaded already is not loaded again.

    /// Stage 0 is the effects of disappearing pieces; others add those of special pieces.
    void initPool(int stage);
    /// The skeletons and particle descriptions of special pieces. The last stage: nothing is loaded after it.
    void initPool();
    /// What the goals of the current level need.
    void initWithLevelSpec();
    /// Drops that again.
    void cleanLevelSpec();

    /// A level begins.
    void startStat() {}
    /// A level is over: drops what is kept beyond the limits.
    void endStat();

    // ---- Pools of any other effect: how many to load now, and how many to keep between levels. A pool that
    // exists stays as it is.

    void initQCoreLayers(const std::string& name, int initialCount, int keepLimit);
    void initQCoreSpines(const std::string& skeleton, const std::string& atlas, int initialCount,
                         int keepLimit);
    void initPartSyss(const std::string& file, int initialCount, int keepLimit);
    void initPyrelPartSyss(const std::string& file, int initialCount, int keepLimit);
    /// Reads the description of a particle system, so that making one is quick.
    static void preloadPyrelPartSysJson(const std::string& file);

private:
    template <typename T>
    struct poolItem {
        /// Ready to be taken, from the front. Those that stand below an ancestor that moved are still shown.
        std::deque<engine::RefPtr<T>> freeNodes;
        /// The most that are kept between levels.
        int keepLimit = 0;
    };
    template <typename T>
    using Pools = std::map<std::string, poolItem<T>>;

    // Only skeletons have an atlas.
    template <typename T>
    void initCommonPool(Pools<T>& pools, const std::string& key, int initialCount, int keepLimit,
                        const std::string& atlas = {});
    template <typename T>
    T* getPreloadedFromMap(Pools<T>& pools, const std::string& key, bool onlyPooled,
                           const std::string& atlas = {});
    template <typename T>
    void takeBack(Pools<T>& pools, const std::string& key, T* node);
    template <typename T>
    static void checkPoolItem(Pools<T>& pools);
    template <typename T>
    static void dropPool(Pools<T>& pools, const std::string& key);

    static void autoReleaseEfx(const std::string& name, QCoreLayer* layer);
    static void autoReleaseSpine(const std::string& name, QCoreSpine* node);
    static void autoReleasePartSys(const std::string& name, engine::ParticleSystem* system);
    static void autoReleasePyrelPartSys(const std::string& name, PyrelParticleSystem* system);

    Pools<QCoreLayer> layers_;
    Pools<QCoreSpine> spines_;
    Pools<engine::ParticleSystem> particles_;
    Pools<PyrelParticleSystem> pyrelParticles_;
    /// Those taken and not back yet.
    std::unordered_map<const engine::Node*, engine::RefPtr<engine::Node>> usedNodes_;
    std::vector<engine::RefPtr<engine::Label>> scoreLabels_;
    bool allLoaded_ = false;
    bool dieEffectsLoaded_ = false;
};
