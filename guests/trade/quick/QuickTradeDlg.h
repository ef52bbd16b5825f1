// The frame of a quick-trade window. There may be twelve of a version, each with settings and a place of its own.
#pragma once

#include "kyTrade/TradeMessages.h"
#include "kyUI/CaptionDlg.h"
#include "trade/quick/QuickTradeWnd.h"
#include "trade/quick/SettingsStore.h"
#include "ui/OrdersByKeys.h"

class CMainFrame;

class CQuickTradeDlg : public COwnerDrawCaptionDlg, public IOrdersByKeys
{
public:
    ~CQuickTradeDlg() override;
    CQuickTradeWnd& GetWindow() { return *window_; }

protected:
    CQuickTradeDlg(DialogId id, std::unique_ptr<CQuickTradeWnd> window, CQuickSettings& store, const char* helpKey);

    bool OnInitDialog() override;
    void OnOK() override {}
    void OnCancel() override; // Escape, the caption's button and the system
    void OnDestroy() override;
    void OnSize(CSize size) override;
    void OnActivate(bool isActive) override;
    bool PreTranslateMessage(const Msg& msg) override;

    virtual CSize GetBaseSize(int font) const = 0; // without the panels beside the ladder
    virtual CString GetHelpText() const;           // where the brokerage has none

private:
    bool OnOpening(int slot);
    void PlaceOverFrame();
    bool OnOrder(OrderWish wish, const COrder& order);
    void OnDealChanged();
    void OnSettingsChanged();
    void OnSharedSettings(const CQTModeData& settings);
    void AdjustSize();
    void ShowTitle();
    void ShowHelp();
    void TogglePin();
    void Store(bool isShown);
    // One click orders what it shows at the next start.
    void StoreMeanwhile(bool& /*isStored*/) { Store(true); }

    CQuickSettings& store_;
    const char* const helpKey_;
    const std::unique_ptr<CQuickTradeWnd> window_;
    CKYIconButton* pin_ = nullptr;
    CString file_;  // of the customer whose settings these are
    int slot_ = -1; // none before it is opened
    CString look_;  // for which it got its size
};

class CQuickTradeDlg5 : public CQuickTradeDlg
{
public:
    CQuickTradeDlg5();
    // On to the next product with touch orders, in a ladder that shows it or in one more.
    static void LeadToArmed(CMainFrame& frame);

private:
    CSize GetBaseSize(int font) const override;
    CString GetHelpText() const override;
    void OnActivate(bool isActive) override;
    void OnCancel() override;
    void OnTurned(const LadderProduct& left);

    static inline LadderProduct last_;     // in the ladder that he has used last
    static inline std::int64_t ledAt_ = 0; // to the next one
};

// With the window that splits and replaces orders.
class CQuickTradeDlg3 : public CQuickTradeDlg
{
public:
    CQuickTradeDlg3();

private:
    CSize GetBaseSize(int font) const override;
};
