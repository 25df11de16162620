/*
 * Tallies shown ads by type in memory and turns the tallies into report strings grouped by show
 * type. Additions reach the settings store only through save(), so the owner has to call it before
 * the process may end. A stored entry replaces the one in memory, so restore() belongs before the
 * first add().
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdShowWindow.h"

#include <cstdio>
#include <numeric>

#include <fmt/format.h>

#include "engine/base/Strings.h"
#include "engine/settings/SettingsStore.h"

namespace ad::event {
namespace {

constexpr const char* storageKey = "adwedu_adshow_info_in_mins";

/// Adds a part to a list that has `separator` between its parts.
void append(std::string& list, char separator, const std::string& part) {
    if (!list.empty())
        list += separator;
    list += part;
}

}  // namespace

void AdShowWindow::add(AdType type, float worth) {
    Shows& shows = shows_[type];
    shows.count++;
    shows.worth += worth;
}

int AdShowWindow::getCount() const {
    return std::accumulate(shows_.begin(), shows_.end(), 0,
                           [](int sum, const auto& entry) { return sum + entry.second.count; });
}

std::map<std::string, std::string> AdShowWindow::takeReport() {
    std::map<std::string, std::string> report;
    // Each pass adds one part to all three lists of a show type, so parts at the same position
    // belong to the same ad type.
    for (const auto& [type, shows] : shows_) {
        const std::string showType = getAdshowTypeString(getAdShowTypeByAdType(type));
        append(report[showType + "_type"], ';', fmt::format("{:d}", type));
        append(report[showType + "_count"], ';', fmt::format("{}", shows.count));
        append(report[showType + "_value"], ';', fmt::format("{:.3f}", shows.worth));
    }
    shows_.clear();
    save();  // Otherwise the next run would report them again if this one crashes.
    return report;
}

void AdShowWindow::save() const {
    std::string list;
    // Type 4 with 2 shows worth 0.5 becomes "4_2_0.500". restore() parses exactly this form, so
    // both must change together.
    for (const auto& [type, shows] : shows_)
        append(list, ',', fmt::format("{:d}_{}_{:.3f}", type, shows.count, shows.worth));
    engine::SettingsStore::getInstance()->setStringForKey(storageKey, list);
}

void AdShowWindow::restore() {
    const std::string list = engine::SettingsStore::getInstance()->getStringForKey(storageKey);
    for (const std::string& entry : engine::split(list, ',')) {
        int type = 0;
        Shows shows;
        char rest = 0;
        // The extra %c catches trailing characters: "4_2_0.500x" yields four conversions and "4_2"
        // only two, so both are skipped.
        if (std::sscanf(entry.c_str(), "%d_%d_%f%c", &type, &shows.count, &shows.worth, &rest) == 3)
            shows_[static_cast<AdType>(type)] = shows;
    }
}

}  // namespace ad::event
