/*
 * Fills a pane with one of three contents, chosen by the layout number in its settings: a quick
 * report, a view of an account, or order forms. ShowContent drops what no longer fits, makes or
 * refreshes what is wanted and gives it the whole client area. Settings applied from outside lead
 * there through ApplyModeSetting, while changes made in the report itself arrive as
 * WM_QUICKREPORTCHANGED and only mark the page. With order forms, symbols also pass between them
 * and the page, and isPassing_ keeps a symbol from returning to where it came from.
 */
#include "trade/reports/quick/QuickReportPaneWnd.h"

#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "frame/MainFrame.h"
#include "kyTrade/OrderUtil.h"
#include "model/Page.h"
#include "panes/OwnerColors.h"
#include "panes/SettingsPage.h"
#include "panes/SymbolCause.h"
#include "resources/commands/TradeReports.h"
#include "resources/menus/TradeReports.h"
#include "resources/texts/Accounts.h"
#include "resources/texts/TradeReports.h"
#include "trade/accounts/AccountQueryView.h"
#include "trade/accounts/PageView.h"
#include "trade/frame/FrameTrading.h"
#include "trade/reports/quick/QuickReportLayouts.h"
#include "trade/reports/quick/QuickReportModeData.h"
#include "trade/settings/TradeSettingSheet.h"
#include "ui/DC.h"
#include "ui/Menu.h"

namespace
{
using Data = CQuickReportModeData;

// --- Its settings

constexpr int kOrderEntry = -1; // beside the families of reports

int GetContent(const CModeData& settings)
{
    const int layout = static_cast<const Data&>(settings).GetLayout();
    // Two constants of one name meet here: that of Data is a layout number, the local one a choice
    // beside the families.
    return layout == Data::kOrderEntry ? kOrderEntry : GetQuickReportLayout(layout).family;
}

int GetMarket(const CModeData& settings)
{
    // SetContent calls this whatever is shown, so the lookup has to give a market for the layout
    // of the order forms too.
    return static_cast<int>(GetQuickReportLayout(static_cast<const Data&>(settings).GetLayout()).market);
}

void SetContent(CModeData& settings, int content)
{
    const auto market = static_cast<AccountKind>(GetMarket(settings));
    const auto family = static_cast<QuickReportLayout::Family>(content);
    // The market stays and the style falls back to the plain one: choosing fills while futures are
    // shown stores the plain layout of futures fills.
    static_cast<Data&>(settings).SetLayout(content == kOrderEntry ? Data::kOrderEntry
                                                                  : GetQuickReportLayout(market, family, false).value);
}

void SetMarket(CModeData& settings, int market)
{
    const int content = GetContent(settings);
    // The order forms have no family to look up. Their number must stay, so the chosen market is
    // dropped.
    if (content == kOrderEntry) return;
    const auto family = static_cast<QuickReportLayout::Family>(content);
    static_cast<Data&>(settings).SetLayout(GetQuickReportLayout(static_cast<AccountKind>(market), family, false).value);
}

// Content and market are two choices on the page but one number in the settings, so each setter
// first reads the other half and then writes both.
class CQuickReportModeSheet : public CModePropertySheet
{
public:
    CQuickReportModeSheet() : CModePropertySheet(pane::QuickReport) { AddPage(content_); }

private:
    CSettingsPage content_{
        text::QuickContent,
        {setting::Frame(text::QuickContent),
         setting::Radios({GetContent, SetContent}, {{text::QuickOrders, QuickReportLayout::Orders},
                                                    {text::QuickFills, QuickReportLayout::Fills},
                                                    {text::QuickOpen, QuickReportLayout::Open},
                                                    {text::QuickHoldings, QuickReportLayout::Holdings},
                                                    {text::QuickFillSums, QuickReportLayout::FillSums},
                                                    {text::QuickRights, QuickReportLayout::Rights},
                                                    {text::QuickEntry, kOrderEntry}}),
         setting::NextColumn(),
         setting::Choice(text::QuickMarket, {GetMarket, SetMarket},
                         {{text::ReportStockMarket, static_cast<int>(AccountKind::Securities)},
                          {text::ReportFuturesMarket, static_cast<int>(AccountKind::Futures)},
                          {text::ReportForeignMarket, static_cast<int>(AccountKind::HongKong)}}),
         setting::Choice(text::QuickSync, {&Data::GetMiniSyncType, &Data::SetMiniSyncType},
                         {{text::QuickSyncNone, Data::None},
                          {text::QuickSyncBoth, Data::Both},
                          {text::QuickSyncOrders, Data::OrdersOnly},
                          {text::QuickSyncSymbols, Data::SymbolsOnly}})}};
};

std::unique_ptr<CViewStrategyTitleBase> MakeAccountQuery(const QuickReportLayout& layout, Lm_DEAL forms)
{
    using Holdings = CStockHoldingQueryView;
    // The order of these tests counts. Rights and sums of fills have one view for all markets, so
    // they are decided before the market is looked at; what remains are holdings.
    if (layout.family == QuickReportLayout::Rights) return std::make_unique<CFutOptPrivilegeQueryView>();
    if (layout.family == QuickReportLayout::FillSums) return std::make_unique<CModeViewQueryMatch>();
    if (layout.market == AccountKind::Futures) return std::make_unique<CModeViewFutOptTFXQueryOI>();
    if (layout.market == AccountKind::HongKong) return std::make_unique<Holdings>(Holdings::Kind::HongKong);
    // Shares need both the variant style and odd lots; either one alone still gives lots.
    const bool isInShares = layout.isVariant && forms == Lm_DEAL::OddLot;
    return std::make_unique<Holdings>(isInShares ? Holdings::Kind::Shares : Holdings::Kind::Lots);
}

const RuntimeClass<CQuickReportPaneWnd> record;
const RuntimeClass<CQuickReportModeSheet> recordOfSheet;
} // namespace

