#pragma once

#include <string>
#include <utility>
#include <vector>

/// Returns the bytes of a zip archive with these files, each a name and its content. Any name is taken, even
/// one that a careful reader refuses. With a password every file is encrypted.
std::string makeZip(const std::vector<std::pair<std::string, std::string>>& files,
                    const std::string& password = {});
