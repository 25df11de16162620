/*
 * Gives alignments whose numbers, 0 to 2, TextLayout halves into shares of free space.
 */
#pragma once

namespace engine {

enum class TextHAlignment { Left, Center, Right };
enum class TextVAlignment { Top, Center, Bottom };

}  // namespace engine
