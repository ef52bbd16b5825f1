// The small bar with a symbol box that a pane lays over the place where it shows its symbol, in its own font and
// colours. The owner hears NC_EXECUTE of cmd::SymbolBarBox, and reads the text.
#pragma once

#include "symbols/SymbolComboBox.h"
#include "ui/Frame.h"

// To the owner: the time of ShowBarLater is up. He gives the bar its text and place, and shows it.
inline constexpr Message<void()> WM_SYMBOLBARDUE{0x667};
// To the owner: neither the mouse nor the keyboard are in the bar any more. He hides it.
inline constexpr Message<void()> WM_SYMBOLBARLEFT{0x668};

class CKYSymbolEditToolBar : public CControlBar
{
public:
    CKYSymbolEditToolBar();
    ~CKYSymbolEditToolBar() override;

    // Visible, and as large as its box; the box fills whatever size the bar is given later.
    bool Create(CWnd& parent, int id, int boxWidth);
    CKYSymbolEditComboBox& GetBox() { return box_; } // to say what it offers, and when it executes

    void SetEditText(const CString& text) { box_.SetWindowText(text); }
    CString GetEditText() const { return box_.GetWindowText(); }

    void SetColors(COLORREF background, COLORREF text) { box_.SetColors(text, background, text); }
    // Both in the font of SetFont.
    int GetComboHeight() const { return box_.GetBestHeight(); }
    int GetTextWidth(const CString& text) const { return box_.GetWidthFor(text); }

    enum class Keyboard { Leave, Take };
    void ShowBar(Keyboard keyboard);
    void ShowBarLater(); // the time runs from the first call
    void HideBar();      // and it is not shown later either

    CSize CalcFixedLayout(bool) const override { return {box_.GetClientRect().Width(), GetComboHeight()}; }

protected:
    void OnSize(CSize size) override { box_.MoveWindow({0, 0, size.cx, size.cy}); }

private:
    void TellDue();
    void Watch();

    CKYSymbolEditComboBox box_;
    CTimer delay_{this, &CKYSymbolEditToolBar::TellDue};
    CTimer watch_{this, &CKYSymbolEditToolBar::Watch};
};
