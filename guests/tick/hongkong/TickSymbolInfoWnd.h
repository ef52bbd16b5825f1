// What the market writes about a Hong Kong stock: the beginnings of its numbered pages, two lines of each.
#pragma once

#include "tick/hongkong/HKModule.h"

class CTickSymbolInfoWnd : public CTickNoToolChildWnd
{
public:
    const std::vector<CString>& GetLines() const { return lines_; } // none while a page is missing

    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnDataReload() override;
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;

protected:
    void OnPaintDraw(CDC& dc) override;

private:
    std::vector<CString> lines_;
};
