#include "frame/SymbolInput.h"

#include "frame/MainFrame.h"
#include "resources/Commands.h"

CSymbolInput::CSymbolInput(CMainFrame& frame) : frame_(frame) {}

CSymbolInput::~CSymbolInput() = default;

void CSymbolInput::StartSymbolInputText(const CString& text)
{
    CWnd* const box = FindSymbolEdit();
    if (!box) return;
    box->SetFocus();
    box->SetWindowText(text);
}

void CSymbolInput::ShowSymbol(const CString& symbol)
{
    if (CWnd* const box = FindSymbolEdit()) box->SetWindowText(symbol);
}

CString CSymbolInput::GetSymbolText() const
{
    const CWnd* const box = FindSymbolEdit();
    return box ? Trim(box->GetWindowText()) : CString();
}

CWnd* CSymbolInput::FindSymbolEdit() const
{
    for (const CControlBar* const bar : frame_.GetBars()) {
        CWnd* const box = bar->GetDlgItem(cmd::SymbolBox.value);
        if (box && box->IsWindowVisible()) return box;
    }
    return nullptr;
}
