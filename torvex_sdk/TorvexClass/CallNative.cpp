// The native methods of the Java class common.CallNative, which documents them. Threads of the Java side call
// them.

#include <jni.h>

#include <string>

#include "engine/app/Director.h"
#include "engine/app/MainThread.h"
#include "engine/events/EventDispatcher.h"
#include "engine/java/JniBridge.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexIconAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexTableViewAdController.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/game/GameContext.h"
#include "torvex_sdk/TorvexClass/game/TorvexDelegate.h"
#include "torvex_sdk/TorvexClass/java/OrvGoogleRemoteConfig.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"

using engine::java::fromJavaString;

namespace {

/// Returns whether `array` is a Java byte array or null.
bool isBytes(JNIEnv* env, jobject array) {
    // The parameter is a plain jobject because the class is checked at run time. Null passes, so
    // that a result without data does not count as one of the wrong type. "[B" is JNI's name for
    // byte[].
    return !array || env->IsInstanceOf(array, env->FindClass("[B"));
}

/// Returns the content of a Java byte array. Anything else has none.
std::string copyBytes(JNIEnv* env, jbyteArray array) {
    // The class is checked before the length is asked for, since JNI's array functions may only be
    // given real arrays.
    if (!array || !isBytes(env, array))
        return {};
    std::string data(static_cast<size_t>(env->GetArrayLength(array)), '\0');
    // The bytes are copied into the string's own buffer, so there is nothing to release
    // afterwards, and zero bytes within the data are kept.
    env->GetByteArrayRegion(array, 0, static_cast<jsize>(data.size()), reinterpret_cast<jbyte*>(data.data()));
    return data;
}

}  // namespace

extern "C" {

// The function names follow JNI's scheme of package, class and method, by which the runtime can
// find them. Renaming one side alone breaks the link.
JNIEXPORT jboolean JNICALL Java_common_CallNative_nativeIsTorvexHasDeviceId(JNIEnv*, jclass) {
    return !TorvexFile::getInstance()->getDeviceId().empty();
}

JNIEXPORT void JNICALL Java_common_CallNative_nativeTorvexRequestInterstitialAdMapCallback(JNIEnv* env,
                                                                                           jclass,
                                                                                           jstring deviceId) {
    // The text is converted while the capture is built, still on the calling thread: `env` belongs
    // to that thread, and `deviceId` is a local reference that ends with this call. The lambda
    // therefore owns a C++ string and uses neither of them.
    engine::performOnMainThread([id = fromJavaString(env, deviceId)] {
        TorvexAdController::getInstance()->firstRequestAdMap(id);
        TorvexIconAdController::getInstance()->firstRequestAd(id);
        TorvexTableViewAdController::getInstance()->firstRequestAd(id);
    });
}

JNIEXPORT void JNICALL Java_common_CallNative_nativeTorvexInterstitialAdCallback(JNIEnv* env, jclass,
                                                                                 jstring text) {
    // The pointer is read once and tested, so a text that comes while no delegate is set is
    // dropped.
    if (TorvexDelegate* const delegate = GameContext::getInstance().delegate)
        delegate->torvexInterstitialAdCallback(fromJavaString(env, text));
}

JNIEXPORT jboolean JNICALL Java_common_CallNative_nativeIsHasTorvexInterstitialAd(JNIEnv* env, jclass,
                                                                                  jstring position) {
    // Java waits for the answer, so this runs on the calling thread instead of being posted like
    // the requests.
    return TorvexAdController::getInstance()->isHasAd(fromJavaString(env, position));
}

JNIEXPORT void JNICALL Java_common_CallNative_nativeSendMessage2Cpp(JNIEnv* env, jclass, jstring name,
                                                                    jstring message) {
    engine::performOnMainThread(
        [name = fromJavaString(env, name), message = fromJavaString(env, message)]() mutable {
            // The lambda is mutable because listeners get a non-const pointer to its own copy of
            // the message. That copy dies with the lambda, so a listener that needs the text later
            // must copy it.
            engine::Director* const director = engine::Director::getInstance();
            // The view is tested when the lambda runs, not when Java sends. A message that finds
            // no view by then is dropped, not kept for later.
            if (director->getView())
                director->getEventDispatcher()->dispatchCustomEvent(name, &message);
        });
}

JNIEXPORT void JNICALL Java_common_CallNative_nativeRemoteConfigFetchComplete(JNIEnv*, jclass) {
    engine::performOnMainThread(
        [] { orvgoogle::OrvGoogleRemoteConfig::getInstance()->callbackWithFetchActiveFinished(); });
}

JNIEXPORT void JNICALL Java_common_CallNative_nativeDialogCallBack(JNIEnv*, jclass, jint button) {
    TorvexPlatform::getInstance()->dialogCallback(button);
}

JNIEXPORT void JNICALL Java_common_CallNative_nativeSaveSnapshotResult(JNIEnv* env, jclass, jboolean success,
                                                                       jstring text1, jlong number1,
                                                                       jboolean flag, jbyteArray data,
                                                                       jstring text2, jlong number2,
                                                                       jlong number3, jlong number4) {
    // Data of a wrong class turns a reported success into a failure with empty data, while null
    // leaves the success as it is and only makes the data empty. The initializers must stay in the
    // order in which the struct declares its fields.
    const TorvexSDK::SaveSnapshotResult result{
        .success = success && isBytes(env, data),
        .text1 = fromJavaString(env, text1),
        .number1 = number1,
        .flag = flag != JNI_FALSE,
        .data = copyBytes(env, data),
        .text2 = fromJavaString(env, text2),
        .number2 = number2,
        .number3 = number3,
        .number4 = number4,
    };
    // `result` ends with this method, so no reference to it may outlive the call.
    TorvexPlatform::getInstance()->saveSnapshotCallback(result);
}

JNIEXPORT void JNICALL Java_common_CallNative_nativeLoadSnapshotResult(JNIEnv* env, jclass, jboolean success,
                                                                       jstring text1, jstring text2,
                                                                       jstring text3, jlong number1,
                                                                       jlong number2, jbyteArray data) {
    // The same rule as for saving applies: with `success` true, a null `data` gives a success with
    // no bytes, but an object of another class gives a failure.
    const TorvexSDK::LoadSnapshotResult result{
        .success = success && isBytes(env, data),
        .text1 = fromJavaString(env, text1),
        .text2 = fromJavaString(env, text2),
        .text3 = fromJavaString(env, text3),
        .number1 = number1,
        .number2 = number2,
        .data = copyBytes(env, data),
    };
    TorvexPlatform::getInstance()->loadSnapshotCallback(result);
}

JNIEXPORT void JNICALL Java_common_CallNative_nativeGameServiceLoginStatus(JNIEnv* env, jclass,
                                                                           jboolean success, jstring text) {
    engine::performOnMainThread(
        [result = TorvexSDK::ThirdPartyLogInResult{success != JNI_FALSE, fromJavaString(env, text)}] {
            TorvexPlatform::getInstance()->gameServiceLoginCallback(result);
        });
}

}  // extern "C"
