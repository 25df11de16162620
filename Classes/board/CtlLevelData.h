#pragma once

#include "Classes/board/level/CtlLevelData.h"
