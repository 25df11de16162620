/*
 * Decodes stored property values and passes them to the loader's handlers. handleProperties() is
 * the entry and takes one of three paths: types that refer to resources or scenes go to
 * loadProperty(), simple values are decoded in its own switch, and compound values go on to
 * applyRecord(). Many strings are stored as indices into the reader's string table, and positions
 * and sizes are converted with the container size of the parent. Scenes can be nested:
 * parsePropTypeORVFile() calls back into the reader, which may use this same loader again, so the
 * custom properties are set aside around that call.
 */
#include "engine/app/Director.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/TextureCache.h"
#include "lumora/loaders/NodeLoader.h"
#include "lumora/proto/LumoraInfo.pb.h"
#include "lumora/reader/AbsoluteLayout.h"
#include "lumora/reader/ORVReader.h"
#include "lumora/reader/SelectorLookup.h"
#include "lumora/reader/StoredRecords.h"
#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {
namespace {

engine::Vec2 toPoint(const LumoraInfo::Vec2& stored) {
    return {stored.x(), stored.y()};
}

// Each axis has its own unit, so x and y may be stored differently; the container's size is needed
// to turn them into absolute coordinates.
engine::Vec2 parsePropTypePosition(const LumoraInfo::Position& stored, const engine::Size& container) {
    return getAbsolutePosition(
        1, {stored.x(), stored.y()}, static_cast<PositionReferenceCorner>(stored.referencecorner()),
        static_cast<PositionUnit>(stored.xunit()), static_cast<PositionUnit>(stored.yunit()), container);
}

engine::Size parsePropTypeSize(const LumoraInfo::Size& stored, const engine::Size& container) {
    return getAbsoluteSize(1, {stored.width(), stored.height()}, static_cast<SizeUnit>(stored.widthunit()),
                           static_cast<SizeUnit>(stored.heightunit()), container);
}

// An empty frame name gives null even if a sheet is named, so handlers have to accept a null
// frame.
engine::SpriteFrame* parsePropTypeSpriteFrame(ORVReader* reader, const LumoraInfo::SpriteFrame& stored) {
    const std::string& name = reader->readCachedString(stored.framename());
    const std::string& sheet = reader->readCachedString(stored.spritesheet());
    return name.empty() ? nullptr : reader->getFrameOfProperty(name, sheet);
}

engine::SpriteFrame* parsePropTypeTexture2(ORVReader* reader, const std::string& name) {
    return name.empty() ? nullptr : reader->getFrameOfTexture(name);
}

engine::Texture* parsePropTypeTexture(ORVReader* reader, const std::string& name) {
    const std::string path = reader->getORVRootPath() + name;
    return path.empty() ? nullptr : engine::Director::getInstance()->getTextureCache()->addImage(path);
}

/// Returns true if values of this type refer to a resource or scene, which is loaded even if the property is
/// not applied.
constexpr bool isLoaded(ORVNodeProperty::PropertyType type) {
    using enum ORVNodeProperty::PropertyType;
    // A type listed here must have a branch in loadProperty(), whose last branch treats whatever
    // is left as a texture or sprite frame.
    return type == SpriteFrame || type == Texture || type == FrameSet || type == ORVFile ||
           type == TableviewOrvFile;
}

// The message gives the scene file, the quorvelName and the type as a number, since an invalid
// type may match no enumerator.
[[noreturn]] void throwUnknownType(const ORVAnimationManager& player, const std::string& quorvelName,
                                   ORVNodeProperty::PropertyType type) {
    throw SceneLoadError("文件【" + player.getORVFileName() + "】quorvelName【" + quorvelName +
                         "】无法解析的属性类型【" + std::to_string(static_cast<int>(type)) + "】");
}

}  // namespace

