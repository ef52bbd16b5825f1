/*
 * Shows one of several kinds of account report and lets the user change the kind and the set of
 * columns. The market ties it together: the selected account's market decides which kinds the menu
 * offers, and an account of another market switches the view to the first kind for that market.
 * Every change of kind, style or result ends in ShowColumns, which works out anew which columns
 * are visible.
 */
#include "trade/accounts/AccountQueryView.h"

#include "kyTrade/DealMgr.h"
#include "resources/texts/TradeReports.h"
#include "trade/TradeNotices.h"
#include "ui/Menu.h"

namespace
{
// Kinds of one market give that market, mixed ones give Any. The span must not be empty, since
// front() is read.
AccountKind JoinMarkets(std::span<const AccountQueryKind> kinds)
{
    const AccountKind first = kinds.front().info.market;
    const bool isOne = std::ranges::all_of(kinds, [first](const auto& kind) { return kind.info.market == first; });
    return isOne ? first : AccountKind::Any;
}
} // namespace

CAccountQueryView::CAccountQueryView(std::span<const AccountQueryKind> kinds, Style style)
    : CQueryView(kinds.front().info, {.market = JoinMarkets(kinds), .shown = shows::Orders | shows::Fills}),
      kinds_(kinds), shownStyle_(style)
{
    using Me = CAccountQueryView;
    On(kSelect, &Me::ShowKinds);
    On(kStyle, &Me::SwitchStyle);
    On(kFirstKind, &Me::SelectKind).Checked(&Me::IsShown);
}

CAccountQueryView::~CAccountQueryView() { DestroyWindow(); }

bool CAccountQueryView::OnCreate()
{
    const CString select(text::ReportSelect), style(text::ReportStyle);
    if (!CQueryView::OnCreate() ||
        !select_.Create(*this,
                        {.kind = ControlKind::Button, .id = kSelect.value, .text = select, .style = {.menu = true}}) ||
        !style_.Create(*this, {.kind = ControlKind::Button, .id = kStyle.value, .text = style}))
        return false;
    ShowColumns();
    return true;
}

std::vector<std::pair<CWnd*, int>> CAccountQueryView::GetTitleControls()
{
    constexpr int kSelectWidth = 60, kStyleWidth = 50;
    // Each button appears only where it has something to change: the style needs a minor column,
    // the menu at least two kinds for this market.
    const bool canStyle = std::ranges::any_of(GetQueryColumns(), &QueryColumn::isMinor);
    const bool canSelect = GetOffered().size() > 1;
    select_.ShowWindow(canSelect);
    style_.ShowWindow(canStyle);
    std::vector<std::pair<CWnd*, int>> controls;
    if (canSelect) controls.push_back({&select_, kSelectWidth});
    if (canStyle) controls.push_back({&style_, kStyleWidth});
    return controls;
}

// An account for all markets stands there once for each.
std::vector<AccInfo> CAccountQueryView::FindAccounts() const
{
    std::vector<AccInfo> accounts;
    std::set<AccountKind> markets;
    // Several kinds may share a market; insert reports true only for the first of them, so its
    // accounts are not listed twice.
    for (const AccountQueryKind& kind : kinds_)
        if (markets.insert(kind.info.market).second)
            std::ranges::copy(DealMgr()->GetAccounts(kind.info.market), std::back_inserter(accounts));
    return accounts;
}

// --- Kinds

std::vector<const AccountQueryKind*> CAccountQueryView::GetOffered() const
{
    std::vector<const AccountQueryKind*> offered;
    for (const AccountQueryKind& kind : kinds_)
        if (kind.info.market == GetInfo().market) offered.push_back(&kind);
    return offered;
}

void CAccountQueryView::ShowKinds()
{
    CMenu menu;
    for (const AccountQueryKind* const kind : GetOffered())
        menu.Append(kind->name, CommandId{kFirstKind.first + static_cast<int>(kind - kinds_.data())});
    const CRect button = select_.GetWindowRect();
    menu.TrackPopupMenu({button.left, button.bottom}, *this);
}

void CAccountQueryView::SelectKind(int place)
{
    if (kinds_[place].info.market != GetInfo().market) return; // another login has left other accounts meanwhile
    // The running query stops before the kind changes, and the new one starts only once the new
    // kind's info is set.
    StopQuery();
    ShowKind(kinds_[place]);
    Requery();
}

void CAccountQueryView::ShowKind(const AccountQueryKind& kind)
{
    // The info comes first, because the columns are read from it. The layout is run again at the
    // same size, as the new kind can need other title buttons.
    SetInfo(kind.info);
    ShowColumns();
    OnSize(GetClientRect().Size());
}

// The columns go with the market of the account.
void CAccountQueryView::OnAccountSelected()
{
    // The first selected account decides. If its market is already shown, the kind that the user
    // chose stays; if no kind fits its market, nothing changes.
    const std::vector<AccInfo> accounts = GetSelectedAccounts();
    if (accounts.empty() || accounts.front().kind == GetInfo().market) return;
    const auto first = std::ranges::find_if(
        kinds_, [&](const AccountQueryKind& kind) { return kind.info.market == accounts.front().kind; });
    if (first != kinds_.end()) ShowKind(*first);
}

// --- Columns

void CAccountQueryView::HandleResult(const std::vector<Answer>& answers)
{
    CQueryView::HandleResult(answers);
    // Columns that hide when empty depend on the records, so they are judged again after each
    // result.
    ShowColumns();
}

void CAccountQueryView::ShowColumns()
{
    CRevUvezudAzev& report = GetReport();
    const auto hasText = [&report](const QueryColumn& column) {
        return std::ranges::any_of(report.GetRecords().GetAll(), [&column](const auto& record) {
            return !column.read(*GetOrder(record.get())).text.empty();
        });
    };
    for (int place = 0; place < std::ssize(GetQueryColumns()); ++place) {
        const QueryColumn& column = GetQueryColumns()[place];
        const int item = kButtons + 1 + place;
        // Two conditions must hold. A minor column needs the whole style, even if it has text; a
        // column that hides when empty needs text in at least one record, so it is hidden while
        // there are no records.
        report.GetColumns().Find(item)->isVisible =
            (shownStyle_ == Style::Whole || !column.isMinor) && (!column.hidesEmpty || hasText(column));
    }
    report.Populate();
    report.FitColumns(CXTPReportControl::Fit::Tight);
}

void CAccountQueryView::SwitchStyle()
{
    shownStyle_ = shownStyle_ == Style::Whole ? Style::Short : Style::Whole;
    ShowColumns();
}
