// The limits that the customer sets himself; the gate holds every order against them.
#include "kyTrade/OrderFields.h"
#include "trade/settings/TradeSettingSheet.h"

#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/SafetyRules.h"
#include "resources/dialogs/OrderEntry.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/SafetyLimits.h"
#include "symbols/SymbolResolution.h"
#include "ui/DialogKeys.h"
#include "ui/MessageBox.h"

namespace
{
using Safe = CTradeSafeSetting;
using Setting = CTradePriceSetting;

// Falls back to the bare symbol when no text is known for it, so a listed product still gets a
// readable row.
CString Name(const CString& symbol) { return GetSymbolInfoText(symbol).value_or(symbol); }

// Takes the symbols by value: the transform overwrites this copy with names, and the caller's list
// keeps its symbols.
CString Names(std::vector<CString> symbols)
{
    std::ranges::transform(symbols, symbols.begin(), Name);
    return Join(symbols, " ");
}

// The products that he never trades, and those that he alone trades. None is among both.
class CTradeSafeProdDlg : public CDialog, public ITakesEnter
{
    using Item = dialog::SafeProducts;

public:
    // The dialog edits its own copies of both lists. The limits passed in are not touched, and
    // EditProducts takes the copies over after OK, so Cancel needs no undoing.
    CTradeSafeProdDlg(CWnd* owner, const Safe& limits) : CDialog(Item::Id, owner)
    {
        barred.symbols = limits.barredProducts;
        allowed.symbols = limits.allowedProducts;
        On(Item::AddBarred, [this] { Add(barred); });
        On(Item::AddAllowed, [this] { Add(allowed); });
        // Remove uses the chosen row as an index without testing it, so it relies on this
        // condition. A new way to call Remove needs the same check.
        On(Item::RemoveBarred, [this] { Remove(barred); }).When([this] { return IsOneChosen(barred); });
        On(Item::RemoveAllowed, [this] { Remove(allowed); }).When([this] { return IsOneChosen(allowed); });
    }

    // Row n of the list box stands for symbols[n], since FillLists adds the rows in the order of
    // the vector. Remove counts on that match, so the two must be changed together.
    struct Group {
        ControlId<CEdit> edit;
        ControlId<CListBox> list;
        std::vector<CString> symbols; // a row for each
    };
    Group barred{.edit = Item::Barred, .list = Item::BarredList, .symbols = {}};
    Group allowed{.edit = Item::Allowed, .list = Item::AllowedList, .symbols = {}};

    // Adds what he has typed, and he goes on.
    bool OnEnter() override
    {
        // Enter belongs to the box that has the focus, if there is text in it. It counts as used
        // even when Add refuses the symbol. With an empty box, or the focus elsewhere, the result
        // is false and nothing is added.
        for (Group* const group : {&barred, &allowed}) {
            if (!GetDlgItem(group->edit)->HasFocus() || !HasText(*group)) continue;
            Add(*group);
            return true;
        }
        return false;
    }

protected:
    bool OnInitDialog() override
    {
        FillLists();
        return true;
    }

    // What still stands in a box counts as well: he takes it for barred.
    void OnOK() override
    {
        // A refused symbol keeps the dialog open. The barred box goes first, so a product typed
        // into both boxes is added to the barred ones, then moved by the second Add, and ends
        // among the allowed.
        for (Group* const group : {&barred, &allowed})
            if (HasText(*group) && !Add(*group)) return;
        EndDialog(DialogResult::Ok);
    }

private:
    // Fills the order as it tests: Add takes ProdID from it once no fault is found. Only the group
    // that is to receive the product is searched, because a product in the other group is no
    // fault; Add moves it.
    static std::optional<TextId> FindFault(const Group& group, COrder& order, const CString& symbol)
    {
        // Tested before anything else, so a full list gives this answer even for a product that it
        // already holds.
        if (std::ssize(group.symbols) >= Safe::kMostProducts) return text::SafeListFull;
        // SetSymbol must come first: DealType here and ProdID below are read from the order that
        // it has filled.
        if (!order.SetSymbol(symbol) || DealKindToMarketGroup(order.DealType) != AccountKind::Securities)
            return text::SafeNoStock;
        if (!COrderUtil::IsValidSymbol(symbol)) return text::SafeNotTraded;
        if (std::ranges::count(group.symbols, order.ProdID) > 0) return text::SafeListedAlready;
        return std::nullopt;
    }

    // Blanks alone count as empty, so they neither hold up OK nor take Enter.
    bool HasText(const Group& group) const { return !Trim(GetDlgItem(group.edit)->GetWindowText()).empty(); }

