/*
 * Decides whether keys belong to a box or may serve as commands and symbols. TakesText judges the
 * window with the focus, and the other tests build on it. BeginSymbol hands text to the frame's
 * symbol input only once BeginsSymbol has agreed.
 */
#include "pages/Editing.h"

#include "frame/MainFrame.h"
#include "kyUI/HtmlCtrl.h"

namespace
{
// Without a focus each cast yields null, and the answer is false.
bool TakesText(CWnd* focus)
{
    const auto* const page = dynamic_cast<CKYHtmlCtrl*>(focus);
    const auto* const box = dynamic_cast<CComboBox*>(focus);
    return (page && page->TakesText()) || (box && box->TakesText()) || dynamic_cast<CEdit*>(focus);
}
} // namespace

bool IsEditing() { return TakesText(GetFocus()) || dynamic_cast<CComboBox*>(GetFocus()); }

bool IsTyping(const Msg& msg)
{
    constexpr int kF1 = VK_F1, kF12 = VK_F1 + 11;
    constexpr int kEditing[] = {'A', 'C', 'V', 'X', 'Y', 'Z'}; // with Ctrl
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed) return TakesText(GetFocus());
    const Key& key = std::get<Key>(*pressed);
    const bool isFunctionKey = key.code >= kF1 && key.code <= kF12;
    // Ctrl+V still counts as typing, Ctrl+N does not.
    const bool isCommand = key.held.control && std::ranges::count(kEditing, key.code) == 0;
    return IsEditing() && !isFunctionKey && !isCommand;
}

// A blank ticks rows and presses buttons.
bool BeginsSymbol(const CString& typed)
{
    constexpr unsigned char kDelete = 0x7F;
    // Without the cast, a letter such as 0xE9 would be negative where char is signed, and would
    // fail the comparison.
    const bool isPrinted =
        !typed.empty() && static_cast<unsigned char>(typed.front()) > ' ' && typed.front() != kDelete;
    return isPrinted && !TakesText(GetFocus());
}

bool BeginSymbol(CMainFrame& frame, const CString& typed)
{
    return BeginsSymbol(typed) && frame.GetSymbolInput().StartSymbolInputText(typed);
}

bool BeginSymbol(CMainFrame* frame, const Msg& msg)
{
    const auto* const typed = msg.Get(WM_CHAR);
    return frame && typed && BeginSymbol(*frame, std::get<CString>(*typed));
}
