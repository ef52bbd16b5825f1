// The strip above a company's page. It holds the symbol with its key and the list that it came from, and carries out
// the commands that are about them.
#pragma once

#include "core/Color.h"
#include "kyStock/StockKey.h"
#include "ui/Wnd.h"

class CModeFontSet;

// "symbol|list", as links carry them.
struct ListedSymbol {
    CString id;
    CString list; // "type,id", or the id of a watch list

    static ListedSymbol Parse(const CString& text);                      // whatever follows a ";" is dropped
    static std::optional<ListedSymbol> FromContext(const CString& link); // those of the page that it was opened from
    CString ToText() const;
};

class CBaseAttrWnd : public CWnd
{
public:
    explicit CBaseAttrWnd(const CModeFontSet& fonts);
    bool Create(CWnd& parent);
    void LayOutAbove(CWnd& page); // both fill the parent

    const ListedSymbol& GetSymbol() const { return symbol_; }
    void SetSymbol(ListedSymbol symbol);
    void Subscribe(bool subscribes);
    CStockKey* GetStockKey() const { return key_.get(); } // null without a subscription, or for an unknown symbol
    bool OnRvNotify(const RvNotify& notify);              // true: the symbol has only now become known

    enum class Ends { Stop, Wrap };
    CString GetNeighbour(int step, Ends ends) const; // empty: there is none
    bool HandleCodeInput(const CString& code);
    bool IsBasicAnalysisSupported();

    struct Item {
        CString text;
        COLORREF color;
        COLORREF ground;
        CRect rect;
    };
    std::vector<Item> LayoutItems() const; // the name first; none without a key
    CString GetText() const;

protected:
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnMouseMove(Keys, CPoint at) override { SetHover(IsOnName(at)); }
    void OnMouseLeave() override { SetHover(false); }
    void OnLButtonDown(Keys, CPoint at) override;
    void OnContextMenu(CPoint onScreen) override;

private:
    bool IsOnName(CPoint at) const;
    void SetHover(bool hover);
    bool HasKey() const { return key_ != nullptr; }
    void AddToSymbolList();
    void ShowInOwnPage(int linkType);

    const CModeFontSet& fonts_;
    ListedSymbol symbol_;
    std::shared_ptr<CStockKey> key_;
    bool subscribes_ = true;
    bool hover_ = false;
};
