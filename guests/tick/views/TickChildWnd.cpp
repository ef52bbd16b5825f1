/*
 * Gives the views of a page their symbol, settings, fonts and colours, and decides when they
 * repaint. Nothing of the symbol is cached: each call walks up to the enclosing pane, so a result
 * may be null and may differ from one call to the next. News goes through InvalidateSoon, which
 * either calls ShowNews or leaves a mark for the timer. OnPaint then runs three steps that derived
 * views override. Views whose data may not be shown draw a notice instead and can place a link
 * under it.
 */
#include "tick/views/TickChildWnd.h"

#include "RvProxy/Fields.h"
#include "base/AppSettings.h"
#include "draw/ColorSet.h"
#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "kyUtil/ExchAuth.h"
#include "panes/OwnerColors.h"
#include "resources/texts/Companion.h"
#include "resources/texts/Tick.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/TickPaneWnd.h"
#include "tick/views/LinkStatic.h"
#include "tick/views/QuoteLayouts.h"
#include "ui/Around.h"
#include "ui/DC.h"

namespace
{
constexpr int kLink = 0x473; // to another program, which shows what a notice withholds
} // namespace

std::optional<int> GetExtAttrInt(const CStockKey& key, int attribute)
{
    CString text;
    // A failed lookup and an empty text both give no value, so a caller can tell a missing number
    // from a real 0.
    return key.GetExtAttrField(attribute, "V1", text) && !text.empty() ? std::optional(ToInt(text)) : std::nullopt;
}

CTickChildWnd::CTickChildWnd()
{
    On(CommandId{kLink}, [this] {
        const CStockKey* const key = GetCurrentStockAttr();
        const CMainFrame* const main = GetOwnerFrame(*this);
        if (!key || !main) return;
        // The answer is itself a function to run, and empty when nobody can show the day.
        // PlaceLink asks the same question to decide whether the link appears at all.
        if (const auto showDay = SendMessage(main->GetSafeHwnd(), WM_FINDDAYELSEWHERE(key->GetID()))) showDay();
    });
}

// Defined here because the header only declares CLinkStatic, and the unique_ptr needs the complete
// type to delete it.
CTickChildWnd::~CTickChildWnd() = default;

void CTickChildWnd::SetOwner(CWnd* owner, int kind)
{
    owner_ = owner;
    kind_ = kind;
}

bool CTickChildWnd::EnsureChildViewCreated(CWnd& parent)
{
    // Can be called repeatedly: an existing window counts as success. Without WS_VISIBLE the new
    // one stays hidden until the owner shows it.
    return GetSafeHwnd() || CWnd::Create({.parent = &parent, .id = kind_, .style = WS_CHILD, .doubleClicks = true});
}

void CTickChildWnd::OnShowView(bool shown)
{
    if (shown) Invalidate();
}

void CTickChildWnd::OnRvDataNotify(const RvNotify&, bool concernsSymbol)
{
    if (concernsSymbol) InvalidateSoon();
}

// --- Sizes

int CTickChildWnd::CalcPreferredHeight() const
{
    constexpr int kMargins = 7;
    const CStockKey* const key = GetCurrentStockAttr();
    // Without a symbol only the margins remain. A layout of 10 rows at 16 pixels needs 167.
    return kMargins + (key ? GetQuoteLayout(*key).CountRows() * GetRowHeight() : 0);
}

int CTickChildWnd::CalcSideWidthByDigits() const
{
    const CStockKey* const key = GetCurrentStockAttr();
    const int type = key ? key->GetSymbolType() : 0;
    const int letter = GetTextWidth(FontKind::Text, "國");
    const int labels = type == kTypeMarketIndex || type == kTypeEmergingIndex ? 11 : 12;
    const int table = labels * letter + 2 * GetTextWidth(FontKind::Digits, "00:00:00");
    const bool hasBook = type == kTypeStock || type == kTypeFuture || type == kTypeOption ||
                         type == kTypeEmergingStock || type == kTypeForeignFuture;
    const int book = hasBook ? 6 * letter + 4 * GetTextWidth(FontKind::Digits, "(000000)") : 0;
    // The wider of table and book decides. With letters of 16 pixels, times of 56 and volumes of
    // 64, a stock needs 12 * 16 + 2 * 56 = 304 for the table and 6 * 16 + 4 * 64 = 352 for the
    // book, which gives 354.
    return std::max(table, book) + 2;
}

int CTickChildWnd::CalcSideWidthByText() const
{
    constexpr int kScrollBar = 18;
    const auto getLetters = [](int type) {
        switch (type) {
        case kTypeStock:
        case kTypeFuture:
        case kTypeOption: return 25;
        case kTypeMarketIndex:
        case kTypeForeignFuture:
        case kTypeIndex: return 21;
        case kTypeSectorIndex:
        case kTypeSubIndex: return 19;
        case kTypeEmergingStock:
        case kTypeForex: return 18;
        case kTypeEmergingIndex: return 16;
        default: return 12;
        }
    };
    const CStockKey* const key = GetCurrentStockAttr();
    // Without a symbol the type is 0 and takes the default of the switch. A stock with letters of
    // 16 pixels gets 25 * 16 + 18 = 418.
    return getLetters(key ? key->GetSymbolType() : 0) * GetTextWidth(FontKind::Text, "國") + kScrollBar;
}

