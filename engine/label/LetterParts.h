#pragma once

struct FT_FaceRec_;
struct hb_face_t;

namespace engine {

/// Returns true if every letter of a TrueType or OpenType font consists of a reasonable number of parts. A
/// part can be a letter itself, so that some hundred bytes can describe one that takes hours to draw. Returns
/// false if the file is no such font.
bool hasReasonableLetters(hb_face_t* font);

/// Returns true if FreeType finds a reasonable number of parts in a letter. It repairs damaged fonts, so it
/// can find more of them than the function above. Must be called before the letter is loaded; loads others.
bool isReasonableLetter(FT_FaceRec_* font, unsigned glyph);

}  // namespace engine
