#pragma once

#include <deque>
#include <functional>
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

    /// An effect from a scene file, at scale 1. With `onlyPooled` nothing is loaded: null when none is ready.
    QCoreLayer* getEfx(const std::string& name, bool onlyPooled = false);
    /// Both names without extension.
    QCoreSpine* getSpine(const std::string& skeleton, const std::string& atlas);
    /// Only files that have a pool.
    engine::ParticleSystem* getParticleSys(const std::string& file);
    PyrelParticleSystem* getPyrelParticleSys(const std::string& file);

    // The effects of a piece colour.
    QCoreLayer* getEfxRainbow(int color);
    /// Colours other than 1 to 6 count as 1.
    QCoreLayer* getCandyNormalDieEfx(int color);

    /// An empty label of scale 0.1, or one that was collected, as it was left.
    engine::Label* getScoreLabel();
    /// Keeps the label for getScoreLabel(), while there is room.
    void collectScoreLabel(engine::Label* label);

    // ---- Loading ahead. What is loaded already is not loaded again.

    /// Stage 0 is the effects of disappearing pieces; others add those of special pieces.
    void initPool(const int& stage);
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

private:
    template <typename T>
    struct poolItem {
        using Maker = std::function<T*(const std::string& key, const std::string& second)>;

        /// Ready to be taken, from the front.
        std::deque<engine::RefPtr<T>> free;
        /// Made ahead.
        int initialCount;
        /// The most that are kept between levels.
        int keepLimit;
        Maker maker;
    };
    template <typename T>
    using Pools = std::map<std::string, poolItem<T>>;

    Pools<QCoreLayer> layers_;
    Pools<QCoreSpine> spines_;
    Pools<engine::ParticleSystem> particles_;
    Pools<PyrelParticleSystem> pyrelParticles_;
    /// Those taken and not back yet.
    std::unordered_map<const engine::Node*, engine::RefPtr<engine::Node>> used_;
    std::vector<engine::RefPtr<engine::Label>> scoreLabels_;
    bool allLoaded_ = false;
    bool dieEffectsLoaded_ = false;
};