    // False: he has read why not, or chose nothing.
    bool Add(Group& group)
    {
        CEdit& edit = *GetDlgItem(group.edit);
        const std::optional<CString> symbol = FindSymbolInList(this, edit.GetWindowText());
        // The search is given this dialog as its owner, and the window may be gone when it
        // returns. The edit box belongs to that window, so it must not be touched before this
        // test.
        if (!symbol || !GetSafeHwnd()) return false;
        // Cleared before the symbol is judged. After a refusal the box is empty, so a second OK is
        // not stopped by the same text.
        edit.SetWindowText({});
        edit.SetFocus();
        COrder order;
        if (const std::optional<TextId> fault = FindFault(group, order, *symbol)) {
            ShowMessage(this, *fault);
            return false;
        }
        // Picks the opposite group and takes the product out of it, which keeps the two lists
        // disjoint. It compares ProdID, the form in which both lists store their products, and not
        // the text as typed.
        std::erase((&group == &barred ? allowed : barred).symbols, order.ProdID);
        group.symbols.push_back(order.ProdID);
        FillLists();
        return true;
    }

    // GetCurSel is negative while no row is chosen.
    bool IsOneChosen(const Group& group) const { return GetDlgItem(group.list)->GetCurSel() >= 0; }
    void Remove(Group& group)
    {
        group.symbols.erase(group.symbols.begin() + GetDlgItem(group.list)->GetCurSel());
        FillLists();
    }

    // Rebuilds both lists, because one Add can change both. Emptying a list box also drops its
    // selection, so a row must be chosen again before the next removal.
    void FillLists()
    {
        for (const Group* const group : {&barred, &allowed}) {
            GetDlgItem(group->list)->ResetContent();
            for (const CString& symbol : group->symbols)
                GetDlgItem(group->list)->AddString(Name(symbol));
        }
    }
};

// The page for stocks. The bits of stockLimits say which limits hold; stockDetails says what some
// of them apply to, such as margin or short orders for the limit on credit. Counts, percentages
// and product lists have fields of their own.
class CTradeSafeStockTab : public CTradeSettingTabBase
{
    using Item = dialog::SafeStocksPage;

public:
    explicit CTradeSafeStockTab(Setting& setting) : CTradeSettingTabBase(Item::Id, setting)
    {
        On(Item::EditBarred, &CTradeSafeStockTab::EditProducts);
        On(Item::EditAllowed, &CTradeSafeStockTab::EditProducts);
    }

