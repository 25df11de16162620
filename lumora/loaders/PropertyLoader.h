/*
 * Turns typed property callbacks into table lookups, with NodeLoader as the fallback. A handler
 * calls apply(), which checks the type mask and hands the value's address to applyStored() as an
 * untyped pointer. If that returns false, the same arguments go to NodeLoader. Constructors
 * register tables through use(), so a class deep in the hierarchy has its own table searched
 * before those of its bases. LoaderOf adds node creation on top of such a base.
 */
#pragma once

#include <type_traits>

#include "lumora/loaders/NodeLoader.h"
#include "lumora/loaders/PropertyKind.h"

namespace lumora {

class PropertyTable;

/// A loader that looks its properties up in tables, which subclass constructors register with use().
/// Properties that are in no table are passed on to NodeLoader.
class PropertyLoader : public NodeLoader {
protected:
    /// Adds a table, which takes precedence over those added earlier by base classes. The table must outlive
    /// the loader.
    void use(const PropertyTable& table);

    // Returns true if a table applied the value, in which case the caller must not pass the
    // property on. Value is deduced from the kind alone, because type_identity_t keeps the value
    // parameter out of deduction. The argument is therefore converted to exactly the type that the
    // setter later casts back to from void*. This is also what lets callers pass a braced list
    // such as {animation, progress, loop}.
    template <typename Value>
    bool apply(PropertyKind<Value> kind, engine::Node* node, const std::string& name,
               const std::type_identity_t<Value>& value, ORVReader* reader) const {
        // The value may be a temporary made by the conversion, which lives until the caller's full
        // expression ends. Setters run within that time but must not keep its address.
        return types_[static_cast<size_t>(kind.type)] && applyStored(kind.type, node, name, &value, reader);
    }

// Defines the handler for one property kind. ARGUMENT is the type of its value parameter.
#define LUMORA_TABLE_HANDLER(TYPE, KIND, ARGUMENT)                                                 \
    void onHandlePropType##TYPE(engine::Node* node, engine::Node* parent, const std::string& name, \
                                ARGUMENT value, ORVReader* reader) override {                      \
        if (!apply(kind::KIND, node, name, value, reader)) {                                       \
            NodeLoader::onHandlePropType##TYPE(node, parent, name, value, reader);                 \
        }                                                                                          \
    }
    // These handlers differ only in kind and argument type, and each ARGUMENT must convert to the
    // Value type of its kind. For example, an Integer property with value 5 first runs
    // apply(kind::integer, node, name, 5, reader), and NodeLoader::onHandlePropTypeInteger gets
    // the 5 only if that returns false.
    LUMORA_TABLE_HANDLER(Position, position, engine::Vec2)
    LUMORA_TABLE_HANDLER(Point, point, engine::Vec2)
    LUMORA_TABLE_HANDLER(Size, size, const engine::Size&)
    LUMORA_TABLE_HANDLER(Float, floatValue, float)
    LUMORA_TABLE_HANDLER(FloatScale, floatScale, float)
    LUMORA_TABLE_HANDLER(FloatVar, floatVar, ValueAndVariance)
    LUMORA_TABLE_HANDLER(Integer, integer, int)
    LUMORA_TABLE_HANDLER(IntegerLabeled, integerLabeled, int)
    LUMORA_TABLE_HANDLER(Percent, percent, int)
    LUMORA_TABLE_HANDLER(ToggleGroup, toggleGroup, int)
    LUMORA_TABLE_HANDLER(Byte, byte, uint8_t)
    LUMORA_TABLE_HANDLER(Check, check, bool)
    LUMORA_TABLE_HANDLER(SeparatorCheck, separatorCheck, bool)
    LUMORA_TABLE_HANDLER(Color3, color3, engine::Color3B)
    LUMORA_TABLE_HANDLER(Color4, color4, engine::Color4B)
    LUMORA_TABLE_HANDLER(Color4FVar, color4FVar, const ColorAndVariance&)
    LUMORA_TABLE_HANDLER(BlendFunc, blendFunc, engine::BlendFunc)
    LUMORA_TABLE_HANDLER(Flip, flip, lumora::Flip)
    LUMORA_TABLE_HANDLER(MaterialBall, materialBall, const lumora::MaterialBall&)
    LUMORA_TABLE_HANDLER(SpriteFrame, spriteFrame, engine::SpriteFrame*)
    LUMORA_TABLE_HANDLER(Texture, texture, engine::Texture*)
    LUMORA_TABLE_HANDLER(FrameSet, frameSet, const std::vector<FramePath>&)
    using FramesByLanguage = std::unordered_map<std::string, engine::Value>;
    // The map type needs the FramesByLanguage alias because the comma between its template
    // arguments would split it into two macro arguments.
    LUMORA_TABLE_HANDLER(SpriteFrameI18n, spriteFrameI18n, const FramesByLanguage&)
    LUMORA_TABLE_HANDLER(String, string, const std::string&)
    LUMORA_TABLE_HANDLER(Text, text, const std::string&)
    LUMORA_TABLE_HANDLER(FntFile, fntFile, const std::string&)
    LUMORA_TABLE_HANDLER(FontTTF, fontTTF, const std::string&)
    LUMORA_TABLE_HANDLER(FontI18n, fontI18n, const engine::LocalizationFonts&)
    LUMORA_TABLE_HANDLER(FontOptConfig, fontOptConfig, const engine::FontOptConfig&)
    LUMORA_TABLE_HANDLER(Localization, localization, const engine::LocalizationModel&)
    LUMORA_TABLE_HANDLER(LocalizationV2, localizationV2, const engine::LocalizationModelV2&)
    LUMORA_TABLE_HANDLER(LabelConfig, labelConfig, const std::vector<STLabelConfig>&)
    LUMORA_TABLE_HANDLER(Block, block, const BlockData*)
    LUMORA_TABLE_HANDLER(BlockControl, blockControl, const BlockControlData*)
    LUMORA_TABLE_HANDLER(Callbacks, callbacks, const CallbacksData*)
    LUMORA_TABLE_HANDLER(Wise, wise, const WiseEventData&)
    LUMORA_TABLE_HANDLER(ORVFile, orvFile, engine::Node*)
    LUMORA_TABLE_HANDLER(TableviewOrvFile, tableviewOrvFile, const std::vector<engine::Node*>&)
    LUMORA_TABLE_HANDLER(SpineSkel, spineSkel, const std::string&)
    LUMORA_TABLE_HANDLER(SpineAtlas, spineAtlas, const std::string&)
    LUMORA_TABLE_HANDLER(SpineSkin, spineSkin, const std::string&)
    LUMORA_TABLE_HANDLER(BakeDataFile, bakeDataFile, const std::string&)
    LUMORA_TABLE_HANDLER(VideoConfig, videoConfig, const VideoConfigData&)
    LUMORA_TABLE_HANDLER(PbVertsFile, pbVertsFile, const std::string&)
    LUMORA_TABLE_HANDLER(PolygonFile, polygonFile, const std::string&)
    LUMORA_TABLE_HANDLER(PolygonVerts, polygonVerts, const std::vector<engine::Vec2>&)
#undef LUMORA_TABLE_HANDLER

