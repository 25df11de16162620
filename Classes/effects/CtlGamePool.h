#pragma once

#include <deque>
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "Classes/game/Singleton.h"
#include "engine/base/RefPtr.h"

namespace engine {
class Label;
class Node;
class ParticleSystem;
}  // namespace engine

class PyrelParticleSystem;
class QCoreLayer;
class QCoreSpine;

/// Pools of preloaded effect nodes. A node taken from a pool returns to it automatically when it leaves the
/// scene; the pool retains it until then.
class CtlGamePool : public Singleton<CtlGamePool> {
public:
    CtlGamePool();

    // ---- Getting effects. These return null if the effect cannot be loaded.

    /// Returns an effect from a scene file (".lumora"). It is visible, at scale 1, and has no completion
    /// callback and no actions on its root. With `onlyPooled`, loads nothing and returns null if no
    /// node is free.
    QCoreLayer* getEfx(const std::string& name, bool onlyPooled = false);
    /// Returns a skeleton node that is visible and plays no animation. Both names are given without
    /// extension. The node keeps the scale that its previous user set.
    QCoreSpine* getSpine(const std::string& skeleton, const std::string& atlas);
    // These return a free system from the file's pool, as its previous user left it. They load nothing, and
    // return null if the file has no pool or no system is free.
    engine::ParticleSystem* getParticleSys(const std::string& file);
    PyrelParticleSystem* getPyrelParticleSys(const std::string& file);

    // These return the effect for a piece colour.
    QCoreLayer* getEfxRainbow(int color);
    /// Treats colours other than 1 to 6 as 1.
    QCoreLayer* getCandyNormalDieEfx(int color);

    /// Returns the most recently collected label, unchanged, or else a new one at scale 0.1. The release pool
    /// owns it. Returns null if the font cannot be loaded.
    engine::Label* getScoreLabel();
    /// Retains the label for reuse by getScoreLabel(). Does nothing if `label` is null or the pool is full.
    void collectScoreLabel(engine::Label* label);

    // ---- Preloading. Nothing is loaded twice.

    /// Preloads the effects of disappearing pieces. A stage other than 0 also preloads those
    /// of special pieces.
    void initPool(int stage);
    /// Preloads the skeletons and particle descriptions of special pieces. This is the last stage: afterwards
    /// both overloads do nothing.
    void initPool();
    /// Preloads the effects that the current level's goals need.
    void initWithLevelSpec();
    /// Drops the level-specific pools.
    void cleanLevelSpec();

    /// Marks the end of a level. Releases the free nodes that exceed each pool's keep limit.
    void endStat();
    /// Empties the pool and returns true if a hot update has changed the search paths since it was filled.
    /// Otherwise effects from before and after the update would appear side by side. Preload again then.
    bool dropReplaced();
    /// Returns the number of nodes that have been taken and have not returned yet.
    int countUsedNodes() const { return static_cast<int>(usedNodes_.size()); }

    // ---- Creating pools for other effects. `initialCount` nodes are loaded now, and up to `keepLimit` are
    // kept between levels. An existing pool is left unchanged.

    void initQCoreLayers(const std::string& name, int initialCount, int keepLimit);
    void initQCoreSpines(const std::string& skeleton, const std::string& atlas, int initialCount,
                         int keepLimit);
    void initPartSyss(const std::string& file, int initialCount, int keepLimit);
    void initPyrelPartSyss(const std::string& file, int initialCount, int keepLimit);
    /// Caches the description and the picture of a particle system, so that creating one later is fast.
    static void preloadPyrelPartSysJson(const std::string& file);

private:
    template <typename T>
    struct poolItem {
        /// The free nodes, taken from the front. One that was returned because an ancestor was moved is still
        /// on screen, and is skipped.
        std::deque<engine::RefPtr<T>> freeNodes;
        /// The maximum number of free nodes kept between levels.
        int keepLimit = 0;
    };
    template <typename T>
    using Pools = std::map<std::string, poolItem<T>>;

    // `atlas` is used only for skeletons.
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
    /// The nodes that have been taken and not yet returned.
    std::unordered_map<const engine::Node*, engine::RefPtr<engine::Node>> usedNodes_;
    std::vector<engine::RefPtr<engine::Label>> scoreLabels_;
    std::vector<std::string> searchPaths_;  ///< those with which the pool is filled
    bool allLoaded_ = false;
    bool dieEffectsLoaded_ = false;
};
