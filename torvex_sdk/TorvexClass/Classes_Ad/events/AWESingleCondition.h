#pragma once

#include <memory>
#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWECondition.h"

namespace ad::event {

/// Makes the condition `name` with the parameters `config`, and adds the keys that it uses to `keys`. One of
/// an unknown name, or without the parameters that it needs, is logged and never holds.
std::unique_ptr<AWECondition> createSingleCondition(const std::string& name, const SettingsNode& config,
                                                    EventKeys* keys);

// These make the conditions of one group, and return null if `name` is not among them. Each has a .cpp file,
// such as AWEFigureConditions.cpp, with a table of its conditions.

/// A figure about the player, the ads or the levels is compared with a value.
std::unique_ptr<AWECondition> createFigureCondition(const std::string& name, const SettingsNode& config);
/// Something is true or false about certain days, other events or the install.
std::unique_ptr<AWECondition> createFactCondition(const std::string& name, const SettingsNode& config);
/// These depend on what was earned or played since an event was sent, or limit how often it is sent. Some
/// change that when they are asked.
std::unique_ptr<AWECondition> createWorthCondition(const std::string& name, const SettingsNode& config,
                                                   EventKeys* keys);

}  // namespace ad::event
