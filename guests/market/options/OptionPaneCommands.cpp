// The commands and boxes of an option chain, and turning its rows by itself.
#include "market/options/OptionPaneWnd.h"

#include "frame/MainFrame.h"
#include "kyDDE/QuoteLink.h"
#include "kyUtil/DialogGuard.h"
#include "market/options/OptionProducts.h"
#include "model/Rotation.h"
#include "panes/Turning.h"
#include "resources/commands/Options.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Options.h"
#include "symbols/StockMgr.h"

namespace
{
constexpr int kSecond = 1000;
} // namespace

// Joins each command to its method and to the test for whether it can be used now. The lambdas
// read the settings at each call, so a change of view needs no second registration.
void COptionPaneWnd::HandleCommands()
{
    using Me = COptionPaneWnd;
    const auto hasRows = [this] { return GetRows().GetCount() > 0; };
    const auto isTable = [this] { return GetOptionModeData().GetView() != View::Spreads; };
    On(cmd::SetOptionArrangement, &Me::SetArrangement).When(isTable).Checked(&Me::HasArrangement);
    On(cmd::SetOptionView, &Me::SetView).Checked(&Me::HasView);
    On(cmd::FitOptionColumns, &Me::FitColumns).When(hasRows);
    // Turning can be switched only while there are more rows than fit; with all rows in view there
    // is nothing to turn to.
    On(cmd::RotateSymbols, [this] { SetRotation(!GetOptionModeData().cycleMode); }).When([this] {
        return view_.Overflows();
    });
    On(cmd::OptionSettings, [this] { ExecuteCommand(cmd::PaneSettings); }).When(&Me::CanEditSettings);
    On(cmd::ExportAllSymbols, &Me::ExportSymbols).When([=] { return hasRows() && isTable(); });
    On(cmd::AddMenuSymbolToList, [this] {
        CSingleDBChecker guard;
        if (!menuSymbol_.empty() && guard.Check(this))
            GetStockMgr()->GetSymbolListMgr()->DoSymbolAddUI(this, menuSymbol_, {});
    });

    On(kGroupBox, CBN_SELENDOK, &Me::OnGroupChosen);
    On(kSideBox, CBN_SELENDOK, &Me::OnSideChosen);
    On(COptionStrip::kProductBox, CBN_SELENDOK, &Me::OnProductChosen);
    On(COptionStrip::kUnderlyingBox, CBN_SELENDOK, &Me::OnUnderlyingChosen);
    On(COptionStrip::kGapBox, CBN_SELENDOK, &Me::OnGapChosen);
    // Four buttons in a row share one handler, which gets their place from 0 to 3; the strategy
    // buttons below do the same.
    On(CommandRange{kFirstScrollButton, kFirstScrollButton + 3}, &Me::OnScrollButton);
    On(CommandRange{COptionStrip::kFirstStrategyButton, COptionStrip::kFirstStrategyButton + 3}, &Me::OnStrategyButton);
}

// --- What it shows

void COptionPaneWnd::OnSettingsChanged()
{
    keptGroup_.clear(); // other rows, or in another order
    Reload();
    SetPageModified(PageChange::Content);
}

void COptionPaneWnd::ApplyModeSetting(const CModeData& changed)
{
    const auto* const wanted = dynamic_cast<const COptionModeData*>(&changed);
    // Settings of another kind, or any that come before the pane is ready, are left to the base
    // class.
    if (!wanted || !IsReady()) return CPaneWnd::ApplyModeSetting(changed);
    COptionModeData& settings = GetOptionModeData();
    // A copy, because CopyFrom overwrites the settings that the comparison needs. The ties hold
    // references, so both objects must live until they are compared.
    const COptionModeData before = settings;
    settings.CopyFrom(*wanted);
    const auto getColumns = [](const COptionModeData& each) {
        return std::tie(each.fontSize, each.textFont, each.digitFont, each.titleID, each.type, each.fieldType);
    };
    // Only a change of fonts, fields or arrangement makes the widths useless. After any other
    // change the customer keeps those he set.
    if (getColumns(settings) != getColumns(before)) settings.ClearColumnWidths();
    OnSettingsChanged();
}