void NodeLoader::handleProperties(engine::Node* node, engine::Node* parent, ORVReader* reader,
                                  const std::string& name, ORVNodeProperty::PropertyType type,
                                  const LumoraInfo::Value& value, bool apply, const std::string& quorvelName,
                                  const std::string& nodeKey) {
    using enum ORVNodeProperty::PropertyType;
    // The type is cast from a stored number and can hold any value, so it is checked before
    // anything else, even if the property will not be applied. The range relies on Position being
    // the lowest valid enumerator and VideoConfig the highest: a type added after VideoConfig
    // throws until the bound is moved. TimelineInteger is refused by name.
    if (type < Position || type > VideoConfig || type == TimelineInteger)
        throwUnknownType(*reader->getAnimationManager(), quorvelName, type);
    // This has to come before the test of apply, because a resource or scene is loaded even when
    // the node is left unchanged.
    if (isLoaded(type))
        return loadProperty(node, parent, reader, name, type, value, apply, nodeKey);
    if (!apply)
        return;
    // Both lambdas delay their lookup until a case needs it. Here the integer is an index into the
    // string table, not a number to apply.
    const auto text = [&]() -> const std::string& { return reader->readCachedString(value.intvalue()); };
    // When parseProperties() redirects a placeholder's value to the embedded root, parent is still
    // the placeholder's parent, so relative values are measured against that node.
    const auto container = [&] { return reader->getAnimationManager()->getContainerSize(parent); };

    switch (type) {
        case Position:
            return onHandlePropTypePosition(node, parent, name,
                                            parsePropTypePosition(value.position(), container()), reader);
        case Size:
            return onHandlePropTypeSize(node, parent, name, parsePropTypeSize(value.size(), container()),
                                        reader);
        case Point:
            return onHandlePropTypePoint(node, parent, name, toPoint(value.vec2()), reader);
        case PointLock:
            return onHandlePropTypePointLock(node, parent, name, toPoint(value.vec2()), reader);
        case ScaleLock:
            return onHandlePropTypeScaleLock(node, parent, name, toPoint(value.vec2()), reader);
        case Degrees:
            return onHandlePropTypeDegrees(node, parent, name, value.floatvalue(), reader);
        case Integer:
        case AnimatedInteger:
            return onHandlePropTypeInteger(node, parent, name, value.intvalue(), reader);
        case Float:
            return onHandlePropTypeFloat(node, parent, name, value.floatvalue(), reader);
        case FloatVar:
            return onHandlePropTypeFloatVar(node, parent, name, {value.vec2().x(), value.vec2().y()}, reader);
        case Check:
            return onHandlePropTypeCheck(node, parent, name, value.boolvalue(), reader);
        case Byte:
            // The cast keeps the low eight bits: 255 stays 255, but 256 becomes 0.
            return onHandlePropTypeByte(node, parent, name, static_cast<uint8_t>(value.intvalue()), reader);
        case Color3:
            return onHandlePropTypeColor3(node, parent, name, parsePropTypeColor3(value.color3()), reader);
        case Flip:
            return onHandlePropTypeFlip(node, parent, name, {value.flip().flipx(), value.flip().flipy()},
                                        reader);
        case BlendFunc:
            return onHandlePropTypeBlendFunc(
                node, parent, name,
                {static_cast<uint32_t>(value.mode().src()), static_cast<uint32_t>(value.mode().dst())},
                reader);
        case Text:
            return onHandlePropTypeText(node, parent, name, text(), reader);
        case FontTTF:
            return onHandlePropTypeFontTTF(node, parent, name, text(), reader);
        case IntegerLabeled:
            return onHandlePropTypeIntegerLabeled(node, parent, name, value.intvalue(), reader);
        case String:
            return onHandlePropTypeString(node, parent, name, text(), reader);
        case FloatScale:
            return onHandlePropTypeFloatScale(node, parent, name, value.floatvalue(), reader);
        case FloatXY:
            return onHandlePropTypeFloatXY(node, parent, name, toPoint(value.vec2()), reader);
        case SpineSkel:
            return onHandlePropTypeSpineSkel(node, parent, name, text(), reader);
        case SpineAtlas:
            return onHandlePropTypeSpineAtlas(node, parent, name, text(), reader);
        case Percent:
            return onHandlePropTypePercent(node, parent, name, value.percent().value(), reader);
        case Color4:
            return onHandlePropTypeColor4(node, parent, name, parsePropTypeColor4(value.color4()), reader);
        case PbVertsFile:
            return onHandlePropTypePbVertsFile(node, parent, name, text(), reader);
        case SeparatorCheck:
            return onHandlePropTypeSeparatorCheck(node, parent, name, value.boolvalue(), reader);
        case FloatXYZ:
            return onHandlePropTypeFloatXYZ(node, parent, name,
                                            {value.vec3().x(), value.vec3().y(), value.vec3().z()}, reader);
        case MaterialFile:
            return onHandlePropTypeMaterialFile(node, parent, name, text(), reader);
        case BakeDataFile:
            return onHandlePropTypeBakeDataFile(node, parent, name, text(), reader);
        case PolygonFile:
            return onHandlePropTypePolygonFile(node, parent, name, text(), reader);
        case SpineSkin:
            // This string is stored in the value itself, unlike those read through text(), which
            // are indices into the string table.
            return onHandlePropTypeSpineSkin(node, parent, name, value.stringvalue(), reader);
        case ToggleGroup:
            return onHandlePropTypeToggleGroup(node, parent, name, value.togglegroup(), reader);
        default:
            return applyRecord(node, parent, reader, name, type, value);
    }
}

