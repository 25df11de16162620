#include "engine_ext/Hooks.h"

#include <cstdlib>
#include <exception>

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/settings/SettingsStore.h"
#include "engine/sprite/Sprite.h"
#include "engine_ext/localization/LocalizationHooks.h"
#include "engine_ext/sprite/CustomMaterial.h"
#include "engine_ext/storage/DataSave.h"
#include "engine_ext/storage/SpaceSettings.h"
#include "engine_ext/texmerge/MergedFonts.h"

namespace {

engine::FileUtils& files() {
    return *engine::FileUtils::getInstance();
}

/// Restores the engine's default settings backend and folders. This runs at process exit, because other
/// threads may still be running after the storage spaces are destroyed.
void removeEngineHooks() {
    files().setWritableFolders(nullptr);
    engine::SettingsStore::setBackendFactory(nullptr);
}

DataSave* openSpaces() {
    try {
        DataSave* const data = DataSave::getInstance();
        std::atexit(removeEngineHooks);
        return data;
    } catch (const std::exception& error) {
        engine::log("storage: nothing will be saved: %s", error.what());
        return nullptr;
    }
}

/// Returns the storage spaces, opening them on first use, or null if they cannot be opened.
DataSave* spaces() {
    static DataSave* const data = openSpaces();
    return data;
}

class SpaceFolders : public engine::WritableFolders {
public:
    std::string getWritablePath() override {
        return isOpen() ? spaces()->getWritablePath() : files().getOriginWritablePath();
    }
    std::string getInsyncPath() override {
        return isOpen() ? spaces()->getInsyncPath() : files().getOriginWritablePath();
    }

private:
    /// Returns whether the storage spaces can be used. Returns false while this thread is still opening them,
    /// so paths requested during that time come from the platform's folder.
    static bool isOpen() { return !DataSave::isBeingMade() && spaces(); }
};

engine::SettingsBackend* makeSettings() {
    if (!spaces() || !spaces()->SyncSpace()->getMMKV())
        return nullptr;
    static SpaceSettings& settings = *new SpaceSettings(spaces());
    return &settings;
}

engine::Material* loadMaterial(const std::string& path) {
    return CustomMaterial::createWithFilename(path);
}

}  // namespace

void installEngineHooks() {
    static SpaceFolders& folders = *new SpaceFolders;
    files().setWritableFolders(&folders);
    engine::SettingsStore::setBackendFactory(makeSettings);
    installLocalizationHooks();
    mtp::installMergedFonts();
    engine::Sprite::setMaterialLoader(loadMaterial);
}
