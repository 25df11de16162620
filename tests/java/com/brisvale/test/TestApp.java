package com.brisvale.test;

import static com.brisvale.engine.EngineRenderer.*;

import common.platform;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.concurrent.CompletableFuture;
import java.util.function.BooleanSupplier;

/** An app that embeds the product's library and knows only its Java interface. A failed expectation throws. */
public final class TestApp {
    private static final int BLACK = 0;
    private static final int CHECK_BOX_X = 104, CHECK_BOX_Y = 516;
    static final long PATIENCE_MILLIS = 60_000;

    private final String apk;
    private final String filesDir;
    /** The file in which the first process saves the colour of the check box for the second one to compare. */
    private final Path note;

    private TestApp(Path content, Path folder) throws IOException {
        apk = folder.resolve("base.apk").toString();
        filesDir = folder.resolve("files").toString();
        note = folder.resolve("note.txt");
        Apk.pack(content, Path.of(apk));
    }

    /** Plays the scenario of that name with the assets of the folder {@code content}, writing only to {@code folder}. */
    public static void play(String scenario, String library, String content, String folder) throws Exception {
        TestApp app = new TestApp(Path.of(content), Path.of(folder));
        System.load(library);
        switch (scenario) {
            case "firstStart" -> app.firstStart();
            case "secondStart" -> app.secondStart();
            case "recreatedActivity" -> app.recreatedActivity();
            case "pausedBeforeLaunch" -> app.pausedBeforeLaunch();
            case "forgottenSteps" -> app.forgottenSteps();
            case "beginGame" -> new Journey(app, Path.of(folder)).beginGame();
            case "lookIn" -> new Journey(app, Path.of(folder)).lookIn();
            case "playUpdatedLevel" -> new Journey(app, Path.of(folder)).playUpdatedLevel();
            default -> throw new IllegalArgumentException(scenario);
        }
    }

    // ---- Scenarios

    private void firstStart() throws IOException {
        expect(loudness() == 0, "silence before the launch");
        JavaLog.capture();
        createActivity();
        String log = JavaLog.release();
        expect(log.contains("[main] GameApplication::start"), "the start in the Java side's log:\n" + log);
        expect(!log.contains("not found"), "every asset in the archive:\n" + log);

        expect(!Screen.areAlike(sky(), BLACK), "a picture");
        playUntil(() -> CompletableFuture.supplyAsync(TestApp::loudness).join() > 0.01, "music on the audio thread");

        int checked = checkBox();
        tap(CHECK_BOX_X, CHECK_BOX_Y);
        expect(!Screen.areAlike(checkBox(), checked), "the check box to change");
        Files.writeString(note, Integer.toString(checkBox()));

        // A phone kills an app in the background without letting it exit.
        nativePause();
        Runtime.getRuntime().halt(0);
    }

    private void secondStart() throws IOException {
        createActivity();
        expect(Screen.areAlike(checkBox(), Integer.parseInt(Files.readString(note))), "the check box as it was left");
    }

    private void recreatedActivity() throws IOException {
        createActivity();
        int sky = sky();
        int checkBox = checkBox();
        nativePause();
        expect(!nativeIsAnimating(), "no frames in the background");

        expectRefusal(() -> nativeSetWritableFolder(filesDir + "2"), "is launched");
        expectRefusal(() -> nativeSetAssets(filesDir), "is launched");
        createActivity();
        expect(Screen.areAlike(sky(), sky) && Screen.areAlike(checkBox(), checkBox), "the picture in the new context");
    }

    private void pausedBeforeLaunch() {
        expect(nativeSetWritableFolder(filesDir) && nativeSetAssets(apk), "the paths to be accepted");
        nativeStart();
        nativePause();
        Screen.open();
        expect(nativeSurfaceCreated() && nativeSurfaceChanged(0, 0) && nativeDrawFrame(), "the game to wait");
        expect(nativeSurfaceChanged(Screen.WIDTH, Screen.HEIGHT), "the launch");
        expect(!nativeIsAnimating(), "no frames in the background");

        nativeResume();
        playFrames(30);
        expect(!Screen.areAlike(sky(), BLACK), "a picture");
        playUntil(() -> loudness() > 0.01, "music");
    }