int CTickChildWnd::CalcHeaderHeight() const { return 2 * GetRowHeight(-1) + GetRowHeight() + 2; }

// --- Its owner

CWnd* CTickChildWnd::GetOwnerPane() const { return GetSafeHwnd() ? GetParent() : owner_.get(); }

// The search starts at GetOwnerPane, which gives the real parent once there is a window and the
// owner from SetOwner before that. So the functions below also work for a view that has not been
// created yet.
CTickPaneWnd* CTickChildWnd::GetEnclosingTickPane() const { return FindAround<CTickPaneWnd>(GetOwnerPane()); }

bool CTickChildWnd::IsOwnerReady() const
{
    const CTickPaneWnd* const pane = GetEnclosingTickPane();
    return pane && pane->IsReady();
}

CStockKey* CTickChildWnd::GetCurrentStockAttr() const
{
    const CTickPaneWnd* const pane = GetEnclosingTickPane();
    return pane ? pane->GetStockKey() : nullptr;
}

CTickModeData* CTickChildWnd::GetPaneModeData() const
{
    const CTickPaneWnd* const pane = GetEnclosingTickPane();
    return pane ? pane->GetModeData() : nullptr;
}

bool CTickChildWnd::IsOwnerUpdateSuspended() const
{
    const CTickPaneWnd* const pane = GetEnclosingTickPane();
    // Without a pane nothing counts as suspended, and news is shown directly.
    return pane && pane->IsUpdateSuspended();
}

void CTickChildWnd::SetOwnerDeferredUpdate()
{
    if (CTickPaneWnd* const pane = GetEnclosingTickPane()) pane->SetDeferredUpdate();
}

void CTickChildWnd::SetOwnerModified()
{
    if (CTickPaneWnd* const pane = GetEnclosingTickPane()) pane->MarkPageModified(PageChange::View);
}

const CColorSet& CTickChildWnd::GetColorSet() const { return GetOwnerColorSet(*this); }

COLORREF CTickChildWnd::GetColor(color::Slot slot) const { return GetColorSet().GetColor(slot); }

const CFontRef& CTickChildWnd::GetModeFont(FontKind kind, int steps) const
{
    static const auto* const usual = new CTickModeData; // never freed: its fonts must not outlive the toolkit
    // Without a pane the default settings supply the fonts, so measuring still gives usable sizes.
    const CTickModeData* const settings = GetPaneModeData();
    return (settings ? settings : usual)->GetFont(kind, steps);
}

int CTickChildWnd::GetRowHeight(int steps) const
{
    // Texts and digits share rows, so the taller of the two fonts decides.
    return std::max(GetFontHeight(FontKind::Text, steps), GetFontHeight(FontKind::Digits, steps)) + 1;
}

int CTickChildWnd::GetTextWidth(FontKind kind, std::string_view text, int steps) const
{
    return GetModeFont(kind, steps).GetTextExtent(text).cx;
}

// --- Painting

void CTickChildWnd::InvalidateSoon()
{
    constexpr int kPause = 50; // milliseconds
    // While the pause runs, news only leaves a mark. With news at 0, 10 and 30 milliseconds the
    // first is shown at once, and the other two together when the pause ends at 50. An arriving
    // symbol skips the wait.
    isRepaintDue_ = pause_.IsRunning() && !IsSymbolArriving();
    if (isRepaintDue_) return;
    // Leaves before the pause is started: the owner now remembers the update, and the view hears
    // of it through OnResumeUpdate.
    if (IsOwnerUpdateSuspended()) return SetOwnerDeferredUpdate();
    ShowNews();
    pause_.StartOnce(kPause);
}

bool CTickChildWnd::IsSymbolArriving() const
{
    const CTickPaneWnd* const pane = GetEnclosingTickPane();
    return pane && pane->IsSymbolArriving();
}

void CTickChildWnd::OnPauseOver()
{
    // Must come before InvalidateSoon, which would take a running pause as a reason to set the
    // mark again instead of repainting.
    pause_.Stop();
    if (isRepaintDue_) InvalidateSoon();
}

void CTickChildWnd::OnPaint()
{
    // Constructed even when the owner is not ready, because this validates the window; otherwise
    // Windows would keep sending WM_PAINT.
    CPaintDC dc(*this);
    // The qualified call bypasses overrides, which may count on a ready owner, and just fills the
    // ground.
    if (!IsOwnerReady()) return CTickChildWnd::OnPaintPrepare(dc);
    OnPaintPrepare(dc);
    OnPaintDraw(dc);
    OnPaintFinish(dc);
}

void CTickChildWnd::OnPaintPrepare(CDC& dc) { dc.FillSolidRect(GetClientRect(), GetColor(color::Ground)); }

