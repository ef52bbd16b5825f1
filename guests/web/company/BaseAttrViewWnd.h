// "module://7?2330.TW|list": the basic analysis that the market data bring for a symbol, under its quote.
#pragma once

#include "web/company/BaseAttrWnd.h"
#include "web/html/BrowserViewWnd.h"

// The analysis alone. It comes from outside, so it runs no script and takes no keys.
class CBaseAttrHtmlWnd : public CBrowserViewWnd
{
public:
    CBaseAttrHtmlWnd() { GetHtmlCtrl().SetNoFocus(true); }

    // Again whenever the key tells of new data. Without a key: the notice that there is no analysis.
    void Reload(const CStockKey* key);

protected:
    void ApplyStyle() override;

private:
    std::optional<CString> body_;
};

class CBaseAttrViewWnd : public CBaseAttrHtmlWnd
{
public:
    CBaseAttrViewWnd();
    ~CBaseAttrViewWnd() override;

    CBaseAttrWnd& GetStrip() { return strip_; }

    void InitialUpdate() override;
    void OnShowStateChanged(bool shown) override;
    CString GetSymbolText() const override { return strip_.GetSymbol().id; }
    CString GetSymbolListText() const override { return strip_.GetSymbol().list; }
    bool CanAcceptSymbol(const CString&) const override { return true; }
    bool HandleCodeInput(const CString& code) override { return strip_.HandleCodeInput(code); }

protected:
    std::vector<CCmdTarget*> GetSubTargets() override { return {&strip_}; }
    bool OnCreate() override { return CBaseAttrHtmlWnd::OnCreate() && strip_.Create(*this); }
    void OnDestroy() override;
    void Layout() override { strip_.LayOutAbove(GetHtmlCtrl()); }
    CString GetTextAbove() override { return strip_.GetText(); }

private:
    bool SetSymbol(const CString& symbol);
    CString GetNeighbour(int step) const { return strip_.GetNeighbour(step, CBaseAttrWnd::Ends::Stop); }
    int OnRvDataNotify(const RvNotify& notify);
    void OnReload();
    void ShowAnalysis();

    CBaseAttrWnd strip_{GetFonts()};
};
