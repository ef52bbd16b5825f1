// Sorts the rows of a table by a field. Only rows near the view have living quotes, so those of all others are fetched
// first.
#pragma once

#include "quote/QuoteRows.h"
#include "ui/Timer.h"

class CProgressDlg;
class IQuoteMessages;
class CStockList;
class CWnd;
class RvNotify;
struct WarrantTrial;

struct RowSort {
    int field = kNoSortField;
    SortState state = SortState::None;

    // After a click on a field's title: down, up, and as the list is.
    RowSort GetNext(int clicked) const;
};

// With the quotes that are at hand. It returns how many symbols had a value; the natural order needs none.
int SortRows(CQuoteRows& rows, CStockList& list, RowSort order, const IQuoteMessages* messages = nullptr,
             const WarrantTrial* trial = nullptr);

// The symbols of the list and those that these fields need beside them, joined with ",".
CString JoinNeededIDs(CStockList& list, const std::vector<int>& fields);

// Fetches them. One that the customer waits for shows how far it is, once that takes a while; the table lives on
// meanwhile, and gets WM_PROGRESSEND when he gives up.
class CSortJob : public CCmdTarget
{
public:
    explicit CSortJob(CWnd& table);
    ~CSortJob() override;

    enum class Reason { Customer, NewRows };
    // In place of the one before. False: there is nothing to wait for.
    bool Start(CStockList& list, RowSort order, Reason reason);
    void Abort();
    bool IsRunning() const { return job_ != 0; }
    RowSort GetSort() const { return order_; }
    Reason GetReason() const { return reason_; }

    bool OnDataNotify(const RvNotify& notify); // true: the quotes are there

private:
    void ShowProgress();

    int job_ = 0;
    RowSort order_;
    Reason reason_ = Reason::Customer;
    const std::unique_ptr<CProgressDlg> progress_;
    CTimer patience_{this, &CSortJob::ShowProgress};
};
