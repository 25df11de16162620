#pragma once

#include <string>

namespace engine {

/// Languages by the device's two-letter code; others count as English.
enum class LanguageType {
    English,
    Chinese,
    French,
    Italian,
    German,
    Spanish,
    Dutch,
    Russian,
    Korean,
    Japanese,
    Hungarian,
    Portuguese,
    Arabic,
    Norwegian,
    Polish,
    Turkish,
    Ukrainian,
    Romanian,
    Bulgarian,
    Thai,
    Hindi,
    Malay,
    Indonesian,
    Vietnamese,
    Tagalog
};

/// Bits of each channel of the drawing surface.
struct SurfaceAttributes {
    int red = 8;
    int green = 8;
    int blue = 8;
    int alpha = 8;
    int depth = 24;
    int stencil = 8;
};

/// The program as the platform sees it. The product derives one class and makes one object of it.
class Application {
public:
    Application();
    virtual ~Application();

    /// The one application object, or null before it is made.
    static Application* getInstance();

    /// Asked before the drawing surface exists.
    virtual SurfaceAttributes initGLContextAttrs() { return {}; }
    /// The surface is there: build the view and the first scene. False ends the program.
    virtual bool applicationDidFinishLaunching() = 0;
    virtual void applicationDidEnterBackground() = 0;
    virtual void applicationWillEnterForeground() = 0;

    /// What the platform calls: enterBackground() sends "appEnterBackground" before the handler, and
    /// enterForeground() makes the next frame take 0 seconds.
    void enterBackground();
    void enterForeground();

    LanguageType getCurrentLanguage() const;
    /// The device's full language code, such as "zh-Hans-CN". Valid until the next call.
    virtual const char* getCurrentLanguageFullCode();
    virtual bool openURL(const std::string& url);
};

}  // namespace engine