// Each branch loads first and tests apply afterwards. Moving the test ahead would skip the loading
// that handleProperties() promises for these types.
void NodeLoader::loadProperty(engine::Node* node, engine::Node* parent, ORVReader* reader,
                              const std::string& name, ORVNodeProperty::PropertyType type,
                              const LumoraInfo::Value& value, bool apply, const std::string& nodeKey) {
    using enum ORVNodeProperty::PropertyType;
    const std::string& file = reader->readCachedString(value.intvalue());

    if (type == ORVFile) {
        engine::Node* const root = parsePropTypeORVFile(reader, file, parent, nodeKey);
        if (apply)
            onHandlePropTypeORVFile(node, parent, name, root, reader);
    } else if (type == TableviewOrvFile) {
        // The scene is requested three times, and the handler gets the three roots together in the
        // order of loading. The custom properties are saved and restored around each pass.
        std::vector<engine::Node*> roots(3);
        for (engine::Node*& root : roots)
            root = parsePropTypeORVFile(reader, file, parent, nodeKey);
        if (apply)
            onHandlePropTypeTableviewOrvFile(node, parent, name, roots, reader);
    } else if (type == FrameSet) {
        const std::vector<FramePath> frames = parsePropTypeFrameSet(reader, value.frameset());
        if (apply)
            onHandlePropTypeFrameSet(node, parent, name, frames, reader);
    } else {
        // A texture property may name a frame instead of a file. If a frame is found, the node
        // receives it through the sprite frame handler and the texture handler is not called, so a
        // loader that takes textures needs the same name under both kinds. Otherwise the file is
        // loaded as a plain texture.
        const bool isTexture = type == Texture;
        engine::SpriteFrame* const frame = isTexture ? parsePropTypeTexture2(reader, file)
                                                     : parsePropTypeSpriteFrame(reader, value.spriteframe());
        engine::Texture* const texture = isTexture && !frame ? parsePropTypeTexture(reader, file) : nullptr;
        if (apply && isTexture && !frame) {
            onHandlePropTypeTexture(node, parent, name, texture, reader);
        } else if (apply) {
            // The frame can be null here for a sprite frame property with an empty name, but not
            // for a texture property.
            onHandlePropTypeSpriteFrame(node, parent, name, frame, reader);
        }
    }
}

// Reads an embedded scene and returns its root, leaving the custom properties as they were.
// Otherwise loadNode() for a node of the same type inside that scene would clear them: a custom
// "speed" of the outer node would be missing when the reader offers its custom properties to the
// game's objects.
engine::Node* NodeLoader::parsePropTypeORVFile(ORVReader* reader, const std::string& file,
                                               engine::Node* parent, const std::string& nodeKey) {
    // The embedded scene may use this loader too, so set the current node's custom properties aside.
    auto ownProperties = std::move(customProperties_);
    // A moved-from map is valid but its contents are unspecified, so it is emptied explicitly.
    customProperties_.clear();
    engine::Node* const root = reader->readSubScene(file, parent, nodeKey);
    customProperties_ = std::move(ownProperties);
    return root;
}

