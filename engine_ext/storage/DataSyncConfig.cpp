#include "engine_ext/storage/DataSyncConfig.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/base/Log.h"
#include "engine_ext/JsonText.h"

namespace {

std::vector<std::string> readTexts(const nlohmann::json& object, const char* key) {
    std::vector<std::string> texts;
    const auto list = object.find(key);
    if (list == object.end() || !list->is_array())
        return texts;
    for (const nlohmann::json& item : *list)
        texts.push_back(item.is_string() ? item.get<std::string>() : std::string());
    return texts;
}

std::unordered_set<std::string> readTextSet(const nlohmann::json& object, const char* key) {
    const std::vector<std::string> texts = readTexts(object, key);
    return {texts.begin(), texts.end()};
}

}  // namespace

DataSyncConfig::DataSyncConfig(std::string_view text) {
    const nlohmann::json config = nlohmann::json::parse(text, nullptr, false);
    if (!config.is_object()) {
        engine::log("storage: \"data_sync_config.json\" is not used: %s", findJsonFault(text).c_str());
        return;
    }
    const auto enabled = config.find("enableOldDataConvert");
    enableOldDataConvert = enabled != config.end() && enabled->is_boolean() && enabled->get<bool>();
    insyncExactFiles = readTextSet(config, "insyncExactFiles");
    insyncContainsFiles = readTexts(config, "insyncContainsFiles");
}

bool DataSyncConfig::staysOnDevice(const std::string& path) const {
    return insyncExactFiles.contains(path) ||
           std::any_of(insyncContainsFiles.begin(), insyncContainsFiles.end(),
                       [&path](const std::string& part) { return path.find(part) != path.npos; });
}
