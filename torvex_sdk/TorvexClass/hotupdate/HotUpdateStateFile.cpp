#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateStateFile.h"

#include <google/protobuf/message_lite.h>

#include <cstdint>
#include <vector>

#include "engine/files/FileUtils.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace TXHotUpdate {

bool serializeHotUpdateState(const google::protobuf::MessageLite& record, const std::string& path) {
    if (engine::FileUtils::getInstance()->writeStringToFile(record.SerializeAsString(), path))
        return true;
    torvex::sdkLog().error("Failed to write hot update state.");
    return false;
}

bool deserializeHotUpdateState(google::protobuf::MessageLite* record, const std::string& path) {
    const engine::FileUtils* const files = engine::FileUtils::getInstance();
    if (!files->isFileExist(path))
        return false;
    std::vector<uint8_t> bytes;
    const auto status = files->getContents(path, &bytes);
    if (status == engine::FileUtils::Status::OK &&
        record->ParseFromArray(bytes.data(), static_cast<int>(bytes.size())))
        return true;
    torvex::sdkLog().error("Failed to parse hot update state.");
    return false;
}

}  // namespace TXHotUpdate
