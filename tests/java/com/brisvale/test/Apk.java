package com.brisvale.test;

import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.stream.Stream;
import java.util.zip.CRC32;
import java.util.zip.ZipEntry;
import java.util.zip.ZipOutputStream;

/** Packs assets as Android's tools do: below "assets/", without entries for folders, and with media uncompressed. */
final class Apk {
    private Apk() {}

    static void pack(Path content, Path apk) throws IOException {
        try (ZipOutputStream zip = new ZipOutputStream(Files.newOutputStream(apk));
                Stream<Path> files = Files.walk(content)) {
            add(zip, "classes.dex", new byte[100]);
            for (Path file : files.filter(Files::isRegularFile).toList()) {
                add(zip, "assets/" + content.relativize(file), Files.readAllBytes(file));
            }
        }
    }

    private static void add(ZipOutputStream zip, String name, byte[] bytes) throws IOException {
        ZipEntry entry = new ZipEntry(name);
        if (name.matches(".*\\.(png|webp|ogg)")) {
            CRC32 checksum = new CRC32();
            checksum.update(bytes);
            entry.setMethod(ZipEntry.STORED);
            entry.setSize(bytes.length);
            entry.setCrc(checksum.getValue());
        }
        zip.putNextEntry(entry);
        zip.write(bytes);
        zip.closeEntry();
    }
}
