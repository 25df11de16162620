/*
 * Measures the drawing of the same flights by the engine and by SDL's renderer, along with the
 * engine's draw calls and memory for a sprite. makeFlights() and makeSheet() give both sides equal
 * input, and measureSdl() and measureEngine() each open a Window of their own, draw 60 frames and
 * take the median. measureBoth() runs them in one of two orders after a warm-up. benchSprites()
 * starts a new process for each turn, alternates the order, and reports the medians of the turns.
 */
#include <SDL.h>
#include <malloc.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <vector>

#include "benchmarks/Bench.h"
#include "engine/actions/ActionTransform.h"
#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/ReleasePool.h"
#include "engine/render/Gl.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/Texture.h"

/// Draws 10,000 small moving sprites from one sprite sheet, and compares our update, visit and draw with the
/// equivalent calls to SDL's renderer. Both draw the same pixels with the same driver, filtering and
/// blending, into a window with only a colour buffer, as SDL's renderer uses. The measure is the CPU time of
/// the drawing thread until the frame is finished. The software driver rasterizes on its own threads, which
/// is the same work for both and is not measured; the rest of the driver's work is included in both times.
namespace {

using namespace engine;
using bench::median;
using bench::threadMilliseconds;

constexpr int spriteCount = 10'000;
constexpr int frames = 60;
constexpr int turns = 12;
constexpr int screenWidth = 1080;
constexpr int screenHeight = 1920;
constexpr int cell = 16;
constexpr int cellsPerSide = 4;
// 4 cells of 16 pixels make a square sheet with sides of 64 pixels.
constexpr int sheetSide = cell * cellsPerSide;

// The cell of the sheet that a sprite shows, and the lower left corner of the sprite at the start
// and the end of its way, with y pointing up.
struct Flight {
    int cellX;
    int cellY;
    Vec2 from;
    Vec2 to;
};

void require(bool condition, const char* what) {
    if (!condition) {
        std::fprintf(stderr, "sprites bench: %s failed\n", what);
        std::exit(2);
    }
}

// The fixed seed gives every process the same flights. The standard defines the numbers of mt19937
// but not those of its distributions, so a plain remainder is used.
std::vector<Flight> makeFlights() {
    std::mt19937 random(1);
    const auto below = [&](int end) { return int(random() % unsigned(end)); };
    std::vector<Flight> flights;
    for (int i = 0; i < spriteCount; ++i) {
        const auto place = [&] {
            // Separate statements fix the order of the two draws, which would be unspecified for
            // arguments of a call. x is at most 1063 and y at most 1903, so a sprite of 16 pixels
            // stays inside the window.
            const int x = below(screenWidth - cell);
            const int y = below(screenHeight - cell);
            return Vec2(float(x), float(y));
        };
        const Vec2 from = place();
        const Vec2 to = place();
        flights.push_back({below(cellsPerSide), below(cellsPerSide), from, to});
    }
    return flights;
}

// Returns four bytes for each pixel: red, green, blue, alpha. Values wrap at 256: pixel 60 gets
// 300, 180 and 420, stored as 44, 180 and 164. Alpha is 255 throughout, so the colours count as
// premultiplied without a conversion.
std::vector<uint8_t> makeSheet() {
    std::vector<uint8_t> pixels;
    for (int i = 0; i < sheetSide * sheetSide; ++i) {
        for (const int channel : {i * 5, i * 3, i * 7, 255})
            pixels.push_back(uint8_t(channel));
    }
    return pixels;
}

/// A window without a display, for OpenGL ES 2.
class Window {
public:
    Window() {
        // SDL chooses the video driver in SDL_Init(), so the hint has to come first.
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        require(SDL_Init(SDL_INIT_VIDEO) == 0, "SDL");
        // The attributes apply to windows and contexts created later, so they must be set before
        // SDL_CreateWindow().
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
        SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 0);
        window_ = SDL_CreateWindow("", 0, 0, screenWidth, screenHeight, SDL_WINDOW_OPENGL);
        require(window_, "the window");
    }
    ~Window() {
        // The window goes before SDL itself. SDL_Quit() shuts down SDL as a whole, so two of these
        // objects must not exist at the same time.
        SDL_DestroyWindow(window_);
        SDL_Quit();
    }
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    SDL_Window* get() const { return window_; }

private:
    SDL_Window* window_;
};

double measureSdl(const std::vector<Flight>& flights) {
    const Window window;
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    // SDL turns batching off by default when a certain driver is asked for, as in the line above.
    // Without this hint, SDL would be measured at its slower setting.
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    SDL_Renderer* const renderer = SDL_CreateRenderer(window.get(), -1, 0);
    require(renderer, "SDL's renderer");
    // Fetched once the renderer exists, because that is what creates the OpenGL context here.
    const auto finish = reinterpret_cast<PFNGLFINISHPROC>(SDL_GL_GetProcAddress("glFinish"));

    SDL_Texture* const sheet =
        SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ABGR8888, SDL_TEXTUREACCESS_STATIC, sheetSide, sheetSide);
    SDL_UpdateTexture(sheet, nullptr, makeSheet().data(), sheetSide * 4);
    // Computes source + destination * (1 - source alpha). SDL's ordinary blend mode would multiply
    // the source by its alpha as well.
    const SDL_BlendMode premultiplied = SDL_ComposeCustomBlendMode(
        SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
        SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
    require(SDL_SetTextureBlendMode(sheet, premultiplied) == 0, "premultiplied blending");

    std::vector<double> times;
    for (int frame = 1; frame <= frames; ++frame) {
        const float t = float(frame) / frames;
        times.push_back(threadMilliseconds([&] {
            SDL_RenderClear(renderer);
            for (const Flight& flight : flights) {
                // The place is the lower left corner, while SDL wants the upper edge counted from
                // the top. A sprite at y = 0 therefore gets 1920 - 16 - 0 = 1904.
                const Vec2 place = flight.from.lerp(flight.to, t);
                const SDL_Rect source{flight.cellX * cell, flight.cellY * cell, cell, cell};
                // SDL's y axis points down.
                const SDL_FRect target{place.x, screenHeight - cell - place.y, cell, cell};
                SDL_RenderCopyF(renderer, sheet, &source, &target);
            }
            SDL_RenderPresent(renderer);
            // Waits until the driver has carried out the frame, so that no work slips into the
            // next measurement.
            finish();
        }));
    }
    // Frees the sheet as well, and must happen while the window still exists.
    SDL_DestroyRenderer(renderer);
    return median(times);
}

