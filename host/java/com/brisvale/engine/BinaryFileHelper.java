package com.brisvale.engine;

import java.io.IOException;
import java.io.RandomAccessFile;

/**
 * Reads parts of large files. On a phone, a path that begins with "assets/" names a packaged file. This desktop version
 * reads only files on disk.
 */
public final class BinaryFileHelper {
    private BinaryFileHelper() {}

    /** Returns the two little-endian integers in the last eight bytes of the file. */
    public static int[] getLastTwoIntegers(String path) throws IOException {
        try (RandomAccessFile file = new RandomAccessFile(path, "r")) {
            file.seek(file.length() - 8);
            return new int[] {Integer.reverseBytes(file.readInt()), Integer.reverseBytes(file.readInt())};
        }
    }

    /** Returns {@code length} bytes of the file, beginning at {@code offset}. */
    public static byte[] loadData(String path, int offset, int length) throws IOException {
        try (RandomAccessFile file = new RandomAccessFile(path, "r")) {
            byte[] data = new byte[length];
            file.seek(offset);
            file.readFully(data);
            return data;
        }
    }
}