    private void forgottenSteps() {
        expectRefusal(() -> nativeDrawFrame(), "nativeSurfaceChanged");
        expectRefusal(() -> nativeGetSurfaceAttributes() != null, "nativeStart");
        expectRefusal(() -> nativeSurfaceCreated(), "current OpenGL ES 2 context");
        expectRefusal(() -> nativeSetWritableFolder(apk + "/files"), "cannot write");
        expectRefusal(() -> nativeSetWritableFolder(null), "cannot write");
        expectRefusal(() -> nativeSetAssets(apk + ".missing"), "base.apk.missing");
        nativePause();
        nativeResume();

        BooleanSupplier launch = () -> nativeSurfaceChanged(Screen.WIDTH, Screen.HEIGHT);
        expectRefusal(launch, "nativeSetWritableFolder");
        nativeSetWritableFolder(filesDir);
        expectRefusal(launch, "nativeSetAssets");
        nativeSetAssets(apk);
        expectRefusal(launch, "nativeStart");
        nativeStart();
        expectRefusal(launch, "nativeSurfaceCreated");
        Screen.open();
        JavaLog.capture();
        expect(nativeSurfaceCreated() && launch.getAsBoolean(), "the launch once every step is done");
        expect(JavaLog.release().split("platform.openStore", -1).length == 2, "one reminder to keep the SDK's values");

        // Frames in the background count towards the reminder too, and are fast.
        nativePause();
        JavaLog.capture();
        playFrames(2000);
        String log = JavaLog.release();
        expect(log.split("nativeMixAudio", -1).length == 2, "one reminder to play the sound:\n" + log);
    }

    // ---- Steps

    /** Creates the activity, and plays until the first screen has settled. */
    private void createActivity() throws IOException {
        launch();
        playFrames(30);
    }

    /** Does what an activity and its surface view do before the first frame. */
    void launch() throws IOException {
        expect(nativeSetWritableFolder(filesDir) && nativeSetAssets(apk), "the paths to be accepted");
        platform.openStore(filesDir);
        nativeStart();
        Screen.open();
        nativeResume();
        expect(nativeSurfaceCreated() && nativeSurfaceChanged(Screen.WIDTH, Screen.HEIGHT), "the launch");
    }

    static void playFrames(int count) {
        for (int i = 0; i < count; i++) {
            expect(nativeStepFrame(1f / 60), "the game to go on");
        }
    }

    /** Runs frames in real time until the condition holds, to wait for the library's worker threads. */
    static void playUntil(BooleanSupplier condition, String what) {
        long deadline = System.currentTimeMillis() + PATIENCE_MILLIS;
        while (!condition.getAsBoolean()) {
            expect(nativeDrawFrame() && System.currentTimeMillis() < deadline, what);
        }
    }

    private static void tap(int x, int y) {
        nativeTouch(0, TOUCH_BEGAN, x, y);
        playFrames(5);
        nativeTouch(0, TOUCH_ENDED, x, y);
        playFrames(30);
    }

    private static int sky() {
        return Screen.colourAt(Screen.WIDTH / 2, 20);
    }

    private static int checkBox() {
        return Screen.colourAt(CHECK_BOX_X, CHECK_BOX_Y);
    }

    /** Pulls a tenth of a second of sound and returns the peak of its second half. */
    private static float loudness() {
        float[] samples = new float[2 * SAMPLE_RATE / 10];
        nativeMixAudio(samples);
        float peak = 0;
        for (int i = samples.length / 2; i < samples.length; i++) {
            peak = Math.max(peak, Math.abs(samples[i]));
        }
        return peak;
    }

    private static void expectRefusal(BooleanSupplier call, String reason) {
        JavaLog.capture();
        boolean accepted = call.getAsBoolean();
        String log = JavaLog.release();
        expect(!accepted && log.contains(reason), "a refusal that mentions \"" + reason + "\":\n" + log);
    }

    static void expect(boolean holds, String what) {
        if (!holds) {
            String log = JavaLog.release();
            System.err.println(log);
            throw new AssertionError("Expected " + what);
        }
    }
}
