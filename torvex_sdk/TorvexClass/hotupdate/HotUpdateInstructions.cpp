#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateInstructions.h"

#include <fmt/format.h>

#include <random>

#include "engine/base/Utf8.h"
#include "engine/schedule/Clock.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/game/GameContext.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateState.pb.h"
#include "torvex_sdk/TorvexClass/hotupdate/PatchFolders.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"

namespace TXHotUpdate {
namespace {

void addAsset(const Json& entry, AssetOperations operation, PatchUpdateInfo* patch) {
    AssetCommitState* const asset = patch->add_assetcommitstates();
    asset->set_operation(operation);
    asset->set_assetrelativepath(jsonString(entry, "config_path"));
    if (operation == Add) {
        asset->set_assetid(jsonString(entry, "file_assetId"));
        asset->set_md5(jsonString(entry, "md5"));
    }
}

void addDownloadInfo(const Json& entry, bool isZip, PatchUpdateInfo* patch) {
    AssetDownloadState* const download = patch->add_assetdownloadstates();
    download->set_md5(jsonString(entry, "md5"));
    download->set_downloadurl(jsonString(entry, "url"));
    download->set_expiretime(jsonInt64(entry, "expiretime"));
    download->set_fileid(jsonString(entry, "file_id"));
    download->set_iszip(isZip);
}

void processPatch(const Json& description, const std::string& workFolder, DownloadState* run) {
    PatchUpdateInfo* const patch = run->add_patches();
    patch->set_fromversion(jsonInt64(description, "from_version"));
    patch->set_toversion(jsonInt64(description, "to_version"));
    const std::string name = jsonString(description, "patch_name");
    if (!isInsideFolder(name)) {
        run->set_stage(Error);
        run->set_lasterrormsg("补丁名为空");
        return;
    }
    patch->set_patchname(name);
    patch->set_patchfoldername(fmt::format("{}/{}___{}", workFolder, name, patch->toversion()));
    for (const Json& entry : jsonArray(description, "add"))
        addAsset(entry, Add, patch);
    for (const Json& entry : jsonArray(description, "delete"))
        addAsset(entry, Remove, patch);
    for (const Json& entry : jsonArray(description, "file_download_list"))
        addDownloadInfo(entry, false, patch);
    for (const Json& entry : jsonArray(description, "zip_download_list"))
        addDownloadInfo(entry, true, patch);
}

void processKeyValueUpdate(const Json& description, DownloadState* run) {
    KVInfo* const update = run->add_kvinfos();
    update->set_id(jsonString(description, "id"));
    for (const Json& entry : jsonArray(description, "key_value")) {
        LocalKeyValuePairs* const pair = update->add_kvpairs();
        pair->set_key(jsonString(entry, "key"));
        pair->set_value(jsonString(entry, "value"));
        pair->set_type(jsonString(entry, "type"));
    }
}

}  // namespace

Json::object_t getHotUpdateDefaultClientInfo() {
    return {
        {"client_group", std::to_string(GameContext::getInstance().userGroup)},
        {"crash_times", TorvexFile::getInstance()->getCrashTimes()},
        {"current_level", TorvexUserData::getInstance()->getCurLevel()},
        {"package_name", TorvexPlatform::getPackageName()},
        {"rollout_id", getRolloutID()},
        {"version", TorvexPlatform::getAppVersion()},
    };
}

Json::object_t describeInstalled(const LocalState& state) {
    Json::array_t patches;
    for (const LocalPatchInfo& patch : state.patches())
        patches.push_back({{"id", patch.patchname()}, {"ver", patch.version()}});
    Json::array_t updates;
    for (const KVInfo& update : state.kvinfos())
        updates.push_back({{"id", update.id()}});
    return {{"applied_hotfix_patch_info", std::move(patches)},
            {"applied_kv_update_info", std::move(updates)}};
}

int getRolloutID() {
    constexpr const char* key = "hot_update_rollout_id";
    engine::SettingsStore* const settings = engine::SettingsStore::getInstance();
    const int stored = settings->getIntegerForKey(key, -1);
    if (stored >= 0 && stored <= 100)
        return stored;
    std::mt19937 generator(static_cast<unsigned>(engine::wallTime()));
    const int drawn = std::uniform_int_distribution(0, 99)(generator);
    settings->setIntegerForKey(key, drawn);
    return drawn;
}

std::optional<AskForUpdateConfig> processInstructions(const std::string& text, const std::string& workFolder,
                                                      DownloadState* run) {
    Json reply;
    if (!parseJsonText(text, &reply)) {
        run->set_stage(Error);
        run->set_lasterrormsg("The reply is not valid JSON.");
        return std::nullopt;
    }
    for (const Json& patch : jsonArray(reply, "patch"))
        processPatch(patch, workFolder, run);
    for (const Json& update : jsonArray(reply, "key_value"))
        processKeyValueUpdate(update, run);

    const Json& demand = jsonAt(reply, "ask_upgrade_config");
    if (jsonObject(demand).empty())
        return std::nullopt;
    // They appear in a dialog.
    constexpr size_t longestText = 2000;
    const auto textOf = [&](const char* key) {
        return engine::firstCharacters(jsonString(demand, key), longestText);
    };
    return AskForUpdateConfig{.isForce = jsonBool(demand, "is_force"),
                              .url = textOf("url"),
                              .title = textOf("title"),
                              .msg = textOf("msg")};
}

}  // namespace TXHotUpdate
