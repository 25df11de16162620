// Plays a group of modular particle systems while the input changes their settings, often to values that make
// no sense.

#include <fuzzer/FuzzedDataProvider.h>

#include <limits>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/scene/Scene.h"
#include "engine/texture/Texture.h"
#include "engine_ext/oparticle/OParticleSystem.h"
#include "lumora/loaders/OParticleSystemLoader.h"

using namespace engine;
using namespace OPX;

namespace {

// Turns input bytes into arguments for the setters. Compound types are read field by field down to
// the bool, integer, float and string overloads. The order of the reads decides which byte ends up
// where, so changing it gives saved inputs another meaning.
class Input : public FuzzedDataProvider {
public:
    using FuzzedDataProvider::FuzzedDataProvider;

    void read(bool* value) { *value = ConsumeBool(); }
    // Half of the choices are small numbers from 0 to 11, which a draw from the full range of a
    // wide type would hardly ever hit. A bool is integral too, but its own overload is preferred
    // because it is not a template.
    template <typename Integer>
    requires std::is_integral_v<Integer>
    void read(Integer* value) {
        *value = ConsumeBool() ? ConsumeIntegralInRange<Integer>(0, 11) : ConsumeIntegral<Integer>();
    }
    void read(float* value) {
        using Limits = std::numeric_limits<float>;
        // NaN, the infinities and the sizes beyond 500 cannot come from the plain range below.
        // When the input is used up, ConsumeBool() gives false and the range gives its minimum, so
        // a float then reads as -500.
        constexpr float special[] = {0,
                                     -0.0f,
                                     -1,
                                     1e-30f,
                                     1e-5f,
                                     0.01f,
                                     0.5f,
                                     1,
                                     2,
                                     100,
                                     1e9f,
                                     1e30f,
                                     Limits::max(),
                                     Limits::infinity(),
                                     -Limits::infinity(),
                                     Limits::quiet_NaN()};
        *value = ConsumeBool() ? PickValueInArray(special) : ConsumeFloatingPointInRange<float>(-500, 500);
    }
    void read(Vec2* value) {
        read(&value->x);
        read(&value->y);
    }
    void read(Vec3* value) {
        read(&value->x);
        read(&value->y);
        read(&value->z);
    }
    void read(std::string* value) { *value = ConsumeRandomLengthString(4); }

    void read(KeyframeData* key) {
        read(&key->time);
        read(&key->value);
        read(&key->inSlope);
        read(&key->outSlope);
    }
    void read(AnimationCurveData* curve) {
        readList(&curve->keyframes);
        read(&curve->preInfinity);
        read(&curve->postInfinity);
    }
    void read(MinMaxCurveData* curve) {
        read(&curve->scalar);
        read(&curve->minMaxState);
        // A constant needs only the scalar. The curves stay as constructed, and the bytes they
        // would have taken go to later reads.
        if (curve->minMaxState == MinMaxCurve::constant)
            return;
        read(&curve->maxCurve);
        read(&curve->minCurve);
    }

    // One byte changes one channel. The others keep the values they were constructed with.
    void read(Color3B* color) { color->g = ConsumeIntegral<uint8_t>(); }
    void read(Color4B* color) { color->a = ConsumeIntegral<uint8_t>(); }
    void read(ColorKeyData* key) {
        read(&key->time);
        read(&key->color);
    }
    void read(AlphaKeyData* key) {
        read(&key->time);
        read(&key->alpha);
    }
    void read(GradientNEWData* gradient) {
        readList(&gradient->colorKeys);
        readList(&gradient->alphaKeys);
    }
    // Unlike the curves, the gradients and colours are read in each state, so data that the state
    // does not call for is filled in as well.
    void read(MinMaxGradientData* gradient) {
        read(&gradient->minMaxState);
        read(&gradient->maxGradient);
        read(&gradient->minGradient);
        read(&gradient->minColor);
        read(&gradient->maxColor);
    }

