// The marks of a quote table: which strategy gave a signal for a symbol within the last minute. Windows' thread.
#pragma once

#include "alerts/signals/SignalAdapter.h"
#include "quote/QuoteMessages.h"
#include "quote/QuoteModeData.h"
#include "ui/Message.h"

// To the table: signals wait. Not again before they were taken.
inline constexpr Message<void()> WM_QUOTESIGNALS{0x65A};

class CQuotePaneSignalDataMgr final : public IQuoteMessages, private ISignalDataListener
{
public:
    static constexpr int kExpiry = 15'000; // milliseconds between two calls of ExpireMarks

    CQuotePaneSignalDataMgr();
    ~CQuotePaneSignalDataMgr();

    void Init(HWND table) { table_ = table; }
    void SetModeData(const CQuoteModeData::Signals& settings); // follows the lists that it ticks
    void SetActive(bool active);                               // a table that nobody sees follows none
    bool IsSubscribed() const { return isSubscribed_; }
    void Reload(); // the signals come anew, for all who follow them

    void ProcessSignals(); // those that wait
    bool ExpireMarks();    // true: some had grown old

    std::optional<QuoteMessage> GetSignalTextAndColor(const CString& symbol) const override;

private:
    struct QuoteSignalMark {
        CString list;
        int date = 0;
        int time = 0; // seconds since midnight
        int age = 0;  // in calls of ExpireMarks
    };

    void OnSignalData(const CString& list, const SharedSignals& batch) override;
    void DoSunrise(const CString&) override {}
    void OnReset() override;
    void Subscribe();
    void Unsubscribe();
    void Mark(const CSignalItem& signal, int now);

    HWND table_;
    CQuoteModeData::Signals settings_;
    bool isActive_ = false;
    bool isSubscribed_ = false;
    std::map<CString, QuoteSignalMark> marks_; // by symbol

    std::mutex lock_; // guards what the market's threads leave here
    std::vector<SharedSignals> batches_;
};
