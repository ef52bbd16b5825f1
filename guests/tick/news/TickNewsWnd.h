// The headlines about the symbol, of a month: those that the providers list, and the symbol's own news, which reach
// further back.
#pragma once

#include "news/list/HeadlineView.h"
#include "news/store/NewsCage.h"
#include "tick/views/TickChildWnd.h"

class CTickNewsWnd : public CTickChildWnd
{
public:
    CTickNewsWnd();
    ~CTickNewsWnd() override;

    const CHeadlineRowList& GetRows() const { return headlines_.GetRows(); }
    CHeadlineView& GetHeadlineView() { return headlines_; }

    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnPaneActivate(bool) override { Load(); }
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;
    void OnDataReload() override;
    void OnSettingsChanged() override;

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { headlines_.MoveWindow(GetClientRect()); }
    void OnKeyDown(Key key) override { headlines_.OnKeyDown(key); }

private:
    void Load();
    void Refresh();

    std::shared_ptr<CNewsCage> cage_; // while it has a window
    CString symbol_;
    int newest_ = 0; // the date of the last headline, or of the quote
    CHeadlineView headlines_;
};
