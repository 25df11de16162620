/*
 * Replaces letters with contextual glyphs in passes over one array. reshape() decodes the text,
 * sets the vowel marks aside by array index, and lets addLetter() settle each letter's form
 * together with that of the letter before it. joinLigatures() then replaces matching runs, and
 * draw() gives the code point of each entry while the marks are put back between them. The marks
 * rely on stable indexes, so joinLigatures() blanks entries instead of erasing them.
 */
#include "engine_ext/localization/CArabicReshaper.h"

#include <algorithm>
#include <map>

#include "engine/base/Utf8.h"
#include "engine_ext/localization/CArabicLigatures.h"

namespace {

constexpr char32_t tatweel = 0x0640;
constexpr char32_t zeroWidthNonJoiner = 0x200C;
constexpr char32_t zeroWidthJoiner = 0x200D;

bool isJoiner(char32_t c) {
    return c == zeroWidthJoiner || c == zeroWidthNonJoiner;
}

// Both ends of a range count. 0x06DC is a mark, for example, but 0x06DD is not, as it falls
// between the range that ends at 0x06DC and the one that starts at 0x06DF.
bool isHarakah(char32_t c) {
    static constexpr std::pair<char32_t, char32_t> ranges[] = {
        {0x0610, 0x061A}, {0x064B, 0x065F}, {0x0670, 0x0670}, {0x06D6, 0x06DC},
        {0x06DF, 0x06E8}, {0x06EA, 0x06ED}, {0x08D4, 0x08FF},
    };
    return std::any_of(std::begin(ranges), std::end(ranges),
                       [c](const auto& range) { return c >= range.first && c <= range.second; });
}

}  // namespace

CArabicReshaper::CArabicReshaper(const CReshaperConfig& config)
    : config_(config), letters_(&CArabicLetters::getArabicLetter()) {
    // Stores pointers into the array behind getAll(), which must therefore outlive the reshaper.
    // The order is that of getAll(), not of the configuration, and a configured name without a
    // ligature has no effect.
    for (const Ligature& ligature : CArabicLigatures::getAll()) {
        if (std::find(config_.ligatures.begin(), config_.ligatures.end(), ligature.name) !=
            config_.ligatures.end())
            ligatures_.push_back(&ligature);
    }
}

void CArabicReshaper::setLanguage(const std::string& language) {
    letters_ =
        language == "ARABICV2" ? &CArabicLetters::getArabicV2Letter() : &CArabicLetters::getArabicLetter();
}

std::string CArabicReshaper::reshape(const std::string& text) const {
    std::u32string characters;
    if (!engine::utf8ToUtf32(text, &characters))
        return text;

    std::vector<Letter> letters;
    // The vowel marks, keyed by the index of the letter that they follow; -1 means before the first letter.
    std::map<int, std::u32string> harakat;
    for (const char32_t c : characters) {
        if (isHarakah(c)) {
            // A joiner between a letter and its mark does not part them.
            int last = static_cast<int>(letters.size()) - 1;
            // With one letter and a joiner in the array, a mark belongs to index 0. Index 1 would
            // be wrong, because the next letter takes that place once the joiner is erased.
            while (last >= 0 && isJoiner(letters[static_cast<size_t>(last)].character))
                --last;
            // Marks are drawn after the entry they are keyed by, so the previous index puts them
            // before their own letter: a mark on letter 1 gets key 0. Inserting at the front
            // reverses several marks on one letter.
            if (config_.shiftHarakatPosition)
                harakat[last - 1].insert(0, 1, c);
            else
                harakat[last] += c;
        } else if ((c == tatweel && config_.deleteTatweel) || (c == zeroWidthJoiner && !config_.supportZwj)) {
            continue;
        } else {
            const bool followsJoiner = !letters.empty() && letters.back().character == zeroWidthJoiner;
            addLetter(c, &letters);
            // The joiner is no longer needed once the next letter has been added.
            if (followsJoiner) {
                letters.erase(letters.end() - 2);
                letters.back().followsJoiner = true;
            }
        }
    }
    // A joiner at the end has no next letter to remove it, but any effect on the form of the
    // letter before it remains.
    if (!letters.empty() && letters.back().character == zeroWidthJoiner)
        letters.pop_back();
    if (config_.supportLigatures)
        joinLigatures(&letters);

    std::u32string drawn;
    const auto addHarakat = [&](int place) {
        const auto found = harakat.find(place);
        if (found != harakat.end() && !config_.deleteHarakat)
            drawn += found->second;
    };
    addHarakat(-1);
    for (size_t i = 0; i < letters.size(); ++i) {
        if (const char32_t character = draw(letters[i]))
            drawn += character;
        addHarakat(static_cast<int>(i));
    }
    std::string result;
    engine::utf32ToUtf8(drawn, &result);
    return result;
}