// Place 1 is the arrangement by strike, and 0 the one by month, in the same order as
// SetArrangement adds it to ByMonth.
bool COptionPaneWnd::HasArrangement(int place) const { return GetOptionModeData().IsByStrike() == (place == 1); }
bool COptionPaneWnd::HasView(int place) const { return GetOptionModeData().GetView() == View::TForm + place; }

void COptionPaneWnd::SetArrangement(int place)
{
    COptionModeData& settings = GetOptionModeData();
    // Choosing what is already on must not clear the widths or mark the page as changed.
    if (HasArrangement(place)) return;
    settings.type = COptionModeData::ByMonth + place;
    settings.ClearColumnWidths();
    OnSettingsChanged();
}

void COptionPaneWnd::SetView(int place)
{
    if (HasView(place)) return;
    GetOptionModeData().showType = View::TForm + place;
    OnSettingsChanged();
}

// FillGroupCombo puts the calls at 0 and the puts at 1, while places of views count from the T
// form at 0; hence 1 and 2 here.
void COptionPaneWnd::OnSideChosen() { SetView(sideBox_.GetCurSel() == 0 ? 1 : 2); }

void COptionPaneWnd::OnGroupChosen()
{
    const int group = groupBox_.GetCurSel();
    SetFocus();
    // No choice, or the same group again, keeps the sorting; a new group starts unsorted.
    if (group < 0 || group == group_) return;
    GetOptionModeData().SetSort(true, COptionModeData::kNoField, COptionModeData::Unsorted);
    SelectGroup(group);
    SetPageModified(PageChange::View);
}

void COptionPaneWnd::OnProductChosen()
{
    const CString chosen = strip_->GetProduct();
    COptionModeData& settings = GetOptionModeData();
    SetFocus();
    // The order of the tests matters, since SetSymbol changes the settings. It is reached only
    // with a product that is new, and if it refuses, the group and the page stay untouched.
    if (chosen.empty() || chosen == product_ || !settings.SetSymbol(chosen, CModeData::Symbol::Check)) return;
    settings.symbolGroupInfo = SetGroupProduct(settings.symbolGroupInfo, chosen);
    Reload();
    SetPageModified(PageChange::View);
}

void COptionPaneWnd::OnUnderlyingChosen()
{
    PoolProduct();
    Layout();
}

void COptionPaneWnd::OnGapChosen()
{
    // The gap has to be stored before the same group is selected again.
    GetOptionModeData().priceGapInfo = std::to_string(strip_->GetGap());
    SelectGroup(group_);
    SetPageModified(PageChange::View);
}

// Calls or puts, and then for a rise or for a fall.
void COptionPaneWnd::OnStrategyButton(int place)
{
    const COptionModeData::Strategy now = GetOptionModeData().GetStrategy();
    // Places 0 and 1 choose calls or puts and keep the direction; 2 and 3 choose rise or fall and
    // keep the kind. From BullCalls, place 1 leads to BullPuts and place 3 to BearCalls.
    SetStrategy(place < 2 ? place == 0 : IsOfCalls(now), place < 2 ? IsBullish(now) : place == 2);
}

void COptionPaneWnd::SetStrategy(bool isOfCalls, bool isBullish)
{
    using Data = COptionModeData;
    GetOptionModeData().spreadQuoteType =
        isOfCalls ? (isBullish ? Data::BullCalls : Data::BearCalls) : (isBullish ? Data::BullPuts : Data::BearPuts);
    FillGroupCombo();
    SelectGroup(group_);
    SetPageModified(PageChange::View);
}

// --- The boxes