void CTickChildWnd::DrawNotice(CDC& dc, const CString& text) const
{
    dc.FillSolidRect(GetClientRect(), GetColor(color::Ground));
    const CDCFontSelector font(dc, GetModeFont(FontKind::Text).GetFont());
    const CColorText ink(dc, GetColor(color::Text));
    dc.DrawText(text, GetClientRect(), DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS);
}

bool CTickChildWnd::IsSubchartShown() const
{
    const CTickModeData* const settings = GetPaneModeData();
    if (!settings) return false;
    const auto* const pane = dynamic_cast<const CTickPaneWnd*>(GetOwnerPane());
    // A view whose owner is not the pane itself, such as a chart inside another view, counts as
    // shown. Directly in the pane, only the single layout can lack it, namely when the pane
    // resolves the chosen kind to another one.
    return !pane || settings->GetCurrentLayout() != ticklayout::Single ||
           pane->ResolveKind(settings->subchart) == settings->subchart;
}

bool CTickChildWnd::DrawUnsupportedNotice(CDC& dc)
{
    const CTickModeData* const settings = GetPaneModeData();
    if (!settings || IsSubchartShown()) return false;
    const int kind = settings->subchart;
    const bool hasOwnPage = kind == tickview::BlockTrades || kind == tickview::CombinedBlockTrades;
    if (hasOwnPage && !GetAppSettings().editsSystemPages) DrawNotice(dc, text::BlockTradesElsewhere);
    else DrawNotice(dc, Format(text::ViewNotSupported, GetViewName(kind)));
    return true;
}

CString CTickChildWnd::GetDataNotice(const CStockKey& key) const
{
    const int right = key.GetField(field::Authorisation);
    const bool isWithheld =
        CExchAuthUtil::IsTWClose(right) && CExchAuthUtil::IsInTradingTime(key.GetField(field::State));
    // IsEOD brings a notice at any hour, IsTWClose only during trading time. Where both hold, the
    // text for the latter wins.
    if (!CExchAuthUtil::IsEOD(right) && !isWithheld) return {};
    const CString own = GetViewName(kind_); // the chart inside another view has none
    return (own.empty() ? GetViewName(tickview::Chart) : own) +
           CString(isWithheld ? text::AfterCloseOnly : text::NoDataOfToday);
}

bool CTickChildWnd::DrawDataNotice(CDC& dc, const CStockKey& key) const
{
    const CString notice = GetDataNotice(key);
    if (!notice.empty()) DrawNotice(dc, notice);
    return !notice.empty();
}

// Below the notice, in the middle.
void CTickChildWnd::PlaceLink()
{
    const CStockKey* const key = GetCurrentStockAttr();
    const bool hasNotice = key && IsSubchartShown() && !GetDataNotice(*key).empty();
    const CMainFrame* const main = hasNotice ? GetOwnerFrame(*this) : nullptr;
    // Asked again on each call, so the link disappears once the notice is gone or nobody can show
    // the day.
    if (!main || !SendMessage(main->GetSafeHwnd(), WM_FINDDAYELSEWHERE(key->GetID()))) return link_.reset();
    if (!link_) {
        link_ = std::make_unique<CLinkStatic>();
        link_->Create(*this, kLink);
    }
    const CString label = text::OpenCompanion;
    const int width = GetTextWidth(FontKind::Text, label), height = GetFontHeight(FontKind::Text);
    const CPoint center = GetClientRect().CenterPoint();
    link_->SetLinkText(label);
    link_->SetFont(GetModeFont(FontKind::Text).GetFont());
    link_->SetBackColor(GetColor(color::Ground));
    link_->SetLinkColor(GetColor(color::AddressText));
    // The notice is centred on the middle of the window, and the link starts one text height below
    // that. With a height of 16 and a centre at 100, the notice takes 92 to 108 and the link 116
    // to 134.
    link_->MoveWindow(CRect{0, 0, width, height + 2}.Offset({center.x - width / 2, center.y + height}));
}

bool CTickChildWnd::IsEODOrClosed() const
{
    const CStockKey* const key = GetCurrentStockAttr();
    const int right = key ? key->GetField(field::Authorisation) : kNoInt;
    // Unlike GetDataNotice this ignores the trading time, so it also holds when no notice is
    // shown.
    return CExchAuthUtil::IsEOD(right) || CExchAuthUtil::IsTWClose(right);
}

// --- The mouse: tables and lists are nothing to the drawing tools

void CTickChildWnd::OnMouseMove(Keys keys, CPoint at)
{
    // Otherwise the event ends here and does not reach the tools, as with the two presses below.
    if (UsesDrawingTools()) CToolPaneBase::OnMouseMove(keys, at);
}

void CTickChildWnd::OnLButtonDown(Keys keys, CPoint at)
{
    if (UsesDrawingTools()) CToolPaneBase::OnLButtonDown(keys, at);
}

void CTickChildWnd::OnLButtonDblClk(Keys keys, CPoint at)
{
    if (UsesDrawingTools()) CToolPaneBase::OnLButtonDblClk(keys, at);
}
