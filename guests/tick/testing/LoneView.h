// A view of a symbol without the program around it, on a market that a test writes.
#pragma once

#include "RvProxy/testing/MarketHost.h"
#include "edition/Language.h"
#include "kyStock/StockKey.h"
#include "tick/pane/TickModeData.h"

// Derives from the view under test and answers its questions about owner, key and settings from
// members of its own. Until the first Show there is no key.
template <class View>
class CLoneView : public View
{
public:
    explicit CLoneView(std::vector<FeedSymbol> symbols, CSize size = {600, 400}) : market(std::move(symbols))
    {
        LoadLanguageLibrary(0);
        settings_->ApplyDefaultFonts();
        // Before Show there is no key and notifications are dropped. Afterwards the key takes each
        // one first, and its answer tells the view whether it concerns the symbol.
        market.onNotify = [this](const RvNotify& notify) {
            if (key_) View::OnRvDataNotify(notify, key_->OnRvSDataNotify(notify));
        };
        View::Create({.rect = {0, 0, size.cx, size.cy}, .style = WS_POPUP | WS_VISIBLE, .doubleClicks = true});
    }
    ~CLoneView() override
    {
        // key_ is destroyed before market, so a handler left in place could reach a key that is
        // gone.
        market.onNotify = [](const RvNotify&) {};
        View::DestroyWindow();
    }

    void Show(const CString& symbol)
    {
        key_ = std::make_unique<CStockKey>();
        key_->Setup(symbol);
        key_->UpdateQuote();
        View::OnShowView(true);
        market.Settle();
        View::UpdateWindow();
    }

    bool IsOwnerReady() const override { return true; }
    CStockKey* GetCurrentStockAttr() const override { return key_.get(); }
    CTickModeData* GetPaneModeData() const override { return settings_.get(); }

    MarketHost market;

private:
    const std::unique_ptr<CTickModeData> settings_ = std::make_unique<CTickModeData>();
    std::unique_ptr<CStockKey> key_;
};
