#pragma once

#include <string>

namespace engine {

/// The languages recognised from the device's two-letter code. Any other code is treated as English.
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

/// The number of bits in each channel of the drawing surface.
struct SurfaceAttributes {
    int red = 8;
    int green = 8;
    int blue = 8;
    int alpha = 8;
    int depth = 24;
    int stencil = 8;
};

/// Receives the platform's life cycle events. The game derives one class from it and creates a
/// single instance.
class Application {
public:
    Application();
    virtual ~Application();

    /// Returns the application object, or null if it has not been created yet.
    static Application* getInstance();

    /// Returns the attributes that the drawing surface should have. Called before the surface is created.
    virtual SurfaceAttributes initGLContextAttrs() { return {}; }
    /// Called once the surface exists, to create the view and the first scene. Returning false
    /// ends the program.
    virtual bool applicationDidFinishLaunching() = 0;
    /// Called for each later surface. Its size may differ from the last one, and so may what covers its
    /// edges.
    virtual void applicationSurfaceChanged() {}
    virtual void applicationDidEnterBackground() = 0;
    virtual void applicationWillEnterForeground() = 0;

    /// Called by the platform to run the two handlers above. enterBackground() first dispatches the event
    /// "appEnterBackground", and enterForeground() sets the next frame's delta time to 0.
    void enterBackground();
    void enterForeground();

    static LanguageType getCurrentLanguage();
    /// Returns the code of the device's language, such as "zh".
    static std::string getCurrentLanguageCode();
    /// Returns the device's full language code, such as "zh-Hans-CN". The pointer is valid until
    /// the next call.
    virtual const char* getCurrentLanguageFullCode();
    virtual bool openURL(const std::string& url);
};

}  // namespace engine
