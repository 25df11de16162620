package com.brisvale.engine;

/** Through this class an app drives the native side: its surface, its frames and its input. */
public final class EngineRenderer {
    private EngineRenderer() {}

    /** Makes the game's application object: once, as soon as the library is loaded. */
    public static native void nativeStart();

    /** What the surface is to be made with: bits of red, green, blue, alpha, depth and stencil. */
    public static native int[] nativeGetSurfaceAttributes();

    /** The screen, before its first surface: its density, and the pixels along each edge that notches take. */
    public static native void nativeSetScreen(float dotsPerInch, float left, float bottom, float right, float top);

    /** The surface exists or has a new size; the first call launches the game. */
    public static native boolean nativeSurfaceChanged(int width, int height);

    public static native void nativeContextRecreated();

    /** False once the game has ended. */
    public static native boolean nativeDrawFrame();

    public static native void nativePause();

    public static native void nativeResume();

    /** Phase: 0 began, 1 moved, 2 ended, 3 cancelled; pixels, y downwards. */
    public static native void nativeTouch(int id, int phase, float x, float y);

    public static native void nativeKeyReleased(int keyCode);

    /** The whole text of the open text entry, after each change. */
    public static native void nativeTextChanged(String text);

    /** The text entry was closed, by the return key or otherwise. */
    public static native void nativeTextEnded(boolean byReturn);

    /** The launch is over as far as ads are concerned. */
    public static native void nativeSetAdPosGameLaunchFinished();
}
