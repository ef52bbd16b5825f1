#include "kyUI/SmallEdits.h"

#include "ui/Edits.h"

namespace
{
const RuntimeClass<CPopupEdit> record;

bool BeginsCharacter(char byte) { return (byte & 0xC0) != 0x80; }

int CountCharacters(std::string_view text) { return static_cast<int>(std::ranges::count_if(text, BeginsCharacter)); }
} // namespace

void CBalloonEdit::SetWarning(CString title, CString text, int timeout)
{
    warning_ = {.title = std::move(title), .text = std::move(text), .timeout = timeout};
}

void CBalloonEdit::OnKeyDown(Key key)
{
    isShiftHeld_ = key.held.shift;
    CEdit::OnKeyDown(key);
}

void CBalloonEdit::OnChar(const CString& text)
{
    if (IsTypedWithCapsLock(text, isShiftHeld_)) balloon_.Create(*this, {12, GetClientRect().bottom}, warning_);
    else if (MakeUpper(text) != MakeLower(text)) HideBalloon();
    CEdit::OnChar(text);
}

void CBalloonEdit::OnKillFocus()
{
    HideBalloon();
    CEdit::OnKillFocus();
}

bool CPopupEdit::Create(CWnd& parent, int id, const CRect& rect)
{
    const ControlStyle style{.noTabStop = true, .lines = true, .readOnly = true};
    if (!CEdit::Create(parent, {.kind = ControlKind::Edit, .id = id, .rect = rect, .style = style})) return false;
    SetColors(text_, ground_);
    return true;
}

CString CBruxMaskEdit::MaskRange(const CString& text, int first, int last, char mask)
{
    if (first < 0) return text;
    CString masked;
    int place = -1;
    for (const char byte : text) {
        if (BeginsCharacter(byte)) ++place;
        if (place < first || place > last) masked += byte;
        else if (BeginsCharacter(byte)) masked += mask;
    }
    return masked;
}

CString CBruxMaskEdit::FormatText(const CString& text, int count, char mask)
{
    const int hyphen = Find(text, "-");
    const int end = CountCharacters(hyphen > 0 ? Left(text, hyphen) : text);
    return count < CountCharacters(text) ? MaskRange(text, end - count, end - 1, mask) : text;
}

void CBruxMaskEdit::AddMaskRange(int first, int last, Mode mode)
{
    ranges_.push_back({first, last, mode});
    SetWindowText(GetWindowText());
}

CString CBruxMaskEdit::ApplyMask(CString text) const
{
    for (const auto& [first, last, mode] : ranges_)
        text = mode == Mode::Places ? MaskRange(text, first, last) : FormatText(text, last - first);
    return text;
}

void CBruxMaskEdit::OnCreateControl(const ControlTemplate& item)
{
    hidden_ = CString(item.text);
    CEdit::OnCreateControl(item);
    ForbidCopying(*this);
}

void CBruxMaskEdit::SetWindowText(const CString& text)
{
    hidden_ = HasFocus() ? std::nullopt : std::optional(text);
    CEdit::SetWindowText(hidden_ ? ApplyMask(text) : text);
}

void CBruxMaskEdit::OnSetFocus() { SetWindowText(GetWindowText()); }
