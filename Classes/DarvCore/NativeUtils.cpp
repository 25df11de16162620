// Notifications from the Java side. The game needs none of them, so they do nothing.

#include <jni.h>

extern "C" {

JNIEXPORT void JNICALL Java_com_brisvale_game_NativeUtils_fbAdLoadNative(JNIEnv*, jclass) {}

JNIEXPORT void JNICALL Java_com_brisvale_game_NativeUtils_isEnterForegroundLoadRes(JNIEnv*, jclass) {}

JNIEXPORT void JNICALL Java_com_brisvale_game_NativeUtils_onEnterBackground10Min(JNIEnv*, jclass) {}

JNIEXPORT void JNICALL Java_com_brisvale_engine_EngineRenderer_nativeSetAdPosGameLaunchFinished(JNIEnv*,
                                                                                                jclass) {}

}  // extern "C"
