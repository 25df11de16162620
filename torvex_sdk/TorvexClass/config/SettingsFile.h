#pragma once

#include "torvex_sdk/TorvexClass/tools/SettingsFile.h"
