package com.brisvale.engine;

/**
 * Plays the videos of scenes. This desktop version only logs what it is asked to do.
 *
 * <p>A phone plays each video, with its sound, in a view above the game's surface that leaves the touches to the game.
 * The game's own sounds go on. A {@code MediaPlayer} with a {@code TextureView} can do this; a {@code VideoView} drops
 * its video when it is hidden. Several videos may be open at once; each has a number, which is never used again. If
 * Android destroys the activity, show its videos in the next one, or report that they have ended.
 *
 * <p>The library calls these methods on the GL thread, and only when something has changed.
 */
public final class VideoPlayer {
    private VideoPlayer() {}

    /**
     * Opens a video, which stays hidden and paused until the first {@link #update}. Returns false if it cannot be
     * played; the library then forgets it.
     *
     * <p>A {@code file} that begins with "assets/" is packaged, and must be neither compressed nor encrypted there. Any
     * other is the path of a file on disk, which a hot update has brought. A {@code looping} video begins again
     * whenever it ends. With {@code keepAspectRatio} it is fitted into its rectangle, and otherwise stretched to it.
     */
    public static boolean open(int video, String file, boolean looping, boolean keepAspectRatio) {
        EngineHelper.log("video " + video + ": " + file + (looping ? ", looping" : "")
                + (keepAspectRatio ? ", keeping its aspect ratio" : ""));
        return true;
    }

    /**
     * Moves the video to a rectangle, in pixels from the upper left corner of the surface; that of a full-screen video
     * is the whole surface. It also shows or hides the video, and plays or pauses it. A hidden video goes on playing.
     * The library pauses all videos when the game goes to the background, and plays them on when it returns.
     */
    public static void update(
            int video, int left, int top, int width, int height, boolean visible, boolean playing) {
        EngineHelper.log("video " + video + ": " + width + " x " + height + " at " + left + ", " + top
                + (visible ? "" : ", hidden") + (playing ? "" : ", paused"));
    }

    /** Stops the video and removes its view. The library also calls this after {@link #nativeEnded}. */
    public static void close(int video) {
        EngineHelper.log("video " + video + ": closed");
    }

    /**
     * Reports that a video has ended, or cannot be played after all. Any thread may call this. A report about a video
     * that is closed already is ignored.
     */
    public static native void nativeEnded(int video);
}
