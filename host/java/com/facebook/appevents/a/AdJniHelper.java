package com.facebook.appevents.a;

/** Through these the app's ad layer reports to the SDK. Any thread may call them. Ad units are named by their key. */
public final class AdJniHelper {
    private AdJniHelper() {}

    // ---- Loading, as asked for by AdUtils.preload. A load ends with a success or an error.

    public static native void nativeOnAdStartLoading(String adKey);

    public static native void nativeOnAdLoaded(String adKey);

    /** {@code flag} is passed on to the reports about the ads' value. */
    public static native void nativeOnAdLoadError(String adKey, boolean flag, String message);

    /** The network goes on loading by itself. A load may otherwise take 45 seconds. */
    public static native void onSdkAdContinue(String adKey);

    /** A loaded ad can no longer be shown. */
    public static native void nativeOnChangeLoadedState2Failed(String adKey);

    // ---- Showing

    public static native void nativeOnAdShow(String adKey);

    /** The network has paid {@code price} dollars for a thousand shows of this ad. */
    public static native void nativeOnAdmobPaidEvent(String adKey, float price);

    public static native void nativeOnAdClicked(String adKey);

    /** The player has earned the reward of a video. Must precede {@link #nativeOnAdClosed}. */
    public static native void nativeOnVideoAdRewardGot(String adKey);

    public static native void nativeOnAdClosed(String adKey);

    /** An ad has sent the game to the background. No ad is shown when the player returns. */
    public static native void nativeOnPauseGameByAd();

    // ---- Bidding

    /** Answers AdUtils.bidQueryPrice, like the next two. */
    public static native void nativeCallbackOnPriceReady(String adKey, float price);

    public static native void nativeCallbackOnPriceError(String adKey, String message);

    public static native void nativeCallbackOnGotEncryptCPM(String adKey, String encryptedCpm);

    /** Answers AdUtils.notifyAddRequestTiming with the network's token for a bid on the server. */
    public static native void nativeOnGotQueryInfo(String adKey, String queryInfo);

    public static native void nativeOnGotQueryInfoFailed(String adKey);

    // ---- Consent

    /** The player has answered the question for consent. */
    public static native void nativeUpdateGDPRConsent();
}
