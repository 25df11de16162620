#pragma once

namespace mtp {

/// Makes the engine's labels use the reduced fonts of their merge area.
void installMergedFonts();

}  // namespace mtp
