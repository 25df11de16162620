/*
 * Stores each content enciphered under a name made from the digest of its path, and remembers the
 * path so that the manifest can lead back from it to the stored file. The manifest is built only
 * from the remembered paths and banks, so it has to be written last. It goes through the same
 * cipher but has a fixed name.
 */
#include "engine_ext/tools/PackageWriter.h"

#include <filesystem>
#include <nlohmann/json.hpp>

#include "engine/base/Md5.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine_ext/resources/ResourceCipher.h"

PackageWriter::PackageWriter(const std::string& folder, const std::string& packageName)
    : folder_(folder), packageName_(packageName) {}

std::string PackageWriter::storedName(const std::string& path) {
    // A digest that starts with d41d8c gives a name that starts with d4/1d8c.
    const std::string digest = engine::md5(path.data(), path.size());
    return digest.substr(0, 2) + "/" + digest.substr(2);
}

bool PackageWriter::writeEnciphered(const std::string& name, std::string_view content) const {
    // The cipher works in place, so it gets a copy.
    std::string enciphered(content);
    applyResourceCipher(packageName_, reinterpret_cast<uint8_t*>(enciphered.data()), enciphered.size());
    const engine::FileUtils& files = *engine::FileUtils::getInstance();
    const std::string path = std::filesystem::path(folder_) / name;
    // The name contains folders of its own, so they must exist before the file is written.
    return files.createDirectory(std::string(engine::directoryOf(path))) &&
           files.writeStringToFile(enciphered, path);
}

bool PackageWriter::addFile(const std::string& path, std::string_view content) {
    files_.insert(path);
    return writeEnciphered(storedName(path), content);
}

bool PackageWriter::addMusic(const std::string& path, std::string_view content) {
    music_.insert(path);
    return writeEnciphered(storedName(path), content);
}

bool PackageWriter::writeManifest() const {
    nlohmann::json manifest = {{"bnk", banks_}};
    for (const std::string& path : files_) {
        manifest["path"][path] = {{"fileName", storedName(path)}};
        // This is keyed by the stored name, unlike the entry above.
        manifest["decode"][storedName(path)] = 1;
    }
    for (const std::string& path : music_) {
        const std::string extension = path.substr(path.rfind('.') + 1);
        manifest["path"][path] = {{"fileName", storedName(path)}, {"type", "music"}, {"ext", extension}};
    }
    return writeEnciphered("bin/Data/mainData", manifest.dump());
}
