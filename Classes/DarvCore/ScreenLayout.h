#pragma once

namespace engine {
class View;
}

/// Decides how large the screens are. They are designed for 640 x 1136 points. A taller surface shows more
/// above and below, and a wider one more at the sides. Screens are always upright: on a surface that lies on
/// its side they take up the middle.
class ScreenLayout {
public:
    /// Sets the view's visible size for the surface that it has now.
    static void apply(engine::View* view);
    /// Lays out all further screens for the current surface. What is in the scene keeps its place on the
    /// surface. Returns false, and changes nothing, if the last layout still fits.
    static bool update();
};