CQuickReportPaneWnd::CQuickReportPaneWnd()
{
    using Me = CQuickReportPaneWnd;
    On(WM_QUICKREPORTCHANGED, &Me::OnSettingsChanged);
    On(WM_RELOAD, &Me::Reload);
    On(WM_COLORSCHANGED, &Me::OnColorsChanged);
    On(WM_SETSYMBOL, &Me::OnSetSymbol);
    On(WM_PAGESYMBOL, &Me::OnPageSymbol);
    On(WM_ORDERWISH, &Me::OnOrderWish);
    On(WM_FORMCHOSEN, &Me::OnFormChosen);
    On(cmd::LimitOrderForms, [this] { EditSafetyLimits(*this); }).When(&Me::HasForms);
    On(cmd::SyncOrderForms, &Me::SetSync).When(&Me::HasForms).Checked(&Me::HasSync);
}

// Ends the window while its contents still exist, so that a handler called on the way finds them.
CQuickReportPaneWnd::~CQuickReportPaneWnd() { DestroyWindow(); }

// The pane must have its settings by now, since the pointer is not tested. GetTitle, which can do
// without them, tests it itself.
CQuickReportModeData& CQuickReportPaneWnd::GetSettings() const { return static_cast<Data&>(*GetCurrentModeData()); }

// --- What it shows

void CQuickReportPaneWnd::OnInitialUpdate()
{
    ShowContent();
    CPaneWnd::OnInitialUpdate();
}

// Another main window may show the same page for another account.
CString CQuickReportPaneWnd::DescribePlace()
{
    const PageModel* const pages = GetHost() ? GetHost()->GetPageModel() : nullptr;
    const CMainFrame* const frame = GetOwnerFrame(*this);
    if (!pages || !frame || !GetPaneDescriptor()) return {};
    // Monitor 1, pane 3 and a page named Main give "1 3 Main", which the report and the order
    // forms receive as their place.
    return Format("%d %d %s", frame->GetMonitorIndex(), GetPaneDescriptor()->number, pages->GetCurrentPage()->name);
}

