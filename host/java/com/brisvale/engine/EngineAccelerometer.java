package com.brisvale.engine;

/** Hands the device's motion sensors to the native side. */
public final class EngineAccelerometer {
    private EngineAccelerometer() {}

    public static native void onSensorChanged(float x, float y, float z, long nanoseconds);

    public static native void onGyroScopeSensorChanged(float x, float y, float z, long nanoseconds);
}
