// The native methods of the Java class com.facebook.appevents.a.AdJniHelper, which documents them. Threads of
// the Java side call them.

#include <jni.h>

#include <functional>
#include <string>
#include <utility>

#include "engine/app/MainThread.h"
#include "engine/java/JniBridge.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConditionGameResume.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidder.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapter.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdReports.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

using ad::AdAdapter;
using ad::AdBidder;
using engine::java::fromJavaString;
using torvex::sdkLog;

namespace {

// Hands a report without further data to the unit with that key. The key is copied into a
// std::string here, because a jstring and its JNIEnv belong to the calling thread and the
// reference ends with the native call. std::mem_fn calls virtual methods virtually, so a banner or
// any other derived unit gets its own override.
void report(JNIEnv* env, jstring adKey, void (AdAdapter::*callback)()) {
    ad::reportToAdUnit(fromJavaString(env, adKey), std::mem_fn(callback));
}

// Reads the bidder and its unit, so it is called only inside the functions that are handed to
// reportToBidder(), not directly on the Java thread. The bidder must have its unit by then.
std::string nameOf(const AdBidder* bidder) {
    return bidder->getAdAdapter()->getLogName();
}

}  // namespace

extern "C" {

// ---- Ad units

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_nativeOnAdStartLoading(JNIEnv* env, jclass,
                                                                                        jstring adKey) {
    // The JVM finds these functions by their exported names, which consist of the Java package,
    // class and method. Renaming one here without its Java declaration makes the Java call fail
    // with an UnsatisfiedLinkError.
    report(env, adKey, &AdAdapter::sdkCallbackOnAdStartLoading);
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_nativeOnAdLoaded(JNIEnv* env, jclass,
                                                                                  jstring adKey) {
    // For a banner this also marks an ad as waiting, even while an earlier one is on the screen.
    report(env, adKey, &AdAdapter::sdkCallbackOnAdLoaded);
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_nativeOnAdLoadError(JNIEnv* env, jclass,
                                                                                     jstring adKey,
                                                                                     jboolean flag,
                                                                                     jstring message) {
    // The captures are initialised during the native call, so the message is already a std::string
    // when the function runs later or on another thread. Capturing the jstring itself would leave
    // a dead reference.
    ad::reportToAdUnit(fromJavaString(env, adKey),
                       [flag = flag != JNI_FALSE, message = fromJavaString(env, message)](AdAdapter* unit) {
                           unit->sdkCallbackOnAdLoadError(flag, message);
                       });
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_nativeOnChangeLoadedState2Failed(
    JNIEnv* env, jclass, jstring adKey) {
    // Unlike a load error, this takes back an ad that was already reported as loaded, and it
    // carries no message.
    report(env, adKey, &AdAdapter::sdkCallbackChangeLoadedState2Failed);
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_onSdkAdContinue(JNIEnv* env, jclass,
                                                                                 jstring adKey) {
    // The load is still open after this report. The unit lets it take as long as the network
    // needs, so a loaded or failed report may still follow.
    report(env, adKey, &AdAdapter::sdkCallbackOnSdkAdContinue);
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_nativeOnAdShow(JNIEnv* env, jclass,
                                                                                jstring adKey) {
    // Should come before the paid event of the same ad, because AdAdapterOnAdShowEvent starts its
    // wait for the price with this report.
    report(env, adKey, &AdAdapter::sdkCallbackOnAdShow);
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_nativeOnAdmobPaidEvent(JNIEnv* env, jclass,
                                                                                        jstring adKey,
                                                                                        jfloat price) {
    // The price is for a thousand shows, so 2.5 means 0.0025 dollars for this one.
    // AdAdapterOnAdShowEvent ignores a price that comes while it is not waiting for one, and
    // records the expected price instead if the reported one is not above 0.
    ad::reportToAdUnit(fromJavaString(env, adKey),
                       [price](AdAdapter* unit) { unit->sdkCallbackOnAdmobPaidEvent(price); });
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_nativeOnAdClicked(JNIEnv* env, jclass,
                                                                                   jstring adKey) {
    report(env, adKey, &AdAdapter::sdkCallbackOnAdClicked);
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_nativeOnAdClosed(JNIEnv* env, jclass,
                                                                                  jstring adKey) {
    // Ends the showing of interstitials and videos. Banners do not close, so their units do not
    // depend on this report.
    report(env, adKey, &AdAdapter::sdkCallbackOnAdClosed);
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_nativeOnVideoAdRewardGot(JNIEnv* env, jclass,
                                                                                          jstring adKey) {
    // The reward does not end the show: the unit counts as showing until the closed report, since
    // the video is still on the screen.
    report(env, adKey, &AdAdapter::sdkCallbackOnAdVideoAdRewardGot);
}

// ---- Bidders

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_nativeCallbackOnPriceReady(JNIEnv* env,
                                                                                            jclass,
                                                                                            jstring adKey,
                                                                                            jfloat price) {
    // The price is a plain number and can be captured as it is, whereas the strings in the
    // functions below have to be converted first.
    ad::reportToBidder(fromJavaString(env, adKey), [price](AdBidder* bidder) {
        sdkLog().info("Ads: The network of {} bids {} dollars.", nameOf(bidder), price);
        bidder->nativeCallbackOnPriceReady(price);
    });
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_nativeCallbackOnPriceError(JNIEnv* env,
                                                                                            jclass,
                                                                                            jstring adKey,
                                                                                            jstring message) {
    // The key is the one of the bidder's ad unit, but the report goes to the bidder, which decides
    // what the bid means for its unit.
    ad::reportToBidder(
        fromJavaString(env, adKey), [message = fromJavaString(env, message)](AdBidder* bidder) {
            // The reason ends in the log. The bidder learns only that there is no price.
            torvex::logErrorOnce("Ads: The network of {} does not bid: {}", nameOf(bidder), message);
            bidder->nativeCallbackOnPriceError();
        });
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_nativeCallbackOnGotEncryptCPM(
    JNIEnv* env, jclass, jstring adKey, jstring encryptedCpm) {
    // The bid stays text here. It is encrypted, so it cannot be logged or compared as a number
    // like the one from nativeCallbackOnPriceReady(), and the bidder gets it unchanged.
    ad::reportToBidder(fromJavaString(env, adKey),
                       [cpm = fromJavaString(env, encryptedCpm)](AdBidder* bidder) {
                           sdkLog().info("Ads: The network of {} bids \"{}\".", nameOf(bidder), cpm);
                           bidder->nativeCallbackOnGotEncryptCPM(cpm);
                       });
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_nativeOnGotQueryInfo(JNIEnv* env, jclass,
                                                                                      jstring adKey,
                                                                                      jstring queryInfo) {
    ad::reportToBidder(
        fromJavaString(env, adKey), [token = fromJavaString(env, queryInfo)](AdBidder* bidder) {
            // The token itself is left out of the log line and goes only to the bidder.
            sdkLog().info("Ads: The network of {} has a token for the bid on the server.", nameOf(bidder));
            bidder->gotServerBidToken(token);
        });
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_nativeOnGotQueryInfoFailed(JNIEnv* env,
                                                                                            jclass,
                                                                                            jstring adKey) {
    // The Java side gives no reason in this case, so there is nothing to capture.
    ad::reportToBidder(fromJavaString(env, adKey), [](AdBidder* bidder) {
        torvex::logErrorOnce("Ads: The network of {} has no token for the bid on the server.",
                             nameOf(bidder));
        bidder->getServerBidTokenFailed();
    });
}

// ---- The game

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_nativeOnPauseGameByAd(JNIEnv*, jclass) {
    // The game may be in the background already, where the main thread stands still until the return.
    ad::AdConditionGameResume::shared()->pauseBySDK();
    // Only the log line is queued, and it may appear as late as the player's return. The pause
    // above must not move in here, or it would be noted only when it is over. It therefore runs on
    // the calling Java thread.
    engine::performOnMainThread([] { sdkLog().info("Ads: An ad has sent the game to the background."); });
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_nativeUpdateGDPRConsent(JNIEnv*, jclass) {
    // The call tells that there is an answer, but not which one. The handler takes no argument
    // either, and runs on the main thread rather than on the Java thread that reports the answer.
    engine::performOnMainThread([] {
        sdkLog().info("Ads: The player has answered the question for consent.");
        ad::AdConfig::updateGDPRConsentCallBack();
    });
}

}  // extern "C"
