#include "torvex_sdk/TorvexClass/tools/SettingsFile.h"

#include <algorithm>
#include <utility>

#include "engine/files/FileUtils.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace {

bool isFile(const std::string& name) {
    return engine::FileUtils::getInstance()->isRegularFile(name);
}

bool readFile(const std::string& name, Json* settings, std::string* usedText) {
    const engine::FileUtils& files = *engine::FileUtils::getInstance();
    const std::string text = files.getStringFromFile(name);
    Json content;
    if (parseJsonText(text, &content) && content.is_object()) {
        *settings = std::move(content);
        if (usedText)
            *usedText = text;
        return true;
    }
    const std::string fault = findJsonFault(text);
    torvex::logErrorOnce("The settings file \"{}\" is not used: {}", files.fullPathForFilename(name),
                         fault.empty() ? "It has no JSON object." : fault);
    return false;
}

}  // namespace

bool readSettingsFile(const std::string& name, Json* settings, std::string* text) {
    return readFirstSettingsFile({name, std::string(engine::FileUtils::packagePrefix) + name}, settings,
                                 text);
}

bool readFirstSettingsFile(const std::vector<std::string>& names, Json* settings, std::string* text) {
    if (std::none_of(names.begin(), names.end(), isFile))
        torvex::logErrorOnce("The settings file \"{}\" is missing.", names.front());
    return std::any_of(names.begin(), names.end(), [=](const std::string& name) {
        return isFile(name) && readFile(name, settings, text);
    });
}
