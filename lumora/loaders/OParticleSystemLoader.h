/*
 * Declares a loader that receives typed values through overridden handlers and finds the setter
 * for each by name. Setters with different parameter types share one map because a variant holds
 * them, and the value type of the handler selects the alternative to look for. The map is static,
 * so all loaders of this class use the same one and the handlers keep no state of their own.
 */
#pragma once

#include <map>
#include <string_view>
#include <variant>

#include "engine_ext/oparticle/OParticleSystem.h"
#include "lumora/loaders/NodeLoader.h"

namespace lumora {

/// Loads modular particle systems, looking up their many settings by name. A setting stored with the wrong
/// type is logged and ignored.
class OParticleSystemLoader : public LoaderOf<OPX::OParticleSystem> {
public:
    // std::get_if needs SetterFor<Value> to occur exactly once in Setter. A new value type
    // therefore needs an alternative here and a handler that delivers it. References count too: a
    // setter taking const std::string& has another type than one taking std::string.
    template <typename Value>
    using SetterFor = void (OPX::OParticleSystem::*)(Value);
    using Setter =
        std::variant<SetterFor<float>, SetterFor<int>, SetterFor<uint32_t>, SetterFor<bool>,
                     SetterFor<engine::Vec2>, SetterFor<engine::Vec3>, SetterFor<const std::string&>,
                     SetterFor<const OPX::MinMaxCurveData&>, SetterFor<const OPX::MinMaxGradientData&>,
                     SetterFor<const OPX::EmissionData&>>;

    OParticleSystemLoader();

    /// Returns the setter of each setting, by the setting's name in scene files.
    static const std::map<std::string_view, Setter>& getSettings();

protected:
    void onHandlePropTypeFloat(engine::Node* node, engine::Node* parent, const std::string& name, float value,
                               ORVReader* reader) override;
    // Also serves settings whose setter takes uint32_t, to which change() converts the int.
    void onHandlePropTypeInteger(engine::Node* node, engine::Node* parent, const std::string& name, int value,
                                 ORVReader* reader) override;
    // Forwards to the Integer handler, so both ways of storing an int reach the same setters.
    void onHandlePropTypeIntegerLabeled(engine::Node* node, engine::Node* parent, const std::string& name,
                                        int value, ORVReader* reader) override;
    void onHandlePropTypeFloatXY(engine::Node* node, engine::Node* parent, const std::string& name,
                                 engine::Vec2 value, ORVReader* reader) override;
    void onHandlePropTypeFloatXYZ(engine::Node* node, engine::Node* parent, const std::string& name,
                                  engine::Vec3 value, ORVReader* reader) override;
    void onHandlePropTypeCheck(engine::Node* node, engine::Node* parent, const std::string& name, bool value,
                               ORVReader* reader) override;
    // Reaches the same bool setters as the Check handler.
    void onHandlePropTypeSeparatorCheck(engine::Node* node, engine::Node* parent, const std::string& name,
                                        bool value, ORVReader* reader) override;
    void onHandlePropTypeString(engine::Node* node, engine::Node* parent, const std::string& name,
                                const std::string& text, ORVReader* reader) override;
    // Accepts any setting with a string setter, because change() compares C++ types and not
    // property types.
    void onHandlePropTypeMaterialFile(engine::Node* node, engine::Node* parent, const std::string& name,
                                      const std::string& file, ORVReader* reader) override;
    void onHandlePropTypeMinMaxCurveData(engine::Node* node, engine::Node* parent, const std::string& name,
                                         const OPX::MinMaxCurveData& curve, ORVReader* reader) override;
    void onHandlePropTypeMinMaxGradientData(engine::Node* node, engine::Node* parent, const std::string& name,
                                            const OPX::MinMaxGradientData& gradient,
                                            ORVReader* reader) override;
    void onHandlePropTypeEmissionData(engine::Node* node, engine::Node* parent, const std::string& name,
                                      const OPX::EmissionData& emission, ORVReader* reader) override;

private:
    /// Applies the named setting. Returns false if there is no such setting or the node is of another type.
    template <typename Value>
    static bool change(engine::Node* node, const std::string& name, Value value);
};

}  // namespace lumora
