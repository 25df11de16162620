package com.brisvale.test;

import static com.brisvale.engine.EngineRenderer.*;

import common.platform;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;

/**
 * A player who plays from the first start on. Such a player taps whatever can be tapped, which is enough for the levels
 * of this test, and looks at the log to know what has come of it.
 */
final class Journey {
    private static final int HOUSE_AD_SKY = 0xffb84d;
    private static final int CELL_SIZE = 35, COLUMNS = 9, CELLS = 45;
    /** The heights of the buttons that lead on: after a win, in front of a level, and to a video. */
    private static final int[] BUTTONS = {425, 437, 395};
    /** Long, because many frames have to be drawn. */
    private static final float FRAME_SECONDS = 1f / 30;

    /** Appears once the servers have received what the test waits for. */
    private final Path served;

    Journey(TestApp app, Path folder) throws IOException {
        served = folder.resolve("served");
        JavaLog.capture();
        app.launch();
        platform.setLogMode(true);
    }

    /** Wins two levels, the second one with the help of a video, and looks at some other app after that. */
    void beginGame() {
        tapUntilLogged("won level 1 in");
        tapUntilLogged("app: ad test_interstitial");
        tapUntilLogged("app: ad test_video");
        tapUntilLogged("won level 2 in");

        // Nothing greets the player as long as another ad is open.
        TestApp.playUntil(() -> {
            nativePause();
            nativeResume();
            TestApp.playFrames(60);
            return Screen.areAlike(Screen.colourAt(5, 5), HOUSE_AD_SKY);
        }, "a house ad");
        leave();
    }

    /** Only looks at the first screen. */
    void lookIn() {
        leave();
    }

    void playUpdatedLevel() {
        tapUntilLogged("won level 3 in");
        leave();
    }

    /** Waits in the game until the servers are content. */
    private void leave() {
        TestApp.playUntil(() -> Files.exists(served), "the servers to receive everything");
        nativePause();
        System.out.println(JavaLog.read());
        Runtime.getRuntime().halt(0);
    }

    private void tapUntilLogged(String text) {
        long deadline = System.currentTimeMillis() + TestApp.PATIENCE_MILLIS;
        for (int tap = 0; !JavaLog.read().contains(text); tap++) {
            TestApp.expect(System.currentTimeMillis() < deadline, "the line \"" + text + "\"");
            int place = tap % (CELLS + BUTTONS.length);
            if (place < CELLS) {
                tap(20 + CELL_SIZE * (place % COLUMNS), 228 + CELL_SIZE * (place / COLUMNS));
            } else {
                tap(Screen.WIDTH / 2, BUTTONS[place - CELLS]);
            }
        }
    }

    private static void tap(int x, int y) {
        nativeTouch(0, TOUCH_BEGAN, x, y);
        nativeStepFrame(FRAME_SECONDS);
        nativeTouch(0, TOUCH_ENDED, x, y);
        for (int frame = 0; frame < 2; frame++) {
            nativeStepFrame(FRAME_SECONDS);
        }
    }
}
