#pragma once

#include <functional>

#include "engine_ext/texmerge/pkr/CallBackParam.h"
#include "engine_ext/texmerge/pkr/PackCfg.h"

namespace pkr {

/// Packs frames of sprite sheets and single images onto as few atlas pages as possible, and writes each page
/// with its sprite sheet. Inputs that cannot be read, are too large for a page or share their file name are
/// logged and left out.
///
/// Returns at once and works in the background. `callback` then runs on the main thread: twice in a row, with
/// Ready (or LaidOut) and then Saved, or else once, with NothingPacked or WriteFailed. The result that it
/// receives is valid during the call. A second run that writes the same files must wait for it.
void packImages(const PackCfg& cfg, std::function<void(const CallBackParam&)> callback);

/// Loads the pages into the engine's caches without reading their files again. The frames are registered
/// under the sheets' file names, without folders, and replace those of an earlier page with that name.
/// Returns false if the driver does not accept a page.
bool cacheParamsImages(const CallBackParam& result);

}  // namespace pkr
