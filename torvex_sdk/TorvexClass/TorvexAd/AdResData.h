#pragma once

#include <string>
#include <vector>

/// The downloaded files of one house ad, by name, without those of its icon.
struct AdResData {
    /// The full path of the folder that holds the files, without a "/" at its end.
    std::string folder;
    std::vector<std::string> plists;
    std::vector<std::string> jpgs;
    std::vector<std::string> mp3s;
    std::vector<std::string> pngs;
    /// The pictures that belong to the sheets.
    std::vector<std::string> sheetPngs;
};