// The settings keep one that the market no longer has, or has not told yet.
void COptionPaneWnd::ChooseProduct()
{
    const COptionModeData& settings = GetOptionModeData();
    const CString group = NormaliseSymbolGroup(SetGroupProduct(settings.symbolGroupInfo, settings.symbolID));
    // A product that is no known option product gives way to that of its group, if there is a
    // group. Only product_ takes the replacement; symbolID in the settings is not written here.
    product_ = group.empty() || IsOptionProduct(settings.symbolID) ? settings.symbolID : GetProductOfGroup(group);
    strip_->FillProductCombo(product_);
}

void COptionPaneWnd::FillGroupCombo()
{
    const COptionModeData& settings = GetOptionModeData();
    std::vector<CString> names;
    for (const OptionGroup& group : chain_.GetGroups(settings.IsByStrike()))
        names.push_back(group.name);
    FillBox(groupBox_, names, group_);

    const CString calls = CString(text::CallOption) + CString(text::CallWord);
    const CString puts = CString(text::PutOption) + CString(text::PutWord);
    // Each view other than the puts selects the entry for calls.
    FillBox(sideBox_, {calls, puts}, settings.GetView() == View::Puts ? 1 : 0);
    strip_->ShowStrategy();
}

// --- Turning its rows

void COptionPaneWnd::SetRotation(bool isOn)
{
    // Set first, because StartRotation reads it to decide between starting and stopping.
    GetOptionModeData().cycleMode = isOn;
    if (!isOn) KeepPlace(); // he stops them at what he wants to read
    StartRotation();
    ShowRows();
    SetPageModified(PageChange::View);
}

void COptionPaneWnd::StartRotation()
{
    const COptionModeData& settings = GetOptionModeData();
    // The setting is in seconds and the timer gets milliseconds. A period below the shortest one
    // is raised to it, so a stored 0 cannot make the rows race.
    if (settings.cycleMode) rotation_.Start(std::max(settings.cycleSec, rotation::kShortest) * kSecond);
    else rotation_.Stop();
}

// Nothing that the customer did, so the page is not changed by it.
void COptionPaneWnd::TurnPage()
{
    // TurnPage stands last since it is the one that moves the view; each test before it must have
    // passed. If it reports no move, nothing is drawn again.
    if (!IsShown() || !MayChangeByItself(*this) || !view_.Overflows() || !view_.TurnPage()) return;
    ShowRows();
    callGrid_->OnTurned();
    putGrid_->OnTurned();
    spreadGrid_->OnTurned();
}

// --- Columns and spreadsheets

void COptionPaneWnd::OnScrollButton(int place)
{
    // Even places shift the calls and odd ones the puts; 0 and 1 go to the right, 2 and 3 to the
    // left. Place 3 therefore shifts the puts to the left.
    ShiftColumns(place % 2 == 0, place < 2 ? CListGridWnd::Page::Right : CListGridWnd::Page::Left);
}

void COptionPaneWnd::FitColumns()
{
    // With no stored widths left, ArrangeGridColumns falls back to measured ones.
    GetOptionModeData().ClearColumnWidths();
    ArrangeGridColumns();
    SetPageModified(PageChange::View);
}

void COptionPaneWnd::ExportSymbols()
{
    const COptionModeData& settings = GetOptionModeData();
    std::vector<CString> symbols, fields = {"1", "2"};
    for (const bool isCall : {true, false}) {
        // The side that is not shown is left out; the T form exports both, first all calls and
        // then all puts.
        if (settings.GetView() == (isCall ? View::Puts : View::Calls)) continue;
        for (int place = 0; place < GetRows().GetCount(); ++place)
            if (const CString& symbol = GetRows()[place].GetSymbol(isCall); !symbol.empty()) symbols.push_back(symbol);
    }
    for (const int field : settings.GetFields())
        fields.push_back(std::to_string(field));
    CSingleDBChecker onlyDialog;
    if (onlyDialog.Check(this)) ddeQuoteSeltitle(this, Join(symbols, ","), Join(fields, ","));
}
