#include "engine_ext/texmerge/TexBatchService.h"

#include "engine/base/Log.h"

namespace mtp {

TexBatchService* TexBatchService::getInstance() {
    static TexBatchService& instance = *new TexBatchService;
    return &instance;
}

TexBatchService::TexBatchService() {
    engine::log("Texture merging is switched off");
}

ResponseMergeResult TexBatchService::getMergeResult(const std::string& /*areaId*/) const {
    return {};
}

void TexBatchService::requestMerge(const std::string& /*areaId*/) {}

ResponseMergeFntResult TexBatchService::getMergeResultOfFnt(const std::string& /*areaId*/,
                                                            const std::string& /*fontFile*/,
                                                            const std::string& /*text*/) const {
    return {};
}

}  // namespace mtp
