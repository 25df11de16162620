#pragma once

#include "Classes/DarvCore/QCoreLayer.h"

/// The destination of a loading screen.
enum class ResLoadType { Map = 0, Level = 1 };

/// The screen that stands between two other screens. It covers the current one, removes it, builds the next
/// one behind itself, loads what that one needs and then leaves. It swallows all touches and the back key.
class WylLoading : public QCoreLayer {
public:
    /// The tag of every full-screen root layer. A loading screen removes the scene's child with this tag.
    static constexpr int screenTag = 1987;

    /// Creates the screen, owned by the release pool, for the caller to add to the running scene. Returns
    /// null while another loading screen is alive. If the scene file cannot be read, the screen is invisible
    /// but still does its work.
    static WylLoading* Layer(ResLoadType type);
    /// Creates the screen like Layer(), adds it to the running scene and returns it. The setters below may be
    /// called on the result in the same frame.
    static WylLoading* show(ResLoadType type);

    /// Returns true while a loading screen is about to remove the current screen, which should then start
    /// nothing new.
    static bool isScreenLeaving();

    WylLoading();

    void setResType(ResLoadType type) { type_ = type; }
    /// Sets whether the pools of the level that is left are dropped.
    void setCleanCache(bool clean) { cleanCache_ = clean; }
    /// Sets the level whose pop-up the map opens; 0 for none.
    void setOpenId(int level) { openLevel_ = level; }

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;
    bool onTouchBegan(engine::Touch* /*touch*/, engine::Event* /*event*/) override { return true; }

    /// The number of live loading screens.
    static int _loadingcount;

protected:
    ~WylLoading() override;

private:
    void startMusic() const;
    void showTip();
    void removeOldScreen();
    void onLoadEnd();
    void toMapLayer();
    void toGmaeLayer();
    void addMap() const;
    void addLevel() const;
    void preloadSounds();
    /// Counts one finished step of loading, and leaves if that was the last of `needed`.
    void finishStep(int needed);
    void quitOut(int needed);

    ResLoadType type_ = ResLoadType::Map;
    int openLevel_ = 0;
    bool cleanCache_ = false;
    int stepCount_ = 0;
    /// The sounds that have finished loading, successfully or not.
    size_t effectCount_ = 0;
};

/// The loader for the node type "WylLoading".
class WylLoadingLoader : public SceneClassLoader<WylLoading> {};
