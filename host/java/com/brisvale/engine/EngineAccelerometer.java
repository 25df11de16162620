package com.brisvale.engine;

/** Passes motion sensor readings to the native library. */
public final class EngineAccelerometer {
    private EngineAccelerometer() {}

    public static native void onSensorChanged(float x, float y, float z, long nanoseconds);

    public static native void onGyroScopeSensorChanged(float x, float y, float z, long nanoseconds);
}
