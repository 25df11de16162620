package com.brisvale.engine;

/**
 * The interface through which an app drives the native library: files, surface, frames, sound and input.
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

    /** Returns the bit sizes to create the surface with: red, green, blue, alpha, depth and stencil. */
    public static native int[] nativeGetSurfaceAttributes();

    // ---- On the GL thread

    /** Notifies the game that a new OpenGL ES 2 context is current: the first one, or a replacement for a lost one. */
    public static native boolean nativeSurfaceCreated();

    /**
     * Sets the screen's density, and how many pixels at each edge of the surface are covered by notches or the phone's
     * own bars. Texts and buttons stay clear of them. An app calls this before each {@link #nativeSurfaceChanged}. This
     * call is optional.
     */
    public static native void nativeSetScreen(float dotsPerInch, float left, float bottom, float right, float top);

    /**
     * Reports the size of the surface in pixels. The first surface that is not empty launches the game. When the size
     * changes later, a screen that is already open is fitted into the surface, and the next one is laid out for it.
     */
    public static native boolean nativeSurfaceChanged(int width, int height);

    /** Runs and draws one frame, advancing by the real time elapsed. Returns false once the game has ended. */
    public static native boolean nativeDrawFrame();

    /** Works like {@link #nativeDrawFrame}, but advances by exactly {@code seconds}. Used for scripted runs. */
    public static native boolean nativeStepFrame(float seconds);

    /** Returns false while drawing is suspended, for example in the background. */
    public static native boolean nativeIsAnimating();

    /** Sends the game to the background, which makes it save its state. The process may be killed after this call. */
    public static native void nativePause();

    /** Brings the game back to the foreground. */
    public static native void nativeResume();

    // ---- On any thread. Input is delivered by the next frame.

    /**
     * Fills {@code samples} with the next block of audio: interleaved stereo floats at {@link #SAMPLE_RATE}. An audio
     * thread calls this in a loop and writes the samples to its device. If it is not called, sounds advance silently.
     */
    public static native void nativeMixAudio(float[] samples);

    /** Posts a touch of the finger {@code id}, in pixels from the upper left corner of the surface. */
    public static native void nativeTouch(int id, int phase, float x, float y);

    /** Posts the release of a key. */
    public static native void nativeKeyReleased(int keyCode);

    /** Posts the whole text of the open text entry, after each change. */
    public static native void nativeTextChanged(String text);

    /** Reports that the text entry was closed. {@code byReturn} is true if the return key closed it. */
    public static native void nativeTextEnded(boolean byReturn);

    /** Reports that the launch phase has ended for ad purposes. The game does not need that, so this does nothing. */
    public static native void nativeSetAdPosGameLaunchFinished();
}
