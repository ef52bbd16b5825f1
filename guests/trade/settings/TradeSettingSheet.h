// The dialogs for the customer's trade settings and for his safety limits. Their pages work on a copy, which becomes
// his settings when he agrees.
#pragma once

#include "kyTrade/TradeSetting.h"
#include "kyTrade/TraderDialog.h"
#include "ui/Lists.h"

void EditTradeSettings(CWnd& owner);
void EditSafetyLimits(CWnd& owner);

// DoDataExchange reads and writes the copy itself.
class CTradeSettingTabBase : public CDialog
{
public:
    CTradeSettingTabBase(DialogId id, CTradePriceSetting& setting) : CDialog(id), setting_(setting) {}

    CString GetTitle() const { return CString(FindTemplate()->title); }

protected:
    struct Count {
        int most;
        TextId tooLarge;
        TextId tooSmall;
    };
    static void ExchangeFlag(CDataExchange& dx, ControlId<CButton> box, unsigned& flags, unsigned flag);
    static void ExchangeCount(CDataExchange& dx, ControlId<CEdit> edit, int& count, const Count& rule);
    // Radio buttons that stand for these values; an unknown value is the first.
    template <class T>
    static void ExchangeChoice(CDataExchange& dx, ControlId<CButton> first, T& value, std::initializer_list<T> values)
    {
        int place = static_cast<int>((std::ranges::find(values, value) - values.begin()) % std::ssize(values));
        dx(first, place);
        if (dx.IsSaving() && place >= 0) value = values.begin()[place];
    }
    void EnableWith(ControlId<CButton> box, std::initializer_list<int> controls);

    virtual void EnableRows() {} // after each click
    bool OnInitDialog() override { return false; }
    void OnCommand(CommandId id) override;
    void OnOK() final {}
    void OnCancel() final {}

    CTradePriceSetting& setting_;
};

class CTradeSettingSheet : public CTraderDialog<CDialog>
{
public:
    ~CTradeSettingSheet() override;

    void Edit(); // and saves

protected:
    CTradeSettingSheet(CWnd& owner, TextId title);

    template <class Page>
    void AddPage()
    {
        pages_.push_back(std::make_unique<Page>(setting_));
    }
    virtual void RestoreDefaults() = 0;

    bool OnInitDialog() override;
    void OnOK() override;

    CTradePriceSetting setting_;

private:
    void ShowPage(int index);
    void OnTabChosen(int tab);
    void OnRestoreDefaults();

    const CTradePriceSetting before_;
    CWnd& frame_;
    const TextId title_;
    std::vector<std::unique_ptr<CTradeSettingTabBase>> pages_;
    CTabCtrl tabs_;
    int shown_ = 0; // only this page may hold values that the copy lacks
};
