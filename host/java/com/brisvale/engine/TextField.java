package com.brisvale.engine;

/** Stands in for the text field that a phone shows above its keyboard. Only the main thread uses it. */
public final class TextField {
    /** The current text, or null while the field is closed. */
    private static String text;

    private static int maxLength;

    private TextField() {}

    /** Opens the field. It takes at most {@code newMaxLength} characters, or any number if that is 0. */
    static void open(String newText, int newMaxLength) {
        text = newText;
        maxLength = newMaxLength;
    }

    static void close() {
        text = null;
    }

    public static boolean isOpen() {
        return text != null;
    }

    /** Appends what the player typed, unless the field is full. */
    public static void type(String typed) {
        if (isOpen() && (maxLength == 0 || text.codePointCount(0, text.length()) < maxLength)) {
            change(text + typed);
        }
    }

    /** Removes the last character. */
    public static void erase() {
        if (isOpen() && !text.isEmpty()) {
            change(text.substring(0, text.offsetByCodePoints(text.length(), -1)));
        }
    }

    /** Ends typing, as the return key does. */
    public static void confirm() {
        EngineRenderer.nativeTextEnded(true);
    }

    private static void change(String newText) {
        text = newText;
        EngineRenderer.nativeTextChanged(text);
    }
}
