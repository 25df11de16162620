#include "benchmarks/Bench.h"
#include "engine/app/Director.h"
#include "engine/particle/ParticleSystemQuad.h"
#include "engine/render/Renderer.h"
#include "engine/texture/Texture.h"
#include "engine_ext/oparticle/OParticleSystem.h"

/// Compares a modular particle system with the engine's own one. Both keep 10,000 particles that move, grow
/// and change their colour. The measure is the time of simulating a frame and of making its quads; drawing
/// them is the same work for both.
namespace {

using namespace engine;
using bench::median;
using bench::threadMilliseconds;

constexpr int particleCount = 10'000;
constexpr float frameSeconds = 1.0f / 60;
constexpr float life = 2;
constexpr int framesOfLife = 120;
constexpr int frames = 60;
constexpr int turns = 12;

/// Lives through the frames of one life and then measures `frames` more. `update` brings the particles and
/// their quads up to date, and `draw` queues them.
template <typename Update, typename Draw>
double measure(Update update, Draw draw) {
    Renderer* const renderer = Director::getInstance()->getRenderer();
    std::vector<double> times;
    for (int i = 0; i < framesOfLife + frames; i++) {
        times.push_back(threadMilliseconds([&] { update(renderer); }));
        draw(renderer);
        renderer->render();
    }
    return median({times.begin() + framesOfLife, times.end()});
}

double measureEngine(Texture* texture) {
    const RefPtr<ParticleSystemQuad> system = ParticleSystemQuad::createWithTotalParticles(particleCount);
    system->setTexture(texture);
    system->setDuration(-1);
    system->setLife(life);
    system->setEmissionRate(particleCount / life);
    system->setSpeed(100);
    system->setSpeedVar(50);
    system->setAngleVar(180);
    system->setGravity({0, -50});
    system->setStartSize(10);
    system->setEndSize(20);
    system->setStartColor({1, 1, 1, 1});
    system->setEndColor({1, 0, 0, 0});
    return measure([&](Renderer*) { system->update(frameSeconds); },
                   [&](Renderer* renderer) { system->draw(renderer, Mat4::identity, 0); });
}

/// Returns a curve that runs straight from one value to another.
OPX::MinMaxCurveData straight(float from, float to) {
    OPX::MinMaxCurveData curve;
    curve.scalar = 1;
    curve.minMaxState = OPX::MinMaxCurve::curve;
    curve.maxCurve.keyframes = {{0, from, 0, to - from}, {1, to, to - from, 0}};
    return curve;
}

OPX::MinMaxCurveData constant(float value) {
    OPX::MinMaxCurveData curve;
    curve.scalar = value;
    return curve;
}

double measureModules(Texture* texture) {
    const RefPtr<OPX::OParticleSystem> system = OPX::OParticleSystem::create();
    system->setTexture(texture);
    system->setInitialModuleMaxNumParticles(particleCount);
    system->setInitialModuleLifetime(constant(life));
    system->setInitialModuleSpeed(constant(100));
    system->setInitialModuleSize(constant(10));
    system->setEmissionModuleRate(constant(particleCount / life));
    system->setShapeModuleType(OPX::ShapeModule::sphere);
    system->setVelocityModuleEnabled(true);
    system->setVelocityModuleXCurve(straight(0, 50));
    system->setVelocityModuleYCurve(straight(0, -50));
    system->setVelocityModuleZCurve(straight(0, 0));
    system->setSizeModuleEnabled(true);
    system->setSizeModuleCurve(straight(1, 2));
    system->setColorModuleEnabled(true);
    OPX::MinMaxGradientData color;
    color.minMaxState = OPX::MinMaxGradient::gradient;
    color.maxGradient = {{{0, {255, 255, 255}}, {65535, {255, 0, 0}}}, {{0, 255}, {65535, 0}}};
    system->setColorModuleGradient(color);
    system->AwakeFromLoad();

    // This system makes its quads as it is drawn.
    return measure(
        [&](Renderer* renderer) {
            system->Update0(frameSeconds);
            system->Update1(frameSeconds);
            system->Update2();
            system->draw(renderer, Mat4::identity, 0);
        },
        [](Renderer*) {});
}

void benchParticles(bench::Report& report) {
    const RefPtr<Texture> texture = adopt(new Texture());
    texture->initWithData(nullptr, 16, 16, {16, 16});
    // Alternate short runs, so that other load on the machine affects both equally.
    std::vector<double> modules;
    std::vector<double> engines;
    for (int turn = 0; turn < turns; ++turn) {
        modules.push_back(measureModules(texture.get()));
        engines.push_back(measureEngine(texture.get()));
    }
    report.compare("10,000 modular particles, a frame, against the engine's", median(modules),
                   median(engines), "ms", 2);
}

const bench::Registration registration("particles", benchParticles);

}  // namespace
