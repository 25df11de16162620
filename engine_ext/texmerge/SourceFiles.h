#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace mtp {

struct ModAreaDat;

/// Files by the names that they are looked up with, each with the checksum that FileUtils::getChecksum()
/// gives.
using SourceFiles = std::map<std::string, int64_t>;

/// Returns the files that the area's pages and reduced fonts are made from, as they are now. This reads the
/// sprite sheets and fonts.
SourceFiles findSourceFiles(const ModAreaDat& dat);

/// Returns true if the names still lead to files with the same content. Packaged files are not read for that.
bool areUnchanged(const SourceFiles& sources);
/// Returns true if none of the files lies outside the package, as those of a hot update do.
bool arePackaged(const SourceFiles& sources);

/// Must be called when files with the names of others may have come to light, as after a hot update. Each
/// merge area then compares its sources before it is next used.
void noticeReplacedFiles();
/// Returns how often that has happened.
unsigned countReplacements();

}  // namespace mtp
