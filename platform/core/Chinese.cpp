/*
 * Turns traditional characters into simplified ones by a table that ICU fills once, at the first
 * call. Both public functions go through Simplify and differ only in the characters they keep.
 */
#include "core/Chinese.h"

#include <unicode/translit.h>

#include <memory>

namespace
{
constexpr char16_t kFirst = 0x4E00, kLast = 0x9FFF; // the characters that both scripts share

// One look for each character: the converter itself is too slow for all names of a market.
icu::UnicodeString MakeForms()
{
    icu::UnicodeString forms;
    // Entry n is the form of character kFirst + n. Without a converter the characters stand for
    // themselves, and texts stay unchanged.
    for (char16_t each = kFirst; each <= kLast; ++each)
        forms.append(each);
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::Transliterator> converter(
        icu::Transliterator::createInstance("Hant-Hans", UTRANS_FORWARD, status));
    if (converter) converter->transliterate(forms);
    return forms;
}

CString Simplify(std::string_view text, std::u16string_view kept)
{
    static const icu::UnicodeString forms = MakeForms();
    icu::UnicodeString characters = icu::UnicodeString::fromUTF8({text.data(), static_cast<int>(text.size())});
    for (int place = 0; place < characters.length(); ++place) {
        const char16_t each = characters[place];
        // For example, U+5F8C is looked up at 0x5F8C - 0x4E00 = 4492. Characters outside the range
        // stay.
        if (each >= kFirst && each <= kLast && kept.find(each) == kept.npos)
            characters.setCharAt(place, forms[each - kFirst]);
    }
    CString simplified;
    return characters.toUTF8String(simplified);
}
} // namespace

CString ToSimplified(std::string_view text) { return Simplify(text, {}); }
CString ToOwnScript(std::string_view text) { return Simplify(text, u"後於"); }
