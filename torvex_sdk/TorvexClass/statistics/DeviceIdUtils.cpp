#include "torvex_sdk/TorvexClass/statistics/DeviceIdUtils.h"

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"

std::string DeviceIdUtils::getDeviceId() {
    constexpr const char* key = "diu_did_21038";
    // The length of an id that the SDK has drawn itself, as TorvexFile::getRandomUUID() does.
    constexpr size_t drawnIdLength = 50;

    engine::SettingsStore* const settings = engine::SettingsStore::getInstance();
    if (const std::string kept = settings->getStringForKey(key); !kept.empty())
        return kept;
    const std::string id = TorvexFile::getInstance()->getDeviceId();
    if (id.size() == drawnIdLength)
        return TorvexPlatform::getLocalSharedDeviceId();
    if (!id.empty())
        settings->setStringForKey(key, id);
    return id;
}
