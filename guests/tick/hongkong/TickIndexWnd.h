// A strip with one index: its name, its price and how far it has moved. A button opens a menu of all that there are:
// the indices, the nearest futures on them, and those that belong to the page's stock.
#pragma once

#include "RvProxy/RvTypes.h"
#include "kyUI/Buttons.h"
#include "tick/views/TickChildWnd.h"

class CTickIndexWnd : public CTickChildWnd
{
public:
    static constexpr ControlId<CKYIconButton> kMenu{8998};

    explicit CTickIndexWnd(int first = 0);
    ~CTickIndexWnd() override;

    const std::vector<SymbolInfo>& GetChoices() const { return choices_; } // in the order of the menu
    const CStockKey* GetChosen() const { return key_.get(); }              // null: there are none
    void Choose(int place);

    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnDataReload() override;
    void OnColorSetChanged() override;
    bool IsOwnerReady() const override { return true; }
    CTickPaneWnd* GetEnclosingTickPane() const override; // the page below it

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize size) override;
    void OnPaintDraw(CDC& dc) override;

private:
    int OnNotify(const RvNotify& notify);
    bool IsChosen(int place) const { return place == GetShownPlace(); }
    int GetShownPlace() const;
    void ShowMenu();

    std::vector<SymbolInfo> choices_;
    std::unique_ptr<CStockKey> key_;
    CKYIconButton button_;
    int chosen_;
    CString stock_; // whose choices they are
};

class CTickStockIndexWnd : public CTickIndexWnd
{
public:
    CTickStockIndexWnd() : CTickIndexWnd(0) {}
};

class CTickIndustryWnd : public CTickIndexWnd
{
public:
    CTickIndustryWnd() : CTickIndexWnd(19) {}
};
