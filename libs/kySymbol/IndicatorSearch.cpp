/*
 * The customer picks an indicator from a table and narrows it by typing part of a code or name.
 * LoadTable collects the usable rows in all_ and tries again by timer while there are none;
 * ShowMatches copies those that fit into shown_. The rows on screen have the order of shown_,
 * which lets OnOK use the selected row as its index. The functions at the end differ in the table
 * they ask for and give nothing unless the dialog ends with OK.
 */
#include "kySymbol/IndicatorSearch.h"

#include "RvProxy/DataSets.h"
#include "RvProxy/Market.h"
#include "resources/dialogs/Lists.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Symbols.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"
#include "ui/Timer.h"

namespace
{
// The texts of a row.
constexpr std::size_t kCode = 0;
constexpr std::size_t kKey = 2;
// The highest place that is read, so LoadTable measures the length of a row against it.
constexpr std::size_t kName = 3;

// The table arrives some time after the first question for it.
constexpr int kLookAgain = 100;

class CSearchIndicatorDlg : public CXTResizeDialog
{
    using Item = dialog::SearchIndicator;

public:
    CSearchIndicatorDlg(CWnd* owner, IndicatorSearch search)
        : CXTResizeDialog(Item::Id, owner), search_(std::move(search))
    {
        On(Item::Text, EN_CHANGE, &CSearchIndicatorDlg::ShowMatches);
        On(Item::Found, NM_DBLCLK, &CSearchIndicatorDlg::OnDoubleClick);
    }

    // Filled by OnOK; empty as long as nothing was chosen.
    const Indicator& GetChosen() const { return chosen_; }

protected:
    bool OnInitDialog() override
    {
        SetResize(kWide, {Item::Text.value, Item::Caption.value});
        SetResize(kWhole, {Item::Found.value});
        SetResize(kBottomRight, {Item::Ok.value, Item::Cancel.value});
        if (!search_.caption.empty()) SetWindowText(search_.caption);
        found_.InsertColumn(0, text::SymbolCode, 110);
        found_.InsertColumn(1, text::SymbolName, 220);
        LoadTable();
        return true;
    }

    void OnOK() override
    {
        // With no match there is no selected row, and the dialog stays open.
        if (found_.GetCurSel() < 0) return;
        chosen_ = shown_[found_.GetCurSel()];
        EndDialog(DialogResult::Ok);
    }

private:
    void LoadTable()
    {
        const auto table = CMarket::Get().GetArchive().GetInfoSet(search_.table);
        for (const DataRow& row : table->rows) {
            // A row needs at least four texts; reading a shorter one would go past its end.
            if (row.texts.size() <= kName) continue;
            // The rows are appended without clearing, which gives no doubles because LoadTable
            // runs again only while all_ is empty.
            all_.push_back({.key = row.texts[kKey], .name = row.texts[kName], .code = row.texts[kCode]});
        }
        // Started anew by each fruitless try, so the question is repeated as long as the dialog is
        // open and no usable row has come.
        if (all_.empty()) retry_.StartOnce(kLookAgain);
        GetDlgItem(Item::Caption)->SetWindowText(all_.empty() ? CString(text::NoIndicators) : search_.listCaption);
        ShowMatches();
    }

    void ShowMatches()
    {
        const CString typed = MakeUpper(Trim(input_.GetWindowText()));
        // Each time from the full table, so that rows come back when he deletes letters.
        shown_ = all_;
        // A row goes only if neither its code nor its name contains the typed text; both sides are
        // in upper case, so case does not matter.
        std::erase_if(shown_, [&typed](const Indicator& each) {
            return Find(MakeUpper(each.code), typed) < 0 && Find(MakeUpper(each.name), typed) < 0;
        });
        found_.DeleteAllItems();
        for (int row = 0; const Indicator& indicator : shown_) {
            found_.InsertItem(row, indicator.code);
            // The row is counted up in its last use, as both calls need the same number.
            found_.SetItemText(row++, 1, indicator.name);
        }
        // The selection returns to the key the caller gave whenever that row is among the matches,
        // otherwise to the first row.
        const auto present = std::ranges::find(shown_, search_.key, &Indicator::key);
        found_.SetCurSel(present == shown_.end() ? 0 : static_cast<int>(present - shown_.begin()));
        // Without a match there is nothing to confirm.
        GetDlgItem(Item::Ok)->EnableWindow(!shown_.empty());
    }

    void OnDoubleClick(int row, int)
    {
        if (row >= 0) OnOK();
    }

    const IndicatorSearch search_;
    std::vector<Indicator> all_;
    std::vector<Indicator> shown_;
    Indicator chosen_;

    CTimer retry_{this, &CSearchIndicatorDlg::LoadTable};
    CEdit input_{this, Item::Text};
    CListCtrl found_{this, Item::Found};
};
} // namespace

std::optional<Indicator> SearchCommIndicator(CWnd* owner, const IndicatorSearch& search)
{
    CSearchIndicatorDlg dialog(owner, search);
    return dialog.DoModal() == DialogResult::Ok ? std::optional(dialog.GetChosen()) : std::nullopt;
}

std::optional<Indicator> SearchFinIndicator(CWnd* owner, const CString& key)
{
    // Both captions stay empty: the dialog keeps its own title, and the line above the table is
    // blank once rows are there.
    return SearchCommIndicator(owner, {.table = infoset::FinancialIndicators, .key = key});
}

std::optional<Indicator> SearchOptionIndicator(CWnd* owner, const CString& key)
{
    return SearchCommIndicator(owner, {.table = infoset::OptionIndicators, .key = key});
}
