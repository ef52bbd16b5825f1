// "module://2?TSE.TW": the numbered page of a symbol. The market data bring a template of HTML, and keep the values of
// its elements "sp001", "sp002" ... up to date. Nothing here waits: what is missing is shown when it comes.
#pragma once

#include "kyStock/StockKey.h"
#include "kyUI/HtmlExternal.h"
#include "web/html/BrowserViewWnd.h"

struct FixPageDefinition {
    int page = -1;
    int templateSet = -1; // among the information sets
    int columns = -1;
    int rows = -1;
};
std::optional<FixPageDefinition> ParsePageDefinition(const CStockKey& key); // of its first page

// The symbol of such a view, whose key it holds while it is seen.
class CTextViewWnd : public CBrowserViewWnd
{
public:
    CTextViewWnd();

    void InitialUpdate() override;
    void OnShowStateChanged(bool shown) override;

protected:
    virtual void Refresh() = 0; // the key, its page or a template is new
    void SetSymbol(const CString& symbol);
    const CString& GetSymbol() const { return symbol_; }
    const CStockKey* GetStockKey() const { return key_.get(); } // null for a symbol that is not known
    void OnDestroy() override;

private:
    void Subscribe();
    void OnReload();
    int OnRvNotify(const RvNotify& notify);

    CString symbol_;
    std::shared_ptr<CStockKey> key_;
    bool isShown_ = true;
};

class CFixViewWnd : public CTextViewWnd
{
public:
    CFixViewWnd() { GetHtmlCtrl().SetNoFocus(true); }

protected:
    void Refresh() override;
    void ApplyStyle() override;

private:
    void LoadHtml(const CString& html);
    void FillFields(const FixPage& page);

    CString body_;
    std::vector<FixPage::Field> fields_; // as they stand in the page
};

// Its template has scripts, which may open links.
class CFixViewExWnd : public CFixViewWnd, public CHtmlExternal
{
public:
    CFixViewExWnd() { GetHtmlCtrl().SetHtmlExternal(this); }

private:
    bool IsActivePane() override { return IsInActiveChild(); }
    void ClearHtmlData(Text first, Text second, Text third) override;
    void OpenLinkByFlag(Text symbol, Text) override;
    void OpenTypedLink62(Text address) override;
    bool OpenInBrowser(Text address) override;
};
