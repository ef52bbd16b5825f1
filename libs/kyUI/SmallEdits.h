// Edits with one habit each.
#pragma once

#include "kyUI/BalloonHelp.h"
#include "ui/Controls.h"

// For passwords: warns when letters are typed with Caps Lock.
class CBalloonEdit : public CEdit
{
public:
    using CEdit::CEdit;

    void SetWarning(CString title, CString text, int timeout = 10'000);
    void HideBalloon() { balloon_.DestroyWindow(); }

protected:
    void OnKeyDown(Key key) override;
    void OnChar(const CString& text) override;
    void OnKillFocus() override;

private:
    CBalloonHelp balloon_;
    CBalloonHelp::Content warning_;
    bool isShiftHeld_ = false;
};

// The text of a notice, in the notice's colors.
class CPopupEdit : public CEdit
{
public:
    bool Create(CWnd& parent, int id, const CRect& rect);
    void SetTextColor(COLORREF color) { SetColors(text_ = color, ground_); }
    void SetBkColor(COLORREF color) { SetColors(text_, ground_ = color); }

private:
    COLORREF text_;
    COLORREF ground_ = RGB(255, 255, 255);
};

// For account numbers, which bystanders shall not read: it shows its text only while it has the keyboard, and lets
// nobody copy it. GetWindowText always answers with the real text.
class CBruxMaskEdit : public CEdit
{
public:
    using CEdit::CEdit;

    enum class Mode {
        Places,       // from first to last
        BeforeHyphen, // last - first characters before the first hyphen, or at the end
    };
    void AddMaskRange(int first, int last, Mode mode);
    CString ApplyMask(CString text) const;

    // "123****-8" of "1234567-8". A text that has not more than so many characters there stays as it is.
    static CString FormatText(const CString& text, int count, char mask = '*');
    static CString MaskRange(const CString& text, int first, int last, char mask = '*');

    void SetWindowText(const CString& text) override;
    CString GetWindowText() const override { return hidden_ ? *hidden_ : CEdit::GetWindowText(); }

protected:
    void OnCreateControl(const ControlTemplate& item) override;
    void OnSetFocus() override;
    void OnKillFocus() override { SetWindowText(GetWindowText()); }

private:
    struct Range {
        int first;
        int last;
        Mode mode;
    };
    std::vector<Range> ranges_;
    std::optional<CString> hidden_; // the real text, while the masked one is shown
};
