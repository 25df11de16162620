// The native methods of the Java class com.facebook.appevents.b.AdSourceUtils, which documents them. Threads
// of the Java side call them, and each hands its work over to the main thread.

#include <jni.h>

#include "engine/app/MainThread.h"
#include "engine/java/JniBridge.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/conversions/IDFATool.h"

using adsource::AdSourceUtils;
using engine::java::fromJavaString;

namespace {

/// Returns whether a text can be an advertising id, which becomes part of addresses. Real ones have 36 bytes.
bool isAdvertisingId(const std::string& text) {
    return !text.empty() && text.size() <= 100;
}

}  // namespace

extern "C" {

JNIEXPORT void JNICALL
Java_com_facebook_appevents_b_AdSourceUtils_receiveGoogleReferrerApi(JNIEnv* env, jclass, jstring referrer) {
    engine::performOnMainThread([referrer = fromJavaString(env, referrer)] {
        AdSourceUtils::getInstance()->platformCallback_onGoogleReferrerApiGot(referrer);
    });
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_b_AdSourceUtils_receiveGoogleReferrerBroadcast(
    JNIEnv* env, jclass, jstring referrer) {
    engine::performOnMainThread([referrer = fromJavaString(env, referrer)] {
        AdSourceUtils::getInstance()->platformCallback_onGoogleReferrerBroadcastGot(referrer);
    });
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_b_AdSourceUtils_receiveFacebookApi(JNIEnv* env, jclass,
                                                                                      jstring referrer) {
    engine::performOnMainThread([referrer = fromJavaString(env, referrer)] {
        AdSourceUtils::getInstance()->platformCallback_onFacebookApiGot(referrer);
    });
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_b_AdSourceUtils_receiveFacebookContentProvider(
    JNIEnv* env, jclass, jstring campaignId, jstring subChannelFrom) {
    engine::performOnMainThread([campaignId = fromJavaString(env, campaignId),
                                 subChannelFrom = fromJavaString(env, subChannelFrom)] {
        AdSourceUtils::getInstance()->platformCallback_onFacebookContentProvider(campaignId, subChannelFrom);
    });
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_b_AdSourceUtils_receiveAdjustAdSource(
    JNIEnv* env, jclass, jstring channel, jstring subChannelFrom, jstring subChannelCreative, jdouble price) {
    engine::performOnMainThread(
        [channel = fromJavaString(env, channel), subChannelFrom = fromJavaString(env, subChannelFrom),
         subChannelCreative = fromJavaString(env, subChannelCreative), price = static_cast<float>(price)] {
            AdSourceUtils::getInstance()->platformCallback_adJustCallBack(channel, subChannelFrom,
                                                                          subChannelCreative, price);
        });
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_b_AdSourceUtils_nativeSetAdvertisingIds(
    JNIEnv* env, jclass, jstring attributionId, jstring advertisingId) {
    engine::performOnMainThread([attributionId = fromJavaString(env, attributionId),
                                 advertisingId = fromJavaString(env, advertisingId)] {
        engine::SettingsStore* const settings = engine::SettingsStore::getInstance();
        if (isAdvertisingId(attributionId))
            settings->setStringForKey("adsource_idfa", attributionId);
        if (isAdvertisingId(advertisingId))
            settings->setStringForKey("adsource_idfa_real", advertisingId);
        // It may have taken longer than the conversions have looked for it, such as until the player's
        // consent.
        IDFATool::getInstance()->answerWaiting();
    });
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_b_AdSourceUtils_nativeCallS2S(JNIEnv*, jclass) {
    engine::performOnMainThread([] { AdSourceUtils::getInstance()->callS2SApi(); });
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_b_AdSourceUtils_nativeSendLog(JNIEnv*, jclass) {
    engine::performOnMainThread([] { AdSourceUtils::getInstance()->sendLogs(); });
}

}  // extern "C"
