/*
 * Sets up the engine to find the sample files by name, loads their sprite sheets, and picks out
 * log lines that tell of missing content.
 */
#include "tests/tools/SampleContent.h"

#include "Classes/game/PreloadLists.h"
#include "engine/files/FileUtils.h"
#include "engine/texture/SpriteFrameCache.h"

SampleContent::SampleContent() {
    // This must come before the loop, which looks the sheets up by name. The base class restores
    // the earlier paths.
    engine::FileUtils::getInstance()->setSearchPaths({path(), sampleFolder()});
    for (const std::string picture : PRELOAD_PLISTS) {
        // The name is cut at its first dot, so "a.b.png" would give "a.plist".
        const std::string sheet = picture.substr(0, picture.find('.')) + ".plist";
        engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile(sheet);
    }
}

std::string SampleContent::sampleFolder() {
    return BRISVALE_CONTENT_FOLDER;
}

std::set<std::string> SampleContent::findMissing(const LogCapture& log) {
    std::set<std::string> found;
    for (const std::string& line : log.lines()) {
        for (const char* const sign : {"not found", "is missing", "has no", ": no ", "assertion failed"}) {
            if (line.find(sign) != std::string::npos)
                found.insert(line);
        }
    }
    return found;
}
