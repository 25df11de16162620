package com.orv.iap;

/** The app's side of purchases. This desktop version has no store, so it sells nothing. */
public final class IAPJniHelper {
    private IAPJniHelper() {}

    /** Receives the products that the game sells: the text of "iap.json". */
    public static void loadIAPConfig(String json) {}

    public static void purchase(String productId) {
        System.err.println("app: purchase of " + productId);
        nativeOnProductPurchaseFail(productId, 0, "no store");
    }

    /** Returns a JSON object with the texts "productId", "name", "desc" and "displayPrice", or "" if unknown. */
    public static String getProductInfoJsonString(String productId) {
        return "";
    }

    public static void setLogMode(boolean on) {}

    public static void restorePurchases() {
        nativeOnRestorePurchasesFinished("[]");
    }

    // ---- The store's answers. Any thread may call these.

    public static native void nativeOnProductInfoSyncFinished();

    public static native void nativeOnProductPurchaseSuccess(String productId);

    public static native void nativeOnProductPurchaseFail(String productId, int code, String message);

    /** {@code productIds} is a JSON array. */
    public static native void nativeOnRestorePurchasesFinished(String productIds);

    /** {@code productIds} is a JSON array. */
    public static native void nativeSyncPurchasedProducts(String productIds);
}
