#include <cstdlib>

#include "engine/base/Log.h"
#include "engine_ext/resources/ResourceManifest.h"
#include "engine_ext/storage/DataSyncConfig.h"

// Parses the input as the JSON files of a package: the resource manifest and the data sync configuration.
// Checks that every path leads to a name.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    engine::setLogSink([](int, const char*, const char*) {});
    const std::string_view text(reinterpret_cast<const char*>(data), size);
    if (const auto manifest = ResourceManifest::parse(text)) {
        for (const auto& [path, fileName] : manifest->paths) {
            if (fileName.empty())
                std::abort();
        }
    }
    const DataSyncConfig config(text);
    return 0;
}
