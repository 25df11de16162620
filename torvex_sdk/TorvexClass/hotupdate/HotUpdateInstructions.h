#pragma once

#include <optional>
#include <string>

#include "torvex_sdk/TorvexClass/hotupdate/AskForUpdateConfig.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

/// What the hot-update server is asked, and what it answers.
namespace TXHotUpdate {

class DownloadState;
class LocalState;

/// Returns what the server is told about the app and its player. Main thread only.
Json::object_t getHotUpdateDefaultClientInfo();
/// Returns what it is told about the patches and settings that are installed.
Json::object_t describeInstalled(const LocalState& state);

/// Returns the number from 0 to 99 by which the server reaches only a part of all players. An install keeps
/// its first number.
int getRolloutID();

/// Adds the server's instructions to the run. Version folders get their place in `workFolder`. Something
/// faulty puts the run into the stage of an error, but the rest is added all the same. Returns the demand
/// that the player installs a new version of the app, if the server makes one.
std::optional<AskForUpdateConfig> processInstructions(const std::string& text, const std::string& workFolder,
                                                      DownloadState* run);

}  // namespace TXHotUpdate