// handleProperties() calls this last, so the type is in range, is not one that loadProperty()
// handles, and is to be applied. Values are decoded into temporaries or locals, which handlers may
// use only until they return.
void NodeLoader::applyRecord(engine::Node* node, engine::Node* parent, ORVReader* reader,
                             const std::string& name, ORVNodeProperty::PropertyType type,
                             const LumoraInfo::Value& value) {
    using enum ORVNodeProperty::PropertyType;
    const auto text = [&](int index) -> const std::string& { return reader->readCachedString(index); };

    switch (type) {
        case Color4FVar:
            return onHandlePropTypeColor4FVar(node, parent, name, parsePropTypeColor4FVar(value.color4fvar()),
                                              reader);
        case FntFile:
            // For this type the handler gets a path with the reader's root path in front, whereas
            // types such as PolygonFile pass on the stored name as it is.
            return onHandlePropTypeFntFile(node, parent, name,
                                           reader->getORVRootPath() + text(value.intvalue()), reader);
        case Block: {
            const LumoraInfo::Block& stored = value.block();
            const std::string& selectorName = text(stored.selectorname());
            BlockData block{nullptr, reader->getTarget(stored.targettype())};
            block.selector = findSelector(*reader, block.target, selectorName,
                                          &ORVSelectorResolver::onResolveORVCCMenuItemSelector);
            // The handler is called even if no selector was found, with null in place of the data,
            // so it has to test the pointer. The block itself is a local and gone when this
            // returns.
            return onHandlePropTypeBlock(node, parent, name, block.selector ? &block : nullptr, reader);
        }
        case BlockControl: {
            const LumoraInfo::BlockControl& stored = value.block_control();
            const std::string& selectorName = text(stored.selectorname());
            BlockControlData block{nullptr, reader->getTarget(stored.targettype()), stored.controlevents()};
            block.selector = findSelector(*reader, block.target, selectorName,
                                          &ORVSelectorResolver::onResolveORVCCControlSelector);
            // Unlike for a Block, an unresolved selector means no call at all, so the handler gets
            // a non-null pointer from here, and the property is not logged as unexpected either.
            if (block.selector)
                onHandlePropTypeBlockControl(node, parent, name, &block, reader);
            return;
        }
        case SkelFrame:
            return onHandlePropTypeSkelFrame(node, parent, name, text(value.skelframe().animationname()),
                                             value.skelframe().progress(), value.skelframe().loop(), reader);
        case Callbacks: {
            const LumoraInfo::Callbacks& stored = value.callbacks();
            const CallbacksData callbacks{text(stored.callbackname()),
                                          reader->getTarget(stored.targettype())};
            // A callback needs both a target and a name; if one is missing the handler gets null.
            // No selector is looked up: the name itself is passed on.
            const bool isBound = callbacks.target && !callbacks.name.empty();
            return onHandlePropTypeCallbacks(node, parent, name, isBound ? &callbacks : nullptr, reader);
        }
        case Localization:
            return onHandlePropTypeLocalization(node, parent, name,
                                                parsePropTypeLocalization(value.localization()), reader);
        case MinMaxGradientData:
            return onHandlePropTypeMinMaxGradientData(
                node, parent, name, parsePropTypeMinMaxGradientData(value.minmaxgradientdata()), reader);
        case MinMaxCurveData:
            return onHandlePropTypeMinMaxCurveData(
                node, parent, name, parsePropTypeMinMaxCurveData(value.minmaxcurvedata()), reader);
        case EmissionData:
            return onHandlePropTypeEmissionData(node, parent, name,
                                                parsePropTypeEmissionData(value.emissiondata()), reader);
        case MaterialBall:
            return onHandlePropTypeMaterialBall(node, parent, name,
                                                parsePropTypeMaterialBall(value.materialball()), reader);
        // Here the animation's name is stored as text in the value, whereas SkelFrame stores an
        // index.
        case BakeAnimation:
            return onHandlePropTypeBakeAnimation(node, parent, name, value.bakeanimation().animationname(),
                                                 value.bakeanimation().starttime(),
                                                 value.bakeanimation().loop(), reader);
        case Wise:
            return onHandlePropTypeWise(node, parent, name, parsePropTypeWise(value.wise()), reader);
        case PolygonVerts:
            return onHandlePropTypePolygonVerts(node, parent, name,
                                                parsePropTypePolygonVerts(value.polygonverts()), reader);
        case LocalizationV2:
            return onHandlePropTypeLocalizationV2(
                node, parent, name, parsePropTypeLocalizationV2(value.localizationv2()), reader);
        case SpriteFrameI18n:
            return onHandlePropTypeSpriteFrameI18n(
                node, parent, name, parsePropTypeSpriteFrameI18n(reader, value.spriteframei18n()), reader);
        case FontI18n:
            return onHandlePropTypeFontI18n(node, parent, name,
                                            parsePropTypeFontI18n(reader, value.fonti18n()), reader);
        case FontOptConfig:
            return onHandlePropTypeFontOptConfig(node, parent, name,
                                                 parsePropTypeFontOptConfig(value.fontoptconfig()), reader);
        case LabelConfig:
            return onHandlePropTypeLabelConfig(node, parent, name,
                                               parsePropTypeLabelConfig(reader, value.labelconfig()), reader);
        case VideoConfig:
            return onHandlePropTypeVideoConfig(
                node, parent, name,
                {text(value.videoconfig().videopath()), value.videoconfig().firstswitch(),
                 value.videoconfig().secondswitch()},
                reader);
        // Reached by a type within the valid range for which neither switch has a case. The
        // property is skipped without a message, so a new enumerator needs a case of its own.
        default:
            return;
    }
}

}  // namespace lumora
