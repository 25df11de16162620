package com.brisvale.test;

import com.brisvale.engine.EngineRenderer;
import java.util.Arrays;

/** The Java side of the bridge's test: returns its arguments and calls back into native code. */
public final class Peer {
    private Peer() {}

    public static String echo(String text) {
        return text;
    }

    public static byte[] echo(byte[] bytes) {
        return bytes;
    }

    public static String[] echo(String[] texts) {
        return texts;
    }

    public static int[] echo(int[] numbers) {
        return numbers;
    }

    public static float[] echo(float[] numbers) {
        return numbers;
    }

    public static double sum(int a, long b, float c, double d, boolean negative) {
        double sum = a + d + b + c;
        return negative ? -sum : sum;
    }

    public static String nothing() {
        return null;
    }

    public static byte[] noBytes() {
        return null;
    }

    public static String[] noTexts() {
        return null;
    }

    public static boolean isCalledWith(byte[] bytes, String text) {
        return true;
    }

    public static int fail() {
        throw new IllegalStateException("as the test wants it");
    }

    public static String surfaceAttributes() {
        return Arrays.toString(EngineRenderer.nativeGetSurfaceAttributes());
    }

    /** Releases a key from a thread of its own, as the platform does. */
    public static void releaseKey(int keyCode) throws InterruptedException {
        Thread thread = new Thread(() -> EngineRenderer.nativeKeyReleased(keyCode));
        thread.start();
        thread.join();
    }
}