    void onHandlePropTypeSkelFrame(engine::Node* node, engine::Node* parent, const std::string& name,
                                   const std::string& animation, float progress, bool loop,
                                   ORVReader* reader) override;
    // Like the skeleton frame handler, this one has three value parameters, so the macro, which
    // forwards a single value, cannot define it.
    void onHandlePropTypeBakeAnimation(engine::Node* node, engine::Node* parent, const std::string& name,
                                       const std::string& animation, float start, bool loop,
                                       ORVReader* reader) override;

private:
    // Searches the tables from the newest to the oldest. `value` must point to the C++ type that
    // belongs to `type`. Only apply() ensures this, so call it through there.
    bool applyStored(ORVNodeProperty::PropertyType type, engine::Node* node, const std::string& name,
                     const void* value, ORVReader* reader) const;

    // In order of registration, which puts base class tables first because base constructors run
    // first. The tables are not owned.
    std::vector<const PropertyTable*> tables_;
    // The property types used by any table. It lets the common node properties, which are the majority and
    // are in no table, skip the search.
    PropertyTypes types_;
};

/// A loader that creates its nodes with T::create().
template <typename T, typename Base = PropertyLoader>
class LoaderOf : public Base {
protected:
    // A class derived from LoaderOf<T, Base> creates a T but still inherits the tables that Base
    // registers. Their entries cast the node first, so they take effect only if T derives from the
    // class those tables are for.
    engine::Node* createNode(engine::Node* /*parent*/, ORVReader* /*reader*/) override { return T::create(); }
};

}  // namespace lumora
