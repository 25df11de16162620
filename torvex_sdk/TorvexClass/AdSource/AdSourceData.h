#pragma once

#include <string>

#include "torvex_sdk/TorvexClass/AdSource/AdSource.h"

namespace adsource {

/// Keeps between runs what the sources have told, and which of them need not be asked again. It belongs to
/// the main thread.
class AdSourceData {
public:
    static AdSourceData* getInstance();

    /// Tells whether it matters which ad brought the player. Installs that began with an older version of the
    /// app are not attributed.
    static bool isInstallAttributed();

    /// Return the last record of a source, or the one that has won. If none is stored or it cannot be read,
    /// the record's type is FROM_NONE and everything else is empty.
    AdSource getSource(AdSourceFromType fromType) const;
    AdSource getMaxPrioritySource() const;
    /// Stores the record as the last one of its source.
    void saveAdSource(const AdSource& source);
    void saveMaxPrioritySource(const AdSource& source);

    /// Tell whether the source has given its final answer.
    bool isSourceRequestFinished(AdSourceFromType fromType) const;
    void setSourceReuestFinished(AdSourceFromType fromType);
    /// Tell whether the maker's service knows that a better source has won.
    bool isIgnoreS2SRequestSent() const;
    void onIgnoreS2SRequestSent();

    /// Returns the log of the requests. It ends for good once it is longer than 1999 bytes.
    std::string getSourceLogString() const;
    /// Append an entry to the log, which is then no longer synched. A long detail is cut.
    void addAndSaveLog(const std::string& entry);
    void addAndSaveLog(const std::string& tag, const std::string& detail);
    /// Tell whether the server has everything that is known here. True in a new install.
    bool isLogSynched() const;
    void setLogSynched(bool synched);
    /// Returns how often the log was no longer synched in this run. An upload that sees this number change
    /// has been overtaken.
    int getLogChanges() const { return logChanges_; }

private:
    AdSourceData() = default;

    int logChanges_ = 0;
};

}  // namespace adsource
