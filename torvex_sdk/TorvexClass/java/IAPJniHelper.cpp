// The native methods of the Java class com.orv.iap.IAPJniHelper, which documents them. Threads of the Java
// side call them.

#include <jni.h>

#include "engine/java/JniBridge.h"
#include "torvex_sdk/TorvexClass/java/IAPUtils.h"

using engine::java::fromJavaString;
using iap::IAPUtils;

extern "C" {

// The Java runtime finds these functions by name, which is made of the package, the class and the
// method. Renaming one on either side alone makes the Java call fail with an UnsatisfiedLinkError.
JNIEXPORT void JNICALL Java_com_orv_iap_IAPJniHelper_nativeOnProductInfoSyncFinished(JNIEnv*, jclass) {
    IAPUtils::getInstance()->nativeCallback_onProductInfoSyncFinished();
}

// The text is converted here because the reference to the Java string ends when this function
// returns.
JNIEXPORT void JNICALL Java_com_orv_iap_IAPJniHelper_nativeOnProductPurchaseSuccess(JNIEnv* env, jclass,
                                                                                    jstring productId) {
    IAPUtils::getInstance()->nativeCallback_onPurchaseSuccess(fromJavaString(env, productId));
}

// The code is passed on unchanged, so its meaning is up to the Java side.
JNIEXPORT void JNICALL Java_com_orv_iap_IAPJniHelper_nativeOnProductPurchaseFail(JNIEnv* env, jclass,
                                                                                 jstring productId, jint code,
                                                                                 jstring message) {
    IAPUtils::getInstance()->nativeCallback_onPurchaseFail(fromJavaString(env, productId), code,
                                                           fromJavaString(env, message));
}

// The ids arrive as one string that holds a JSON array, which IAPUtils takes apart.
JNIEXPORT void JNICALL Java_com_orv_iap_IAPJniHelper_nativeOnRestorePurchasesFinished(JNIEnv* env, jclass,
                                                                                      jstring productIds) {
    IAPUtils::getInstance()->nativeCallback_onRestorePurchasesFinished(fromJavaString(env, productIds));
}

// Takes the same form of text as the function above, but reaches the listener through another
// method, so the two occasions stay distinct.
JNIEXPORT void JNICALL Java_com_orv_iap_IAPJniHelper_nativeSyncPurchasedProducts(JNIEnv* env, jclass,
                                                                                 jstring productIds) {
    IAPUtils::getInstance()->nativeCallback_onSyncPurchasedProducts(fromJavaString(env, productIds));
}

}  // extern "C"
