#include "engine_ext/resources/ResourceManifest.h"

#include <nlohmann/json.hpp>

#include "engine/base/Log.h"

using nlohmann::json;

namespace {

constexpr const char* separators = "/\\";

std::string textOf(const json& object, const char* key) {
    const auto found = object.find(key);
    return found != object.end() && found->is_string() ? found->get<std::string>() : std::string();
}

/// Returns the member `key`, or JSON null if it is missing or has a different type.
const json& memberOf(const json& object, const char* key, json::value_t type) {
    static const json none;
    const auto found = object.find(key);
    return found != object.end() && found->type() == type ? *found : none;
}

std::string withoutFolders(const std::string& path) {
    return path.substr(path.find_last_of(separators) + 1);  // npos + 1 is 0
}

}  // namespace

std::optional<ResourceManifest> ResourceManifest::parse(std::string_view text) {
    const json root = json::parse(text, nullptr, false);
    if (!root.is_object())
        return std::nullopt;

    ResourceManifest manifest;
    for (const auto& [path, object] : memberOf(root, "path", json::value_t::object).items()) {
        const std::string fileName = textOf(object, "fileName");
        if (fileName.empty()) {
            if (!object.is_null())
                engine::log("resources: the manifest's entry of \"%s\" names no file", path.c_str());
            continue;
        }
        manifest.paths.emplace(path, fileName);
        // Music is always encrypted, and not listed under "decode".
        if (textOf(object, "type") == "music")
            manifest.enciphered.insert(fileName);
    }
    for (const auto& [name, mark] : memberOf(root, "decode", json::value_t::object).items()) {
        if (!mark.is_null())
            manifest.enciphered.insert(name);
    }
    for (const json& bank : memberOf(root, "bnk", json::value_t::array)) {
        if (bank.is_string())
            manifest.banks.push_back(withoutFolders(bank.get<std::string>()));
    }
    return manifest;
}
