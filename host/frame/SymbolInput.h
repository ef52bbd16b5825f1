// What the customer types into the symbol boxes of a main window, or simply onto a page: a symbol, the number of a
// page, or a code.
#pragma once

#include "core/Text.h"
#include "ui/CmdTarget.h"
#include "ui/Wnd.h"

#include <memory>

class CChildViewWnd;
class CKYToolBar;
class CListID;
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
    bool StartSymbolInputText(const CString& text); // false: nothing takes it
    // The customer has come to this symbol. No box comes up for it, and what he is typing stays. Windows that order may
    // take it too.
    void ShowSymbol(const CString& symbol);
    void Follow();           // the page in front may have gone to another symbol, or be another one
    CString GetSymbol();     // that he works with: of the page in front, or else the last one
    CString GetSymbolText(); // as it stands in the box, trimmed
    // The box that he types in, or else the first that he sees; null when there is none.
    CSymbolComboBox* FindSymbolEdit() const;

    // --- False: it has led nowhere. Those that ask him may find the main window gone afterwards.
    bool ProcessSymbolInput(const CString& text);
    std::optional<CString> ResolveSymbolInput(const CString& text); // asks him when it names no single symbol
    bool SetSymbolOnPage(const CString& symbol);
    bool SetListOnPage(const CListID& list);
    bool OpenSymbol(const CString& symbol); // on the page in front, or else on its own
    bool HasSymbolPage(SymbolPage page, const CString& symbol) const;
    bool OpenSymbolPage(const CString& symbol, SymbolPage page);

    // --- What the bars hear of their boxes.
    void TakeText(CSymbolComboBox& box);
    void OnBoxLeft(const CSymbolComboBox& box);

    CommandFace GetCommandFace(CommandId id) override;

private:
    // What was to be seen at the last look.
    struct Shown {
        HWND content;
        CString symbol;
        friend bool operator==(const Shown&, const Shown&) = default;
    };
    Shown LookAtPage() const;
    void KeepSymbol(const CString& symbol);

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
    Shown shown_;
    CString symbol_;
    CString lastText_; // in the boxes, where it may be no symbol
};
