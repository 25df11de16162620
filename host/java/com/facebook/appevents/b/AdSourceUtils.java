package com.facebook.appevents.b;

import common.platform;
import java.io.IOException;

/**
 * The app's side of attribution, which finds out which ad brought the player; the C++ class AdSourcePlatformUtils
 * documents the calls. A desktop app comes from no store, which could tell anything, but has an advertising id.
 */
public final class AdSourceUtils {
    private AdSourceUtils() {}

    public static void callFacebookApi_engine() {}
    /** The answer comes from another thread, as on a phone. */
    public static void callGoogleReferrerApi() throws IOException {
        String id = platform.getAdvertisingId();
        Thread answer =
                new Thread(
                        () -> {
                            nativeSetAdvertisingIds(id, id);
                            receiveGoogleReferrerApi("");
                            nativeCallS2S();
                        });
        answer.setDaemon(true);
        answer.start();
    }
    public static void requestGoogleReferrerBroadcast() {}
    public static void callFacebookContentProvider() {}
    public static void sendUserRetain() {}
    public static void requestServerDate() {}

    // ---- The answers to the first four calls. Any thread may call these and the ones below.

    /** Also ends the question if there is no referrer: pass "" then. */
    public static native void receiveGoogleReferrerApi(String referrer);

    public static native void receiveGoogleReferrerBroadcast(String referrer);

    /** Also ends the question if there is no referrer: pass "" then. */
    public static native void receiveFacebookApi(String referrer);

    /** Call this only if Facebook's app knows the install. The player then counts as brought by Facebook. */
    public static native void receiveFacebookContentProvider(String campaignId, String subChannel);

    /** Reports what Adjust knows, which nobody asks for. */
    public static native void receiveAdjustAdSource(String channel, String subChannel, String creative, double price);

    // ---- What the app tells and asks for by itself

    /**
     * Stores the device's advertising id: once for the maker's attribution service, and once for everybody else. An
     * empty one changes nothing, and the zeros that phones tell if the player has deleted the id stand for none. No
     * attribution or conversion is reported before they are known.
     */
    public static native void nativeSetAdvertisingIds(String attributionId, String advertisingId);

    /**
     * Asks the maker's attribution service, unless it has already answered. Call it once the advertising ids are known,
     * since the question at the start of the game usually comes too early.
     */
    public static native void nativeCallS2S();

    /**
     * Uploads what all sources have told, if that is new. Call it now and then. If the server's date is missing, this
     * calls {@link #requestServerDate} instead. Send the event "handSendRequest" then, which fetches the date (see
     * {@link common.CallNative#nativeSendMessage2Cpp}), and call this again some seconds later.
     */
    public static native void nativeSendLog();
}
