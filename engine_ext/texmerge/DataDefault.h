#pragma once

#include <string>

#include "engine/base/RefPtr.h"
#include "engine/base/Trackable.h"
#include "engine/events/EventListener.h"
#include "engine_ext/texmerge/Json11Utils.h"

namespace mtp {

/// A JSON document that is stored under a key, as a setting or as a file in the merge folder.
class DataDefault : public Json11Utils {
public:
    enum class Storage { Setting, File };

    explicit DataDefault(Storage storage) : storage_(storage) {}
    /// Writes the document if it has changed.
    ~DataDefault() override;

    /// Loads what is stored under `key`. If nothing valid is stored, the document stays as it is. Does
    /// nothing if the key is the current one.
    void setMainDataKey(const std::string& key);
    void readJsonData();
    /// Writes the document if it has changed since it was last written.
    void flush();
    /// Calls toBackground() on every custom event with that name, after the event's other listeners. Only the
    /// first call has an effect.
    void setBackEvent(const std::string& eventName);
    /// Called when the app goes to the background, which may be its end.
    virtual void toBackground() { flush(); }

private:
    std::string getFile() const;

    Storage storage_;
    std::string mainDataKey_;
    engine::RefPtr<engine::EventListener> backListener_;
    engine::Trackable backListenerOwner_;
};

}  // namespace mtp
