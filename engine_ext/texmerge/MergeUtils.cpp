/*
 * Finds the image that belongs to a sprite sheet, and runs a call once after a delay. An image
 * file that shares the sheet's name wins over the one named inside the sheet, so the sheet is read
 * only if no such file exists.
 */
#include "engine_ext/texmerge/MergeUtils.h"

#include <memory>
#include <utility>

#include "engine/app/MainThread.h"
#include "engine/base/Trackable.h"
#include "engine/files/FileUtils.h"
#include "engine/files/PropertyList.h"
#include "engine/schedule/Scheduler.h"

namespace mtp {

std::string getExistTextureOfPlistName(const std::string& plistName) {
    const engine::FileUtils& files = *engine::FileUtils::getInstance();
    // "ui/a.plist" gives the base "ui/a", so "ui/a.webp", "ui/a.png" and "ui/a.jpg" are tried in
    // that order.
    const std::string base = plistName.substr(0, plistName.rfind('.'));
    for (const char* const extension : {".webp", ".png", ".jpg"}) {
        if (files.isRegularFile(base + extension))
            return base + extension;
    }
    const engine::ValueMap sheet = files.getValueMapFromFile(plistName);
    const std::string name = entryOf(entryOf(sheet, "metadata").asValueMap(), "textureFileName").asString();
    // The name inside the sheet is resolved against the sheet's own location. An empty name stays
    // empty instead of being resolved.
    const std::string path = name.empty() ? "" : files.fullPathFromRelativeFile(name, plistName);
    return files.isRegularFile(path) ? path : "";
}

std::string getExistTextureFullPathOfPlistName(const std::string& plistName) {
    return engine::FileUtils::getInstance()->fullPathForFilename(getExistTextureOfPlistName(plistName));
}

void schedule_once(float delay, std::function<void()> call) {
    // The timer's callback owns its own target, so both are destroyed after the call.
    const auto target = std::make_shared<engine::Trackable>();
    engine::mainScheduler().schedule([target, call = std::move(call)](float) { call(); }, target.get(), 0, 0,
                                     delay, false, "node_scheduleOnce");
}

}  // namespace mtp