// Forms are settled one letter late. A new letter starts as Isolated or Final, and the next one
// may turn that into Initial or Medial. Three letters that join on both sides thus end as Initial,
// Medial, Final. A character outside the table is Unchanged and breaks the chain.
void CArabicReshaper::addLetter(char32_t character, std::vector<Letter>* letters) const {
    if (!letters_->contains(character)) {
        letters->push_back({character, Form::Unchanged});
        return;
    }
    Letter* const previous = letters->empty() ? nullptr : &letters->back();
    const bool joins = previous && previous->form != Form::Unchanged &&
                       CArabicLetters::isConnectsWithLetterBefore(character, *letters_) &&
                       CArabicLetters::isConnectsWithLetterAfter(previous->character, *letters_) &&
                       (previous->form != Form::Final ||
                        CArabicLetters::isConnectsWithLettersBeforeAndAfter(previous->character, *letters_));
    // This must come before push_back(), which may reallocate the array and leave `previous`
    // dangling.
    if (joins)
        previous->form = previous->form == Form::Isolated ? Form::Initial : Form::Medial;
    letters->push_back({character, joins ? Form::Final : Form::Isolated});
}

const Ligature* CArabicReshaper::findLigature(const std::vector<Letter>& letters, size_t place,
                                              size_t* length) const {
    const Ligature* longest = nullptr;
    *length = 0;
    for (const Ligature* ligature : ligatures_) {
        for (const std::u32string_view match : {ligature->match, ligature->otherMatch}) {
            // Only a strictly longer match replaces the current one, so the first of equal length
            // wins and empty spellings are skipped. The subtraction cannot wrap, since `place` is
            // a valid index.
            if (match.size() <= *length || match.size() > letters.size() - place)
                continue;
            const auto first = letters.begin() + static_cast<ptrdiff_t>(place);
            const auto end = first + static_cast<ptrdiff_t>(match.size());
            // A joiner asks for two joined letters in place of their ligature.
            if (std::equal(first, end, match.begin(),
                           [](const Letter& letter, char32_t c) { return letter.character == c; }) &&
                std::none_of(first + 1, end, [](const Letter& letter) { return letter.followsJoiner; })) {
                longest = ligature;
                *length = match.size();
            }
        }
    }
    return longest;
}

void CArabicReshaper::joinLigatures(std::vector<Letter>* letters) const {
    size_t length = 0;
    for (size_t first = 0; first < letters->size(); first += std::max<size_t>(length, 1)) {
        const Ligature* const ligature = findLigature(*letters, first, &length);
        if (!ligature)
            continue;
        const auto isOpen = [](Form form, Form end) { return form == end || form == Form::Isolated; };
        // The outer letters decide the ligature's form. If the first is Medial and the last is
        // Final, something joins before it but nothing after, so the final form is used.
        const bool opens = isOpen((*letters)[first].form, Form::Initial);
        const bool closes = isOpen((*letters)[first + length - 1].form, Form::Final);
        const ArabicLetterReplacement& forms = ligature->forms;
        const char32_t character =
            opens ? (closes ? forms.isolated : forms.initial) : (closes ? forms.final : forms.medial);
        // Without a glyph for this form, the letters keep their own forms.
        if (!character)
            continue;
        // The glyph takes the first entry and the others become 0, which draws nothing. The array
        // keeps its length, so the marks' keys still fit.
        std::fill_n(letters->begin() + static_cast<ptrdiff_t>(first), length, Letter{0, Form::Unchanged});
        (*letters)[first].character = character;
    }
}

char32_t CArabicReshaper::draw(const Letter& letter) const {
    if (letter.form == Form::Unchanged ||
        (letter.form == Form::Isolated && config_.useUnshapedInsteadOfIsolated))
        return letter.character;
    // Any form but Unchanged comes from addLetter(), which has found the character in this table,
    // so at() succeeds.
    const ArabicLetterReplacement& forms = letters_->at(letter.character);
    switch (letter.form) {
        case Form::Initial:
            return forms.initial;
        case Form::Medial:
            return forms.medial;
        case Form::Final:
            return forms.final;
        default:
            return forms.isolated;
    }
}