    void read(BurstData* burst) {
        read(&burst->time);
        read(&burst->count);
    }
    void read(EmissionData* emission) { readList(&emission->bursts); }

private:
    template <typename Element>
    void readList(std::vector<Element>* list) {
        // Zero elements is a valid outcome, and the certain one once the input is used up. Keys
        // are not sorted by time, so curves and gradients also arrive out of order.
        list->resize(ConsumeIntegralInRange<size_t>(0, 12));
        for (Element& element : *list)
            read(&element);
    }
};

// Takes the argument type from the setter itself, so a setting of a new type needs only a matching
// read() in Input.
template <typename Value>
void changeBy(void (OParticleSystem::*setter)(Value), OParticleSystem& system, Input& input) {
    // Setters may take a const reference, so the type is decayed to get a local that can be
    // written. The braces give a defined value to fields that read() skips, such as the curves of
    // a constant.
    std::decay_t<Value> value{};
    input.read(&value);
    (system.*setter)(value);
}

void scale(OParticleSystem& system, Input& input) {
    Vec2 factors;
    input.read(&factors);
    system.setScale(factors.x, factors.y);
}

void move(OParticleSystem& system, Input& input) {
    Vec2 position;
    input.read(&position);
    system.setPosition(position);
}

void triggerEvent(OParticleSystem& system, Input& input) {
    system.triggerLumoraTimelineEvent(input.ConsumeIntegralInRange(0, 5));
}

void control(OParticleSystem& system, Input& input) {
    constexpr void (OParticleSystem::*controls[])() = {
        &OParticleSystem::Play, &OParticleSystem::Stop,         &OParticleSystem::Clear,
        &OParticleSystem::Cull, &OParticleSystem::KeepUpdating,
    };
    (system.*input.PickValueInArray(controls))();
}

void leaveAndReturn(OParticleSystem& system, Input&) {
    // The parent may own the last reference, so this one keeps the system alive between removal
    // and return. The parent has to be fetched before the removal, which clears it.
    const RefPtr<OParticleSystem> holder(&system);
    Node* const parent = system.getParent();
    system.removeFromParent();
    parent->addChild(&system);
}

void changeSetting(OParticleSystem& system, Input& input) {
    const auto& settings = lumora::OParticleSystemLoader::getSettings();
    const auto setting =
        std::next(settings.begin(), input.ConsumeIntegralInRange<ptrdiff_t>(0, std::ssize(settings) - 1));
    // The settings hold setters of different types. The visit calls changeBy() with the actual
    // type, which is how the right read() is chosen at compile time.
    std::visit([&](auto setter) { changeBy(setter, system, input); }, setting->second);
}

void change(OParticleSystem& system, Input& input) {
    constexpr void (*changes[])(OParticleSystem&, Input&) = {scale, move, triggerEvent, control,
                                                             leaveAndReturn};
    // Most of the changes are of settings.
    const size_t number = input.ConsumeIntegralInRange<size_t>(0, 99);
    (number < std::size(changes) ? changes[number] : changeSetting)(system, input);
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    Director* const director = Director::getInstance();
    if (!director->getView())
        director->setView(View::create({64, 64}));
    // Shared by all inputs and deliberately kept for the life of the process.
    static Texture* const texture = new Texture();

    Scene* const scene = Scene::create();
    OParticleSystem* systems[3];
    Node* parent = scene;
    // Each system becomes the child of the one before it, so moving, scaling or removing the first
    // also affects the other two.
    for (OParticleSystem*& system : systems) {
        system = OParticleSystem::create();
        system->setTexture(texture);
        system->setSubEmitterModuleEnabled(true);
        parent->addChild(system);
        parent = system;
    }
    director->runWithScene(scene);

    Input input(data, size);
    for (int frame = 0; frame < 4; frame++) {
        // With no input left the count is 0 and the step below is the first in its list, 0.016, so
        // the remaining frames still play without changes.
        for (int i = input.ConsumeIntegralInRange(0, 12); i > 0; i--)
            change(*input.PickValueInArray(systems), input);
        director->mainLoop(input.PickValueInArray({0.016f, 0.0f, 0.00005f, 0.1f, 1.0f}));
    }
    return 0;
}