struct Result {
    double frame = 0;
    double drawCalls = 0;
    double bytesPerSprite = 0;
};

Result measureEngine(const std::vector<Flight>& flights) {
    const Window window;
    const SDL_GLContext context = SDL_GL_CreateContext(window.get());
    // SDL_GL_CreateContext() also makes the context current, which has to happen before the
    // functions are loaded.
    require(context && gl::load(SDL_GL_GetProcAddress), "OpenGL ES 2");
    Director* const director = Director::getInstance();
    director->getRenderer()->handleContextLost();
    director->setView(View::create({screenWidth, screenHeight}));
    const RefPtr<Texture> sheet = adopt(new Texture());
    sheet->initWithData(makeSheet().data(), sheetSide, sheetSide, {sheetSide, sheetSide});
    const RefPtr<Scene> scene = Scene::create();
    // Clears what the setup has left in the pool, so that its release does not distort the
    // difference between the two memory readings.
    ReleasePool::instance().drain();

    Result result;
    // The bytes of the heap that are in use. The difference to the later reading covers the
    // sprites and the scene's growing list of children.
    const size_t before = mallinfo2().uordblks;
    for (const Flight& flight : flights) {
        const Rect rect(float(flight.cellX * cell), float(flight.cellY * cell), cell, cell);
        Sprite* const sprite = Sprite::createWithTexture(sheet.get(), rect);
        // With the anchor at zero, the position is the lower left corner, as measureSdl() assumes.
        sprite->setAnchorPoint({});
        sprite->setPosition(flight.from);
        scene->addChild(sprite);
    }
    ReleasePool::instance().drain();
    result.bytesPerSprite = double(mallinfo2().uordblks - before) / spriteCount;

    // Relies on the scene keeping its children in the order in which they were added, so that each
    // sprite gets the end of its own flight. The actions are created after the second memory
    // reading and are not part of a sprite's size.
    size_t next = 0;
    for (Node* sprite : scene->getChildren())
        sprite->runAction(MoveTo::create(frames / 60.0f, flights[next++].to));
    director->runWithScene(scene.get());

    std::vector<double> times;
    for (int frame = 1; frame <= frames; ++frame) {
        times.push_back(threadMilliseconds([&] {
            // 60 steps of 1/60 second match the action's length of one second, as t runs from 1/60
            // to 1 in measureSdl().
            director->mainLoop(1.0f / 60);
            SDL_GL_SwapWindow(window.get());
            gl::Finish();
        }));
        // Keeps the worst frame, since the number is held against a limit.
        result.drawCalls = std::max(result.drawCalls, double(director->getRenderer()->getDrawnBatches()));
    }
    result.frame = median(times);
    scene->removeAllChildren();
    gl::unload();
    SDL_GL_DeleteContext(context);
    return result;
}

struct Turn {
    double sdlFrame = 0;
    Result ours;
};

// The order is a template parameter so that each variant is a plain function that takes only the
// result, as bench::inNewProcess() is given it.
template <bool engineFirst>
void measureBoth(Turn& turn) {
    const std::vector<Flight> flights = makeFlights();
    // A warm-up, in which the driver allocates its memory.
    measureSdl(flights);
    if (engineFirst)
        turn.ours = measureEngine(flights);
    turn.sdlFrame = measureSdl(flights);
    if (!engineFirst)
        turn.ours = measureEngine(flights);
}

void benchSprites(bench::Report& report) {
    // Each turn has a process of its own and the other order, because the memory that earlier windows have
    // left behind makes a difference of a hundredth or two.
    std::vector<double> sdlFrames;
    std::vector<double> ourFrames;
    Result ours;
    for (int turn = 0; turn < turns; ++turn) {
        // Even turns measure SDL first and odd turns the engine, which makes six of each.
        const Turn measured = bench::inNewProcess(turn % 2 == 0 ? measureBoth<false> : measureBoth<true>);
        // Only the times are combined over the turns. The draw calls and the memory reported below
        // are those of the last turn.
        ours = measured.ours;
        sdlFrames.push_back(measured.sdlFrame);
        ourFrames.push_back(ours.frame);
    }
    report.compare("10,000 moving sprites, a frame, against SDL's renderer", median(ourFrames),
                   median(sdlFrames), "ms");
    report.compare("draw calls of 10,000 sprites, against the limit", ours.drawCalls, 10, "calls");
    report.compare("memory of a sprite, against the limit", ours.bytesPerSprite, 1024, "bytes");
}

const bench::Registration registration("sprites", benchSprites);

}  // namespace
