/*
 * Declares the loaders for sprites and for nodes that are drawn from sprites. Those for Sprite
 * subclasses derive from LoaderOf<T, SpriteLoader>, which changes the class of the created node
 * but keeps SpriteLoader's property table. The last two override createNode() because their nodes
 * need more than a plain T::create().
 */
#pragma once

#include "engine/sprite/Sprite.h"
#include "engine_ext/sprite/KelmFrameActionSprite.h"
#include "engine_ext/sprite/SpriteI18n.h"
#include "engine_ext/sprite/TiledPolygonSprite.h"
#include "lumora/loaders/NodeLoader.h"

namespace lumora {

// The constructor registers the table that the loaders derived from this one fall back on.
class SpriteLoader : public LoaderOf<engine::Sprite> {
public:
    SpriteLoader();
};

class KelmFrameActionSpriteLoader : public LoaderOf<KelmFrameActionSprite, SpriteLoader> {
public:
    KelmFrameActionSpriteLoader();
};

class TiledPolygonSpriteLoader : public LoaderOf<TiledPolygonSprite, SpriteLoader> {
public:
    TiledPolygonSpriteLoader();
};

class SpriteI18nLoader : public LoaderOf<SpriteI18n, SpriteLoader> {
public:
    SpriteI18nLoader();
};

/// Creates nine-slice sprites with their anchor point at the lower left corner.
class Scale9SpriteLoader : public NodeLoader {
public:
    Scale9SpriteLoader();

protected:
    engine::Node* createNode(engine::Node* parent, ORVReader* reader) override;
};

/// Creates progress timers with an empty sprite.
class ProgressTimerLoader : public NodeLoader {
public:
    ProgressTimerLoader();

protected:
    engine::Node* createNode(engine::Node* parent, ORVReader* reader) override;
};

}  // namespace lumora
