/*
 * Loads and saves a JSON document under its key, in the settings or in a file of the merge folder.
 * Changes set a mark in the base class, and flush() writes only while it is set. Destruction and
 * the background event both lead to flush().
 */
#include "engine_ext/texmerge/DataDefault.h"

#include <limits>

#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/events/EventDispatcher.h"
#include "engine/files/FileUtils.h"
#include "engine/settings/SettingsStore.h"
#include "engine_ext/texmerge/MergeFolder.h"

namespace mtp {

// Calls flush() and not toBackground(), since the overrides of derived classes are out of reach by
// now.
DataDefault::~DataDefault() {
    flush();
}

std::string DataDefault::getFile() const {
    return getMergeFolder() + mainDataKey_ + ".json";
}

void DataDefault::setMainDataKey(const std::string& key) {
    dirty_ = false;
    if (key == mainDataKey_)
        return;
    mainDataKey_ = key;
    readJsonData();
}

void DataDefault::readJsonData() {
    const std::string text =
        storage_ == Storage::File
            ? engine::FileUtils::getInstance()->getStringFromFile(getFile())
            : engine::SettingsStore::getInstance()->getStringForKey(mainDataKey_.c_str());
    // An empty text means that nothing is stored, which is no error and is not logged.
    if (!text.empty() && !initWithString(text))
        engine::log("Texture merging: the data stored as %s is damaged", mainDataKey_.c_str());
}

void DataDefault::flush() {
    if (!dirty_)
        return;
    const std::string text = dumpString();
    if (storage_ == Storage::File) {
        // After a failure the document stays marked as changed, so that the next call tries again.
        dirty_ = !engine::FileUtils::getInstance()->writeStringToFile(text, getFile());
    } else {
        engine::SettingsStore::getInstance()->setStringForKey(mainDataKey_.c_str(), text);
        dirty_ = false;
    }
}

// The stored listener also serves as the sign that one is registered. The event calls the virtual
// toBackground(), so a derived class can do more than flush.
void DataDefault::setBackEvent(const std::string& eventName) {
    if (backListener_)
        return;
    backListener_ = engine::EventListenerCustom::create(eventName, [this](auto*) { toBackground(); });
    engine::Director::getInstance()->getEventDispatcher()->addEventListenerWithFixedPriority(
        backListener_.get(), std::numeric_limits<int>::max(), &backListenerOwner_);
}

}  // namespace mtp
