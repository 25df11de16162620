package common;

/** Through these the app answers the SDK's requests and notifies the game. Any thread may call them. */
public final class CallNative {
    private CallNative() {}

    // ---- The maker's own ads

    /** Returns false until the SDK knows the device id. */
    public static native boolean nativeIsTorvexHasDeviceId();

    /** Answers {@link platform#requestDeviceId}. The SDK then requests its ads. */
    public static native void nativeTorvexRequestInterstitialAdMapCallback(String deviceId);

    /** Passes a text on to the game, on the calling thread. */
    public static native void nativeTorvexInterstitialAdCallback(String text);

    /** Returns whether that position in the game has an ad to show. */
    public static native boolean nativeIsHasTorvexInterstitialAd(String position);

    // ---- Notices

    /**
     * Dispatches the event {@code name} to the game's listeners. It is lost if the game has not been launched.
     *
     * <p>The SDK listens to four events for its report on returning players. Send "NetworkOnChange" with "1" when the
     * device goes online: a report that is due then goes out at once. Whatever the message, "resetSendDay" makes the
     * report due even if it was sent today, "handSendRequest" sends it if it is due, and
     * "resetSendDayAndhandSendRequest" does both.
     */
    public static native void nativeSendMessage2Cpp(String name, String message);

    /** Answers {@link platform#remoteConfigFetchAndActivate}: the new values can be read. */
    public static native void nativeRemoteConfigFetchComplete();

    // ---- Answers to the other requests. Each goes to the latest request of its kind, once.

    /** Reports which button of the dialog was pressed. */
    public static native void nativeDialogCallBack(int button);

    public static native void nativeSaveSnapshotResult(
            boolean success,
            String text1,
            long number1,
            boolean flag,
            byte[] data,
            String text2,
            long number2,
            long number3,
            long number4);

    public static native void nativeLoadSnapshotResult(
            boolean success, String text1, String text2, String text3, long number1, long number2, byte[] data);

    public static native void nativeGameServiceLoginStatus(boolean success, String text);
}