void CQuickReportPaneWnd::ShowContent()
{
    // This may change the layout, so it comes before the layout is read.
    GetSettings().AdjustLayoutToAccount();
    const int layout = GetSettings().GetLayout();
    const bool hasForms = layout == Data::kOrderEntry;
    // Relies on the order of the families: from Holdings on they are views of an account, before
    // it lists of the report. A new family has to be put on the right side of it.
    const bool hasAccount = !hasForms && GetQuickReportLayout(layout).family >= QuickReportLayout::Holdings;
    if (!hasForms) forms_.reset();
    if (!hasAccount) account_.reset();
    // With the two lines above, this leaves at most one content, and the old one is gone before
    // the new one is made.
    if (hasForms || hasAccount) report_.reset();
    // Forms that are there already are left alone, with whatever has been entered in them; only
    // Layout still runs for them.
    if (hasForms && !forms_) {
        forms_ = std::make_unique<COrderTabs>();
        forms_->Create(*this, {}, DescribePlace());
        forms_->SelectDeal(GetSettings().GetMiniTradeDealType());
    } else if (hasAccount) {
        ShowAccount();
    } else if (report_) {
        report_->ApplySettings();
    } else if (!hasForms) {
        report_ = std::make_unique<CQuickReportPane>();
        report_->Create(*this, 1, GetSettings(), DescribePlace());
    }
    Layout();
}

void CQuickReportPaneWnd::ShowAccount()
{
    const int layout = GetSettings().GetLayout();
    // A view is made for one layout, so going from holdings to rights needs a new one, while
    // settings applied with the same layout keep the view and its rows.
    if (account_ && accountLayout_ == layout) return;
    accountLayout_ = layout;
    account_ = MakeAccountQuery(GetQuickReportLayout(layout), GetSettings().GetMiniTradeDealType());
    account_->Create(*this, {});
    // The colors are set before the view is shown, so that it does not first appear in others.
    OnColorsChanged();
    account_->ShowWindow(true);
    account_->OnInitialUpdate();
}

void CQuickReportPaneWnd::OnColorsChanged()
{
    // The report handles this message itself; only the view of an account gets its colors from
    // here.
    if (account_) SetKyColorSet(*account_, GetOwnerColorSet(*this).GetKind());
}

// What nobody sees asks nothing.
void CQuickReportPaneWnd::OnViewShown(bool shown)
{
    // Despite its name this runs each time the pane comes into view, so a view must bear being
    // asked repeatedly.
    if (account_ && shown) account_->OnInitialUpdate();
    else if (account_) account_->ResetQuest();
    CPaneWnd::OnViewShown(shown);
}

void CQuickReportPaneWnd::Layout()
{
    // At most one of the three exists, so none covers another.
    for (CWnd* const content : std::initializer_list<CWnd*>{report_.get(), account_.get(), forms_.get()})
        if (content) content->MoveWindow(GetClientRect());
}

void CQuickReportPaneWnd::OnSetFocus()
{
    if (report_) report_->SetFocus();
    if (account_) account_->SetFocus();
    if (forms_) forms_->SetFocus();
}

// A view of an account is told by itself.
void CQuickReportPaneWnd::Reload()
{
    if (report_) report_->StartQuery();
}

CString CQuickReportPaneWnd::GetTitle(Title) const
{
    // A title can be asked for while there are no settings yet.
    if (!GetCurrentModeData()) return GetKindName();
    switch (GetContent(*GetCurrentModeData())) {
    case QuickReportLayout::Orders: return text::QuickOrders;
    case QuickReportLayout::Fills: return text::QuickFills;
    case QuickReportLayout::Open: return text::QuickOpen;
    case QuickReportLayout::Holdings:
        // One family has two names: positions for futures, holdings in the other markets.
        return GetMarket(*GetCurrentModeData()) == static_cast<int>(AccountKind::Futures) ? text::QuickPositions
                                                                                          : text::QuickHoldings;
    case QuickReportLayout::FillSums: return text::QuickFillSums;
    case QuickReportLayout::Rights: return text::QuickRights;
    // The order forms end here, as kOrderEntry is no family.
    default: return text::QuickEntry;
    }
}

// Alone it can't be printed; with its page it can.
void CQuickReportPaneWnd::PrintDraw(CDC& dc, int)
{
    // Declared before the selector and so destroyed after it, when the font is no longer selected
    // into the DC.
    const CModeFontSet fonts;
    const CDCFontSelector selector(dc, fonts.GetFont(FontKind::Text).GetFont());
    const CColorText ink(dc, GetColors().GetColor(color::Text));
    const CBkMode ground(dc, TRANSPARENT);
    DrawBackground(dc);
    dc.DrawText(CString(text::QuickNoPrinting), GetClientRect(), DT_CENTER | DT_VCENTER | DT_SINGLELINE);
}

void CQuickReportPaneWnd::OnContextMenu(CPoint onScreen)
{
    ShowContextMenu(CMenu(forms_ ? menu::OrderFormsPane : menu::QuickReportPane), onScreen);
}