    // Runs in both directions, and dx.IsSaving() tells which. The flags go first, since the
    // conditions further down depend on them.
    void DoDataExchange(CDataExchange& dx) override
    {
        constexpr std::pair<ControlId<CButton>, unsigned> kLimits[] = {{Item::LimitsLots, Safe::MostLots},
                                                                       {Item::LimitsAmount, Safe::MostAmount},
                                                                       {Item::NotAtLimit, Safe::NotAtLimit},
                                                                       {Item::NotOnCredit, Safe::NotOnCredit},
                                                                       {Item::Bars, Safe::BarredProducts},
                                                                       {Item::Allows, Safe::AllowedProducts},
                                                                       {Item::BarsKinds, Safe::BarredKinds},
                                                                       {Item::NotFarAbove, Safe::NotFarAbove},
                                                                       {Item::NotFarBelow, Safe::NotFarBelow}};
        constexpr std::pair<ControlId<CButton>, unsigned> kDetails[] = {{Item::LimitUp, Safe::LimitUp},
                                                                        {Item::LimitDown, Safe::LimitDown},
                                                                        {Item::Margin, Safe::Margin},
                                                                        {Item::Short, Safe::Short},
                                                                        {Item::OddLots, Safe::OddLots},
                                                                        {Item::Emerging, Safe::Emerging},
                                                                        {Item::FixedPrice, Safe::FixedPrice}};
        Safe& safe = setting_.m_SafeSetting;
        for (const auto& [box, flag] : kLimits)
            ExchangeFlag(dx, box, safe.stockLimits, flag);
        for (const auto& [box, flag] : kDetails)
            ExchangeFlag(dx, box, safe.stockDetails, flag);
        // Reads stockLimits at each call, so while saving it sees the boxes as they were just
        // exchanged.
        const auto holds = [&](unsigned flag) { return (safe.stockLimits & flag) != 0; };
        // When showing, the field is filled in any case. When saving, it is read only if its limit
        // is ticked, so a bad number in a row that is switched off cannot block the page, and the
        // former number stays.
        if (!dx.IsSaving() || holds(Safe::MostLots))
            ExchangeCount(dx, Item::Lots, safe.mostLots, {kMostLots, text::SafeLotsTooMany, text::SafeLotsTooFew});
        if (!dx.IsSaving() || holds(Safe::MostAmount))
            ExchangeCount(dx, Item::Amount, safe.mostAmount, {99'999, text::SafeAmountTooHigh, text::SafeAmountTooLow});
        if (!dx.IsSaving() || holds(Safe::NotFarAbove)) ExchangePercent(dx, Item::Above, safe.mostPercentAbove);
        if (!dx.IsSaving() || holds(Safe::NotFarBelow)) ExchangePercent(dx, Item::Below, safe.mostPercentBelow);
        ShowProducts();
        EnableRows();
        if (!dx.IsSaving()) return;
        // A limit that is ticked without any of its details would apply to nothing, so it is
        // refused. With NotOnCredit ticked and neither Margin nor Short, the refusal points to the
        // Margin box. The two tests after it work alike.
        if (holds(Safe::NotOnCredit) && !(safe.stockDetails & (Safe::Margin | Safe::Short)))
            dx.Refuse(Item::Margin.value, text::SafeChooseCredit);
        if (holds(Safe::NotAtLimit) && !(safe.stockDetails & (Safe::LimitUp | Safe::LimitDown)))
            dx.Refuse(Item::LimitUp.value, text::SafeChooseLimit);
        if (holds(Safe::BarredKinds) && !(safe.stockDetails & (Safe::OddLots | Safe::Emerging | Safe::FixedPrice)))
            dx.Refuse(Item::OddLots.value, text::SafeChooseKind);
        // The lists do not pass through this exchange; EditProducts has stored them already. All
        // that is left to check is that a ticked limit has a product.
        if (holds(Safe::BarredProducts) && safe.barredProducts.empty())
            dx.Refuse(Item::EditBarred.value, text::SafeListEmpty);
        if (holds(Safe::AllowedProducts) && safe.allowedProducts.empty())
            dx.Refuse(Item::EditAllowed.value, text::SafeListEmpty);
    }

    void EnableRows() override
    {
        EnableWith(Item::LimitsLots, {Item::Lots.value});
        EnableWith(Item::LimitsAmount, {Item::Amount.value});
        EnableWith(Item::NotAtLimit, {Item::LimitUp.value, Item::LimitDown.value});
        EnableWith(Item::NotOnCredit, {Item::Margin.value, Item::Short.value});
        EnableWith(Item::Bars, {Item::EditBarred.value});
        EnableWith(Item::Allows, {Item::EditAllowed.value});
        EnableWith(Item::BarsKinds, {Item::OddLots.value, Item::Emerging.value, Item::FixedPrice.value});
        EnableWith(Item::NotFarAbove, {Item::Above.value});
        EnableWith(Item::NotFarBelow, {Item::Below.value});
    }

private:
    // The limit that holds is the one that he reads here the next time, so a second decimal is refused.
    static void ExchangePercent(CDataExchange& dx, ControlId<CEdit> edit, double& percent)
    {
        // A stored value below the least is raised for display, so the field starts out within the
        // range that saving accepts.
        CString typed = Format("%.1f", std::max(percent, safety::kLeastPercent));
        dx(edit, typed);
        if (!dx.IsSaving()) return;
        typed = Trim(typed);
        const double read = typed.empty() ? safety::kLeastPercent : ToDouble(typed);
        // Digits and points alone are let through, which rules out signs and exponents. The number
        // must then survive rounding to one decimal: 2.5 and 3 come back unchanged, while 2.55
        // does not and is refused. An empty field was read as the least percentage above.
        const bool isPlain =
            typed.find_first_not_of("0123456789.") == CString::npos && read == ToDouble(Format("%.1f", read));
        if (!isPlain || read < safety::kLeastPercent || read > safety::kMostPercent)
            dx.Refuse(edit.value, text::SafePercentRange);
        percent = read;
    }

    void ShowProducts()
    {
        GetDlgItem(Item::Barred)->SetWindowText(Names(setting_.m_SafeSetting.barredProducts));
        GetDlgItem(Item::Allowed)->SetWindowText(Names(setting_.m_SafeSetting.allowedProducts));
    }

    // After OK the lists go straight into the setting and just the two product fields are redrawn.
    // The page is not exchanged again, so what he has typed elsewhere on it stays as it is.
    void EditProducts()
    {
        CTradeSafeProdDlg dialog(GetTopLevel(), setting_.m_SafeSetting);
        if (dialog.DoModal() != DialogResult::Ok) return;
        setting_.m_SafeSetting.barredProducts = dialog.barred.symbols;
        setting_.m_SafeSetting.allowedProducts = dialog.allowed.symbols;
        ShowProducts();
    }
};

// The page for futures and options, built like the one for stocks: futuresLimits says what holds,
// and futuresDetails which kind of offset is the default.
class CTradeSafeTFXTab : public CTradeSettingTabBase
{
    using Item = dialog::SafeContractsPage;

public:
    explicit CTradeSafeTFXTab(Setting& setting) : CTradeSettingTabBase(Item::Id, setting) {}

    void DoDataExchange(CDataExchange& dx) override
    {
        Safe& safe = setting_.m_SafeSetting;
        ExchangeFlag(dx, Item::LimitsLots, safe.futuresLimits, Safe::MostContracts);
        ExchangeFlag(dx, Item::NotAtMarket, safe.futuresLimits, Safe::NotAtMarket);
        ExchangeFlag(dx, Item::HasOffset, safe.futuresLimits, Safe::DefaultOffset);
        ExchangeFlag(dx, Item::WritesNoOptions, safe.futuresLimits, Safe::WritesNoOptions);
        ExchangeChoice<unsigned>(dx, Item::Automatic, safe.futuresDetails, {Safe::Automatic, Safe::DayTrade});
        // Follows the same rule as the counts for stocks, and needs LimitsLots exchanged before
        // it.
        if (!dx.IsSaving() || safe.futuresLimits & Safe::MostContracts)
            ExchangeCount(dx,
                          Item::Lots,
                          safe.mostContracts,
                          {kMostFutures, text::SafeContractsTooMany, text::SafeContractsTooFew});
        EnableRows();
    }

    void EnableRows() override
    {
        EnableWith(Item::LimitsLots, {Item::Lots.value});
        EnableWith(Item::HasOffset, {Item::Automatic.value, Item::DayTrade.value});
    }
};

class CTradeSafeHKTab : public CTradeSettingTabBase
{
    using Item = dialog::SafeHongKongPage;

public:
    explicit CTradeSafeHKTab(Setting& setting) : CTradeSettingTabBase(Item::Id, setting) {}

    // The flag says whether there is a limit at all, and hongKongChoice which of the two it is.
    // The choice is exchanged even with the box off, so it is kept for when he ticks it again.
    void DoDataExchange(CDataExchange& dx) override
    {
        Safe& safe = setting_.m_SafeSetting;
        ExchangeFlag(dx, Item::Limits, safe.hongKongLimits, Safe::LimitsHongKong);
        ExchangeChoice<int>(dx, Item::NotAtMarket, safe.hongKongChoice, {Safe::NoMarketOrders, Safe::SellsOnly});
        EnableRows();
    }

    void EnableRows() override { EnableWith(Item::Limits, {Item::NotAtMarket.value, Item::SellsOnly.value}); }
};

class CTradeSafeShareTab : public CTradeSettingTabBase
{
    using Item = dialog::SafeSharedPage;

public:
    explicit CTradeSafeShareTab(Setting& setting) : CTradeSettingTabBase(Item::Id, setting) {}

    // The box asks whether to skip, while the setting records whether to confirm, so the value is
    // inverted both ways. It is kept for the current trader and not for all customers.
    void DoDataExchange(CDataExchange& dx) override
    {
        const CString customer = DealMgr()->GetTrader();
        bool skips = !setting_.Confirms(customer);
        dx(Item::SkipsConfirmation, skips);
        if (dx.IsSaving()) setting_.SetConfirmation(!skips, customer);
        EnableRows();
    }

    void EnableRows() override
    {
        // The check state serves as the show command: 0 is SW_HIDE and 1 is SW_SHOWNORMAL, so the
        // warning appears while the box is ticked.
        GetDlgItem(Item::Warning)->ShowWindow(GetDlgItem(Item::SkipsConfirmation)->GetCheck());
    }
};

class CTradeSafeSettingDlg : public CTradeSettingSheet
{
public:
    // Pages appear according to what can be traded. The overseas page asks GetAccountSupportTrade,
    // the other two GetSupportTrade. The shared page has no condition, so the sheet has at least
    // one page.
    explicit CTradeSafeSettingDlg(CWnd& owner) : CTradeSettingSheet(owner, text::SafetyLimitsTitle)
    {
        if (DealMgr()->GetSupportTrade() & support::Securities) AddPage<CTradeSafeStockTab>();
        if (DealMgr()->GetSupportTrade() & support::Futures) AddPage<CTradeSafeTFXTab>();
        if (DealMgr()->GetAccountSupportTrade() & support::Overseas) AddPage<CTradeSafeHKTab>();
        AddPage<CTradeSafeShareTab>();
    }

private:
    // Puts default limits in place of all the present ones, then brings back the two Hong Kong
    // values. Confirmation is stored outside m_SafeSetting, so it has to be switched on
    // separately, and that is done for the current trader alone.
    void RestoreDefaults() override
    {
        const Safe former = std::exchange(setting_.m_SafeSetting, {});
        setting_.m_SafeSetting.hongKongLimits = former.hongKongLimits;
        setting_.m_SafeSetting.hongKongChoice = former.hongKongChoice;
        setting_.SetConfirmation(true, DealMgr()->GetTrader());
    }
};
} // namespace

void EditSafetyLimits(CWnd& owner) { CTradeSafeSettingDlg(owner).Edit(); }
