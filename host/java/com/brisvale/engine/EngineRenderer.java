package com.brisvale.engine;

/**
 * Through this class an app drives the native library: its files, surface, frames, sound and input.
 *
 * <p>The methods of the first two groups are listed in the order in which an app calls them. A call that fails or
 * comes too early returns false or null, and the log says why. The "GL thread" is the one on which the GL context is
 * current; the game runs there.
 */
public final class EngineRenderer {
    /** The sample rate of {@link #nativeMixAudio}, in Hz. */
    public static final int SAMPLE_RATE = 44100;

    /** The phases of {@link #nativeTouch}. */
    public static final int TOUCH_BEGAN = 0, TOUCH_MOVED = 1, TOUCH_ENDED = 2, TOUCH_CANCELLED = 3;

    /** The codes of {@link #nativeKeyReleased}. They are the engine's own, not Android's. */
    public static final int KEY_BACK = 6, KEY_MENU = 18;

    private EngineRenderer() {}

    // ---- Before there is a surface, on any one thread. An activity that is created again may repeat these calls.

    /** Sets the folder for everything that the game saves, such as {@code getFilesDir()}. It is created if missing. */
    public static native boolean nativeSetWritableFolder(String path);

    /**
     * Sets where the packaged assets are: in the folder "assets/" of a zip archive, such as the APK at {@code
     * getApplicationInfo().sourceDir}, or directly in a folder on disk.
     */
    public static native boolean nativeSetAssets(String path);

    /** Creates the game's application object. Further calls do nothing. */
    public static native void nativeStart();

    /** Returns what the surface is to be created with: the bits of red, green, blue, alpha, depth and stencil. */
    public static native int[] nativeGetSurfaceAttributes();

    /** Describes the screen: its density, and the pixels along each edge that notches take. This call is optional. */
    public static native void nativeSetScreen(float dotsPerInch, float left, float bottom, float right, float top);

    // ---- On the GL thread

    /** Tells the game that a new OpenGL ES 2 context is current: the first one, or one that replaces a lost one. */
    public static native boolean nativeSurfaceCreated();

    /** Tells the game the size of the surface in pixels. The first successful call launches the game. */
    public static native boolean nativeSurfaceChanged(int width, int height);

    /** Runs and draws a frame of the time that has passed since the last one. Returns false once the game has ended. */
    public static native boolean nativeDrawFrame();

    /** Does the same for a frame of exactly {@code seconds}, for playing by script. */
    public static native boolean nativeStepFrame(float seconds);

    /** Returns false while frames draw nothing, as in the background. */
    public static native boolean nativeIsAnimating();

    /** Sends the game to the background, where it saves what it holds. The process may be killed after this call. */
    public static native void nativePause();

    /** Brings the game back to the foreground. */
    public static native void nativeResume();

    // ---- On any thread. Input is delivered by the next frame.

    /**
     * Fills {@code samples} with the next part of the sound: interleaved stereo floats at {@link #SAMPLE_RATE}. An audio
     * thread calls this in a loop and writes the samples to its device. While nobody calls it, sounds run on unheard.
     */
    public static native void nativeMixAudio(float[] samples);

    /** Posts a touch of the finger {@code id}, in pixels from the upper left corner of the surface. */
    public static native void nativeTouch(int id, int phase, float x, float y);

    /** Posts the release of a key. */
    public static native void nativeKeyReleased(int keyCode);

    /** Posts the whole text of the open text entry, after each change. */
    public static native void nativeTextChanged(String text);

    /** Posts that the text entry was closed, by the return key or otherwise. */
    public static native void nativeTextEnded(boolean byReturn);

    /** Tells the game that the launch is over as far as ads are concerned. */
    public static native void nativeSetAdPosGameLaunchFinished();
}