// --- Its settings

// The report itself has changed them.
void CQuickReportPaneWnd::OnSettingsChanged()
{
    // The content is not applied again: the report already works with the new settings, and
    // ShowContent would make it reload.
    SetPageModified(PageChange::Content);
    RefreshFrameTitles();
}

void CQuickReportPaneWnd::ApplyModeSetting(const CModeData& changed)
{
    // The base comes first, since ShowContent reads the settings this pane has by then.
    CPaneWnd::ApplyModeSetting(changed);
    ShowContent();
    RefreshFrameTitles();
}

void CQuickReportPaneWnd::SetSync(int place)
{
    // Places count from 0 and the kinds from None, so the menu must list them in the order of the
    // enum. HasSync uses the same sum.
    GetSettings().SetMiniSyncType(static_cast<Data::SyncType>(place + Data::None));
    SetPageModified(PageChange::Content);
}

bool CQuickReportPaneWnd::HasSync(int place) const { return GetSettings().GetMiniSyncType() == place + Data::None; }

// --- Symbols and orders

bool CQuickReportPaneWnd::CanTakeSymbol(const CString&) const { return HasForms() && GetSettings().TakesSymbols(); }

// What he has begun here stays while he orders elsewhere. Who turns the page turns its forms too.
bool CQuickReportPaneWnd::OnSetSymbol(const CString& symbol)
{
    const SymbolCause cause = CSymbolChange::GetCause();
    // While this pane passes a symbol itself, the same symbol can come back as a message;
    // isPassing_ refuses it here and in OnOrderWish.
    if (cause == SymbolCause::Automatic || !IsReady() || isPassing_ || !CanTakeSymbol(symbol)) return false;
    // Ordered is the cause OnOrderWish sets while it publishes a symbol from order forms. With
    // other causes, forms that have been touched are filled anew too.
    if (cause == SymbolCause::Ordered && !forms_->IsUntouched()) return false;
    const std::optional<COrder> order = CQuoteTradeLink::MakeOrder(symbol);
    const COrder shown = forms_->GetForm() ? forms_->GetForm()->GetOrder() : COrder();
    // A symbol of the product already shown is refused, as taking it would only replace what the
    // form holds.
    if (!order || COrderUtil::IsSameProduct(shown, *order)) return false;
    isPassing_ = true;
    const bool isTaken = forms_->SetOrder(*order);
    isPassing_ = false;
    return isTaken;
}

// It is there again when the page is opened the next time.
void CQuickReportPaneWnd::OnFormChosen(Lm_DEAL deal)
{
    // A form chosen by SelectDeal from these very settings must not mark the page as modified.
    if (GetSettings().GetMiniTradeDealType() == deal) return;
    GetSettings().SetMiniTradeDealType(deal);
    SetPageModified(PageChange::View);
}

void CQuickReportPaneWnd::OnPageSymbol(const CString& symbol, PageSymbol) { OnSetSymbol(symbol); }

// Orders to be sent go the way of all; only the symbols of its forms are the settings' affair.
bool CQuickReportPaneWnd::OnOrderWish(OrderWish wish, COrder order)
{
    // Filling in concerns only the forms of this pane; without forms the wish is refused and goes
    // no further.
    if (wish == OrderWish::FillIn) return forms_ && forms_->TakeOrder(order);
    CFrameTrading* const trading = CFrameTrading::Of(*this);
    const bool isSymbol = wish == OrderWish::TakeSymbol || wish == OrderWish::ChosenSymbol;
    if (!isSymbol) return trading && trading->OnTradeMessage(wish, std::move(order));
    if (!trading || isPassing_ || !GetSettings().GivesOrders()) return false;
    const WndPtr<CQuickReportPaneWnd> self(this);
    // Until this function ends, whoever asks for the cause of a symbol change gets Ordered.
    const CSymbolChange change(SymbolCause::Ordered);
    isPassing_ = true;
    // The symbol is read here before the next line moves the order away, so the two can't change
    // places.
    PublishSymbol(order.ProdID);
    const bool isTaken = trading->OnTradeMessage(wish, std::move(order));
    // The page and other panes have reacted meanwhile, and this pane may be gone; only if it still
    // exists is the flag taken back.
    if (self) isPassing_ = false;
    return isTaken;
}
