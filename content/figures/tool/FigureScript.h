#pragma once

#include <string>

#include "content/Drawings.h"

namespace content {

/// Builds the skeletons that the figure script at `script` describes, with the shared motions of the file
/// `motions`, and writes them and their atlases to the folder `assets`. The single pictures are kept below
/// the folder `work`. Throws an Error that names the line if the script has a mistake.
void buildFigures(const std::string& script, const std::string& motions, Drawings* drawings,
                  const std::string& work, const std::string& assets);

}  // namespace content
