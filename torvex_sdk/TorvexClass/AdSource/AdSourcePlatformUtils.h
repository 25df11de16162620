#pragma once

namespace adsource {

/// Asks the app's Java side for what only the phone's apps know about an install. Each operation calls the
/// static method of the same name in the Java class com.facebook.appevents.b.AdSourceUtils, unless it names
/// another one, and does not wait for an answer. Those come back through the native methods of that class.
class AdSourcePlatformUtils {
public:
    /// Calls the Java method "callFacebookApi_engine".
    static void callFacebookApi() { call("callFacebookApi_engine"); }
    static void callGoogleReferrerApi() { call("callGoogleReferrerApi"); }
    static void requestGoogleReferrerBroadcast() { call("requestGoogleReferrerBroadcast"); }
    static void callFacebookContentProvider() { call("callFacebookContentProvider"); }

    /// Tells the Java side that the player's source is known, or known better.
    static void sendUserRetain() { call("sendUserRetain"); }
    /// Has the server's date fetched, without which sendLogs() does nothing. The Java side then asks for the
    /// upload again.
    static void requestServerDate() { call("requestServerDate"); }

private:
    static void call(const char* method);
};

}  // namespace adsource
