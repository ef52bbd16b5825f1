// What the customer types into the symbol boxes of a main window, or simply onto a page: a symbol, the number of a
// page, or a code.
#pragma once

#include "core/Text.h"
#include "ui/CmdTarget.h"

#include <memory>

class CChildViewWnd;
class CKYToolBar;
class CMainFrame;
class CSymbolComboBox;

// The two pages that show all about one symbol.
enum class SymbolPage { Trend, Analysis };

class CSymbolInput : public CCmdTarget
{
public:
    explicit CSymbolInput(CMainFrame& frame);
    ~CSymbolInput() override;

    // The customer began to type on a page: he goes on in the symbol box, behind this text. Where no bar shows one, a
    // box lies over the page's corner for as long as he types.
    void StartSymbolInputText(const CString& text);
    // The symbol that the active pane shows now. No box comes up for it, and what he is typing stays. Windows that
    // order may take it too.
    void ShowSymbol(const CString& symbol);
    CString GetSymbolText() const; // as it stands in the box, trimmed
    // The box that he types in, or else the first that he sees; null when there is none.
    CSymbolComboBox* FindSymbolEdit() const;

    // --- False: it has led nowhere. Those that ask him may find the main window gone afterwards.
    bool ProcessSymbolInput(const CString& text);
    std::optional<CString> ResolveSymbolInput(const CString& text); // asks him when it names no single symbol
    bool SetSymbolOnPage(const CString& symbol);
    bool HasSymbolPage(SymbolPage page, const CString& symbol) const;
    bool OpenSymbolPage(const CString& symbol, SymbolPage page);

    // --- What the bars hear of their boxes.
    void TakeText(CSymbolComboBox& box);
    void OnBoxLeft(const CSymbolComboBox& box);

    CommandFace GetCommandFace(CommandId id) override;

private:
    std::vector<CSymbolComboBox*> GetBoxes() const;
    CSymbolComboBox* ShowCommandBar();
    CChildViewWnd* GetContent() const;
    bool HasContent() const { return GetContent() != nullptr; }

    void TakeTypedSymbol();
    void SearchSymbol();
    void OpenTypedSymbol(SymbolPage page);
    bool TakeSymbol(const CString& symbol);
    void HandOverSymbol(const CString& symbol);
    CString AddListContext(const CString& symbol) const;

    bool HandlePageNumberInput(const CString& text);
    bool RunCommandInput(const CString& text);

    CMainFrame& frame_;
    const std::unique_ptr<CKYToolBar> commandBar_; // has its window from the first time that it is needed
    CString lastText_;
};
