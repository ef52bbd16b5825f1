/*
 * Sorts a table's rows by the values of one field and runs the background fetch that such a sort
 * may need first. CSortJob::Start asks for the quotes of the whole list, and of the symbols linked
 * to it where the field needs them; OnDataNotify then follows the job until it returns true.
 * SortRows does not wait for any of this: it takes one value per symbol from the keys at hand and
 * lets CQuoteRows arrange itself by them.
 */
#include "quote/QuoteSorting.h"

#include "RvProxy/RvProxy.h"
#include "draw/FieldColors.h"
#include "draw/QuoteFields.h"
#include "kyCommon/ProgressDlg.h"
#include "kyStock/StockKey.h"
#include "quote/QuoteMessages.h"
#include "symbols/StockList.h"

#include <set>

namespace
{
// A key that is there reads the newest quote anyway, and setting up thousands takes longer than sorting them.
void LoadMissingKeys(CStockList& list)
{
    // Gathered first, so that all the missing ones are loaded in a single call.
    std::vector<int> missing;
    for (int index = 0; index < list.GetCount(); ++index) {
        if (!list.GetStockKey(index)) missing.push_back(index);
    }
    list.LoadQuotes(missing);
}

// The keys are indexed as the list is, not as the rows stand now. A symbol without a stock key
// keeps the value for "missing", and so counts like one whose field is empty: of 5 symbols, one
// without a key and one without a value, 3 are returned.
template <class Key, class GetKey>
int SortByKeys(CQuoteRows& rows, const CStockList& list, RowSort order, const Key& missing, GetKey getKey)
{
    std::vector<Key> keys(list.GetCount(), missing);
    for (int index = 0; index < list.GetCount(); ++index) {
        if (const CStockKey* const key = list.GetStockKey(index)) keys[index] = getKey(*key);
    }
    rows.Sort(keys, order.state);
    return static_cast<int>(std::ssize(keys) - std::ranges::count(keys, missing));
}

} // namespace

CString JoinNeededIDs(CStockList& list, const std::vector<int>& fields)
{
    CString ids = list.BuildIDText();
    // Only these fields need stock keys to find the linked symbols, so for others the loading is
    // spared.
    if (std::ranges::none_of(fields, NeedsUnderlying) && std::ranges::none_of(fields, NeedsMarkets)) return ids;
    LoadMissingKeys(list);
    // A set, since many rows may share one underlying, which is then asked for once.
    std::set<CString> linked;
    for (int index = 0; index < list.GetCount(); ++index) {
        if (const CStockKey* const key = list.GetStockKey(index))
            for (const int field : fields)
                std::ranges::copy(GetLinkedIDs(*key, field), std::inserter(linked, linked.end()));
    }
    for (const CString& id : linked)
        ids += "," + id;
    return ids;
}

RowSort RowSort::GetNext(int clicked) const
{
    // Clicks on field 7 give 7 descending, 7 ascending, then no field at all; a click on field 9
    // in between starts at 9 descending.
    if (clicked != field || state == SortState::None) return {clicked, SortState::Descending};
    return state == SortState::Descending ? RowSort{clicked, SortState::Ascending} : RowSort{};
}

int SortRows(CQuoteRows& rows, CStockList& list, RowSort order, const IQuoteMessages* messages,
             const WarrantTrial* trial)
{
    if (order.state == SortState::None) {
        rows.RestoreNaturalOrder();
        return list.GetCount();
    }
    LoadMissingKeys(list);
    const auto getMessage = [&](const CStockKey& key) {
        const auto message = messages ? messages->GetSignalTextAndColor(key.GetID()) : std::nullopt;
        return message ? message->text : CString(kNoText);
    };
    const auto getText = [&](const CStockKey& key) { return GetSortText(key, order.field); };
    const auto getNumber = [&](const CStockKey& key) { return GetSortNumber(key, order.field, trial); };
    // Asked before the kind of field, since this text comes from the table's messages and not from
    // the quote. Without messages every row is missing and the result is 0.
    if (order.field == field::Message) return SortByKeys(rows, list, order, CString(kNoText), getMessage);
    if (IsTextField(order.field)) return SortByKeys(rows, list, order, CString(kNoText), getText);
    return SortByKeys(rows, list, order, kNoReal, getNumber);
}

CSortJob::CSortJob(CWnd& table) : progress_(std::make_unique<CProgressDlg>(&table)) {}
CSortJob::~CSortJob() { Abort(); }

// The old job must be aborted before job_ is set, or Abort would cancel the new one. Fields that
// are no quote data have nothing to fetch, so the caller can sort at once.
bool CSortJob::Start(CStockList& list, RowSort order, Reason reason)
{
    constexpr int kPatience = 300; // a dialog that is gone before it can be read only flickers
    Abort();
    if (order.state == SortState::None || order.field == field::Message || !IsDataField(order.field)) return false;
    job_ = RvBackProcAllItems(JoinNeededIDs(list, {order.field}));
    order_ = order;
    reason_ = reason;
    progress_->ShowProgress(0, list.GetCount());
    // A job for new rows never starts the timer, so its dialog stays hidden.
    if (IsRunning() && reason == Reason::Customer) patience_.StartOnce(kPatience);
    return IsRunning();
}

void CSortJob::ShowProgress()
{
    if (progress_->CreateModeless()) progress_->SetForegroundWindow();
}

void CSortJob::Abort()
{
    patience_.Stop();
    // The dialog has taken the keyboard; the table gets it back, unless the customer works in another program by now.
    if (CWnd* const owner = progress_->GetParent(); owner && GetActiveWindow()) owner->SetForegroundWindow();
    progress_->DestroyWindow();
    // job_ is 0 before the call is made, so IsRunning is already false during it.
    if (IsRunning()) RvBackProcAbort(std::exchange(job_, 0));
}

bool CSortJob::OnDataNotify(const RvNotify& notify)
{
    if (notify.code != RvCode::BackProcStatus || !IsRunning() || notify.GetJob() != job_) return false;
    progress_->ShowProgress(notify.GetDone(), notify.GetTotal());
    // This also closes the dialog and stops the timer. order_ and reason_ stay, so the caller can
    // still ask what to sort by.
    if (notify.IsFinished()) Abort();
    return notify.IsFinished();
}
