package com.facebook.appevents.a;

import java.util.Map;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.Executors;
import java.util.concurrent.ScheduledExecutorService;
import java.util.concurrent.TimeUnit;

/**
 * The app's ad layer, which holds the code of the ad networks; the C++ class AdPlatformUtils documents the calls. This
 * desktop version has test ads: every load succeeds, and an ad that is shown is a line in the log and over at once.
 */
public final class AdUtils {
    private static final int answerMillis = 300;
    private static final float testPrice = 1;

    /** The types of the ad units, by their key. Those of videos begin at 300, those of banners at 400. */
    private static final Map<String, Integer> adTypes = new ConcurrentHashMap<>();

    /** Networks answer from a thread of their own. */
    private static final ScheduledExecutorService network =
            Executors.newSingleThreadScheduledExecutor(
                    task -> {
                        Thread thread = new Thread(task, "ads");
                        thread.setDaemon(true);
                        return thread;
                    });

    private AdUtils() {}

    public static void initPlatformAdapters(int platform, String appId) {}
    public static void initPlatformAdapters(int platform, String appId, String extra) {}
    public static void init(String adKey, String unitId, int adType) { adTypes.put(unitId, adType); }

    // ---- Loading and showing

    public static void preload(String unitId) {
        AdJniHelper.nativeOnAdStartLoading(unitId);
        answer(() -> AdJniHelper.nativeOnAdLoaded(unitId));
    }
    public static void preload(String unitId, String extra) { preload(unitId); }

    public static void show(String unitId) {
        log("ad " + unitId);
        int hundreds = adTypes.getOrDefault(unitId, 0) / 100;
        network.execute(() -> {
            AdJniHelper.nativeOnAdShow(unitId);
            if (hundreds == 3) AdJniHelper.nativeOnVideoAdRewardGot(unitId);
            if (hundreds != 4) AdJniHelper.nativeOnAdClosed(unitId);
        });
    }
    public static void showWithAlpha(String unitId, float alpha) { show(unitId); }
    public static void showBanner(String unitId) { log("banner " + unitId + " visible"); }
    public static void hideBanner(String unitId) { log("banner " + unitId + " hidden"); }
    public static boolean release(String unitId) { return adTypes.containsKey(unitId); }
    public static String getFacebookAdCacheDir() { return ""; }

    // ---- Native ads, of which this version has none

    public static String getNativeAdContent(String unitId) { return ""; }
    public static void nativeAdShow(String unitId) {}
    public static void nativeAdClicked(String unitId) {}
    public static void nativeAdClosed(String unitId) {}
    public static void nativeAdChoiceClicked(String unitId) {}

    // ---- Bidding

    public static void bidQueryPrice(String adKey) {
        answer(() -> AdJniHelper.nativeCallbackOnPriceReady(adKey, testPrice));
    }
    public static void bidNotifyWin(String adKey, float price) {}
    public static void bidNotifyLoss(String adKey, float price) {}
    public static void notifyAddRequestTiming(String adKey, int showType) {
        answer(() -> AdJniHelper.nativeOnGotQueryInfo(adKey, "test"));
    }
    public static void destructCallback(String adKey) {}

    // ---- Consent, which the player of a desktop gives at once, and settings

    public static void nativeInitGDPRCMP(String rulesetId) {}
    public static void nativeAutoShowGDPR() { answer(AdJniHelper::nativeUpdateGDPRConsent); }
    public static void nativeManualShowGDPR() { answer(AdJniHelper::nativeUpdateGDPRConsent); }
    public static void setMuteAd(boolean mute) {}
    public static void setDebugMode(boolean on) {}

    private static void answer(Runnable report) {
        network.schedule(report, answerMillis, TimeUnit.MILLISECONDS);
    }

    private static void log(String line) {
        System.err.println("app: " + line);
    }
}
