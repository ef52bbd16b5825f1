// A company's profile from the HTML server, under its quote. Its link is the https address with the scheme "http-F10",
// and with a list behind the symbol: "...?b=2330.TW|1,A&c=2", or "...@symbolid=2330.TW|1,A&@funcid=2".
#pragma once

#include "web/company/BaseAttrWnd.h"
#include "web/html/HtmlViewWnd.h"

struct ProfileLink {
    CString before; // from "://" up to the symbol
    ListedSymbol symbol;
    CString after;

    static ProfileLink Parse(const CString& text); // of any scheme
    CString ToHttpsUrl() const { return "https" + before + symbol.id + after; }
    CString ToF10Link() const { return "http-F10" + before + symbol.ToText() + after; }
};

class CF10ProfileView : public CHtmlViewWnd
{
public:
    CF10ProfileView();
    ~CF10ProfileView() override;

    CBaseAttrWnd& GetStrip() { return strip_; }
    // The page that he reads, or the first one where that is not for such a symbol. Within another view there is no
    // strip, and its host calls this.
    bool OpenSymbol(const CString& symbol) override;

    void InitialUpdate() override;
    bool StaysFor(const CPageLink& link) const override;
    void OnShowStateChanged(bool shown) override { strip_.Subscribe(shown); }
    CString GetSymbolText() const override { return strip_.GetSymbol().id; }
    CString GetSymbolListText() const override { return strip_.GetSymbol().list; }
    bool CanAcceptSymbol(const CString&) const override { return true; }
    bool AcceptsSymbolInput() const override { return true; }
    bool HandleCodeInput(const CString& code) override { return strip_.HandleCodeInput(code); }
    void SetPageContext(Text area, Text symbol, Text mode) override;

protected:
    std::vector<CCmdTarget*> GetSubTargets() override { return {&strip_}; }
    bool OnCreate() override { return CHtmlViewWnd::OnCreate() && strip_.Create(*this); }
    void OnDestroy() override;
    void Layout() override;
    CString GetTextAbove() override { return strip_.GetText(); }
    bool IsAlwaysStyled() const override { return true; }
    bool HidesWhileLoading() const override { return !GetDocument(); }
    CString ToDocumentLink(const CString& address) const override;
    int OnRvNotify(const RvNotify& notify) override;
    void OnKysNews(const KYSNotify& notify) override;
    void OnBeforeNavigate(Text address) override;
    void OnDocumentComplete(Text address) override;

private:
    void LoadProfile(ProfileLink link);
    void LoadAgain();
    void StepSymbol(int step) { OpenSymbol(strip_.GetNeighbour(step, CBaseAttrWnd::Ends::Wrap)); }
    bool HasList() const { return !GetSymbolListText().empty(); }
    void ShowTitle();

    CBaseAttrWnd strip_{GetFonts()};
};
