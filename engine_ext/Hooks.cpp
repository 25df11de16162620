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

namespace {

engine::FileUtils& files() {
    return *engine::FileUtils::getInstance();
}

/// The spaces end before the last thread does; from then on the engine has its own answers.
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

/// Null when they cannot be opened.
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
    /// What the spaces themselves ask for while they open is the platform's.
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
    engine::Sprite::setMaterialLoader(loadMaterial);
}
