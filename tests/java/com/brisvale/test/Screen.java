package com.brisvale.test;

/** Simulates the phone's drawing surface. The program that runs the test app implements the native methods. */
final class Screen {
    /** Half the first screen's design size. */
    static final int WIDTH = 320, HEIGHT = 568;

    private Screen() {}

    /** Makes a new GL context current on this thread. The previous one is lost, with all its GL objects. */
    static void open() {
        if (!createContext(WIDTH, HEIGHT)) {
            throw new IllegalStateException("This machine has no GL driver.");
        }
    }

    /** Returns the colour of a pixel as 0xRRGGBB, counted from the upper left corner. */
    static int colourAt(int x, int y) {
        byte[] pixels = readPixels(WIDTH, HEIGHT);
        int first = 4 * (y * WIDTH + x);
        return (pixels[first] & 255) << 16 | (pixels[first + 1] & 255) << 8 | pixels[first + 2] & 255;
    }

    /** Returns whether two colours look the same. */
    static boolean areAlike(int one, int other) {
        int difference = 0;
        for (int shift = 0; shift < 24; shift += 8) {
            difference += Math.abs((one >> shift & 255) - (other >> shift & 255));
        }
        return difference < 60;
    }

    private static native boolean createContext(int width, int height);

    private static native byte[] readPixels(int width, int height);
}
