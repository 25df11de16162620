package com.brisvale.test;

import java.io.ByteArrayOutputStream;
import java.io.PrintStream;
import java.nio.charset.StandardCharsets;

/** Intercepts what the Java side logs. Lines that native code writes to standard error by itself are not seen. */
public final class JavaLog {
    private static final PrintStream console = System.err;
    private static final ByteArrayOutputStream captured = new ByteArrayOutputStream();

    private JavaLog() {}

    /** Starts collecting lines. */
    public static void capture() {
        captured.reset();
        System.setErr(new PrintStream(captured, true));
    }

    /** Returns the lines that have been collected so far. */
    public static String read() {
        return captured.toString(StandardCharsets.UTF_8);
    }

    /** Makes every attempt to log throw. */
    public static void breakDown() {
        System.setErr(null);
    }

    /** Restores the console and returns the collected lines. */
    public static String release() {
        System.setErr(console);
        return read();
    }
}
