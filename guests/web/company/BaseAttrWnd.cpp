/*
 * Draws a one-line quote above a page and keeps the symbol, its list and its stock key together.
 * SetSymbol and Subscribe replace the key; while it is null the strip stays blank, its commands
 * are off and OnRvNotify tries to get one. LayoutItems works out texts and places afresh for
 * painting, hit testing and GetText, so these agree without a stored layout.
 */
#include "web/company/BaseAttrWnd.h"

#include "draw/FieldColors.h"
#include "draw/Fonts.h"
#include "draw/Formats.h"
#include "draw/QuoteFields.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "kyStock/SymbolKinds.h"
#include "kyUtil/DialogGuard.h"
#include "menus/SymbolMenu.h"
#include "pages/LinkQuery.h"
#include "panes/OwnerColors.h"
#include "program/FrameMgr.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Symbols.h"
#include "resources/texts/Tick.h"
#include "resources/texts/Web.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"

namespace
{
constexpr int kStripId = 9655;
constexpr int kMargin = 3, kGap = 10;

CListID ToListID(const CString& text)
{
    // Set up as a watch list whose id is the whole text, before FromString reads the form that
    // names a type.
    CListID list(kListUser, text);
    list.FromString(text);
    return list;
}
} // namespace

ListedSymbol ListedSymbol::Parse(const CString& text)
{
    const CString both = text.substr(0, text.find(';'));
    // The added bar makes the search succeed in any case. "2330.TW|5,12;x" is first cut to
    // "2330.TW|5,12" and gives id 2330.TW and list 5,12; plain "2330.TW" finds the added bar at 7
    // and leaves the list empty.
    const int bar = Find(both + "|", "|");
    return {Trim(Left(both, bar)), Mid(both, bar + 1)};
}

std::optional<ListedSymbol> ListedSymbol::FromContext(const CString& link)
{
    const std::optional<CString> context = FindPageContext(link);
    return context ? std::optional(Parse(*context)) : std::nullopt;
}

CString ListedSymbol::ToText() const { return list.empty() ? id : id + "|" + list; }

CBaseAttrWnd::CBaseAttrWnd(const CModeFontSet& fonts) : fonts_(fonts)
{
    using Me = CBaseAttrWnd;
    On(cmd::AddToList, &Me::AddToSymbolList).When(&Me::HasKey);
    On(cmd::InsertSymbol, &Me::AddToSymbolList).When(&Me::HasKey);
    On(cmd::ShowInMyTrendPage, [this] { ShowInOwnPage(linktype::MyTrendPage); }).When(&Me::HasKey);
    On(cmd::ShowInMyAnalysisPage, [this] { ShowInOwnPage(linktype::MyAnalysisPage); }).When(&Me::HasKey);
}

bool CBaseAttrWnd::Create(CWnd& parent)
{
    return CWnd::Create({.parent = &parent, .id = kStripId, .style = WS_CHILD | WS_VISIBLE});
}

void CBaseAttrWnd::LayOutAbove(CWnd& page)
{
    const CRect all = page.GetParent() ? page.GetParent()->GetClientRect() : CRect();
    // One line of text with a margin above and below: a font 20 high makes a strip of 26.
    const int height = fonts_.GetFont(FontKind::Text).GetHeight() + 2 * kMargin;
    MoveWindow({0, 0, all.right, height});
    // The bottom never lies above the top: in a parent only 15 high, a strip of 26 leaves the page
    // an empty rectangle from 26 to 26.
    page.MoveWindow({0, height, all.right, std::max(all.bottom, height)});
    Invalidate();
}

// --- The symbol

void CBaseAttrWnd::SetSymbol(ListedSymbol symbol)
{
    symbol_ = std::move(symbol);
    // Passes the present state on, so a subscribed strip gets a key for the new symbol, and an
    // unsubscribed one merely drops the old key.
    Subscribe(subscribes_);
}

void CBaseAttrWnd::Subscribe(bool subscribes)
{
    subscribes_ = subscribes;
    std::shared_ptr<CStockKey> key;
    // Whatever CreateStockKey leaves behind on failure is cleared in the else branch, so key_ is
    // either a key that was created in full or null. An empty id is not even tried.
    if (subscribes && !symbol_.id.empty() && GetStockMgr()->CreateStockKey(symbol_.id, key)) key->UpdateQuote();
    else key.reset();
    key_ = std::move(key);
    Invalidate();
}

bool CBaseAttrWnd::OnRvNotify(const RvNotify& notify)
{
    // With a key the answer is false whatever the notification says; callers take true as the sign
    // to load their page, which should happen once, when the key appears.
    if (key_) {
        if (key_->OnRvSDataNotify(notify)) Invalidate();
        return false;
    }
    // An unsubscribed strip passes false here and stays without a key, so it reports nothing new.
    if (notify.ConcernsSymbols()) Subscribe(subscribes_);
    return HasKey();
}

// A symbol that is not in the list goes on to its first one.
CString CBaseAttrWnd::GetNeighbour(int step, Ends ends) const
{
    CListID id = ToListID(symbol_.list);
    const std::shared_ptr<CStockList> list = symbol_.list.empty() ? nullptr : GetStockMgr()->CreateList(id);
    if (!list || list->GetCount() == 0) return {};
    const int place = list->FindSymbol(symbol_.id);
    // Stepping back from a symbol outside the list finds nothing with Ends::Stop, whereas
    // Ends::Wrap goes to the first symbol in either direction.
    if (place < 0) return step > 0 || ends == Ends::Wrap ? list->GetSymbolID(0) : CString();
    // The count is added because % keeps the sign in C++: from place 0 of 5, step -1 gives (0 - 1
    // + 5) % 5 = 4, the last symbol. With Ends::Stop the index may be -1 or the count, and
    // GetSymbolID has to answer that with an empty text.
    return list->GetSymbolID(ends == Ends::Wrap ? (place + step + list->GetCount()) % list->GetCount() : place + step);
}

bool CBaseAttrWnd::IsBasicAnalysisSupported()
{
    constexpr const char* kQuickWatchView = "27";
    // Built from the id alone, so the question can be answered without a subscription. The strip
    // must already stand in a main window, whose menu configuration is read next.
    const CStaticKey key(symbol_.id);
    const CMenuConfig& config = GetOwnerFrame(*this)->GetFrameManager().GetMenuConfig();
    return key.IsKnown() && Find(config.GetTickModes(key.GetSymbolType(), key.GetSubType()), kQuickWatchView) >= 0;
}

// --- Commands

bool CBaseAttrWnd::HandleCodeInput(const CString& code)
{
    constexpr int kHongKongModule = 16;
    // Other codes are left to the caller. This one counts as handled even if it ends in the
    // message below.
    if (code != "*999") return false;
    CLinkOpener& links = GetOwnerFrame(*this)->GetLinks();
    const CString link = Format("module://%d?%s", kHongKongModule, symbol_.ToText());
    if (key_ && IsHKStockType(key_->GetSymbolType(), key_->GetSubType()) && links.CanOpenLink(link))
        links.PostLink(link);
    else ShowMessage(this, text::NoHongKongView, MB_ICONINFORMATION);
    return true;
}

void CBaseAttrWnd::AddToSymbolList()
{
    // A local of the whole function, so that the guard lasts as long as the dialog opened below.
    CSingleDBChecker guard;
    if (!guard.Check(this)) return;
    const CListID list = ToListID(symbol_.list);
    GetStockMgr()->GetSymbolListMgr()->DoSymbolAddUI(
        this, CString(symbol_.id), list.GetType() == kListUser ? list.GetID() : CString());
}

void CBaseAttrWnd::ShowInOwnPage(int linkType)
{
    GetOwnerFrame(*this)->GetLinks().OpenTypedLink(linkType, symbol_.ToText());
}

// --- Drawing

std::vector<CBaseAttrWnd::Item> CBaseAttrWnd::LayoutItems() const
{
    if (!key_) return {};
    const CColorSet& colors = GetOwnerColorSet(*this);
    const CFontRef& font = fonts_.GetFont(FontKind::Text);
    const COLORREF plain = colors.GetColor(color::Text);
    std::vector<Item> items;
    // Places each item to the right of the last one. A name 50 wide takes 3 to 53, and the next
    // item starts at 63. The name must be added first, because hit testing, the hover line and the
    // menu use the front item.
    const auto add = [&](const CString& text, COLORREF ink, color::Slot ground = color::Ground) {
        const int left = items.empty() ? kMargin : items.back().rect.right + kGap;
        const CRect rect{left, kMargin, left + font.GetTextExtent(text).cx, kMargin + font.GetHeight()};
        items.push_back({text, ink, colors.GetColor(ground), rect});
    };
    const auto read = [this](int field) { return ReadTradedValue(*key_, field); };
    const CQuoteFieldValue price = read(field::Price), change = read(field::Change);
    const PriceLimit limit = GetPriceLimit(*key_, price.value);
    // Used for the change and its ratio alike, so the two never differ in colour.
    const COLORREF changeInk = GetChangeColor(colors, change.value);

    add(ConvertSymbolID(key_->GetID()), colors.GetSymbolTextColor(key_->GetID(), *GetStockMgr()->GetSymbolTableMgr()));
    add(read(field::Time).text, plain);
    add(text::StripPrice, plain);
    // At a price limit the price also gets a ground of its own; otherwise it has that of the
    // strip.
    add(price.text,
        GetPriceColor(colors, *key_, field::Price, price.value),
        limit == PriceLimit::Up     ? color::LimitUpGround
        : limit == PriceLimit::Down ? color::LimitDownGround
                                    : color::Ground);
    add(text::StripChange, plain);
    add(change.text, changeInk);
    add(text::StripChangeRatio, plain);
    add(read(field::ChangeRatio).text, changeInk);
    add(text::StripVolume, plain);
    add(read(field::Volume).text + GetVolumeUnitText(*key_), plain);
    add(text::StripTotalVolume, plain);
    add(read(field::TotalVolume).text + GetVolumeUnitText(*key_), plain);
    return items;
}

CString CBaseAttrWnd::GetText() const
{
    CString text;
    for (const Item& item : LayoutItems())
        text += item.text + "  ";
    return text;
}

void CBaseAttrWnd::OnPaint()
{
    CPaintDC dc(*this);
    // OnEraseBkgnd does nothing, so the whole ground has to be painted here, or old text would
    // show through.
    dc.FillSolidRect(GetClientRect(), GetOwnerColorSet(*this).GetColor(color::Ground));
    const CDCFontSelector font(dc, fonts_.GetFont(FontKind::Text).GetFont());
    const std::vector<Item> items = LayoutItems();
    for (const Item& item : items) {
        dc.FillSolidRect(item.rect, item.ground);
        dc.SetTextColor(item.color);
        dc.TextOut({item.rect.left, item.rect.top}, item.text);
    }
    if (!hover_ || items.empty()) return;
    const CRect& name = items.front().rect;
    // A line one pixel high along the name's lower edge, in the name's own colour, marks it as
    // something to click.
    dc.FillSolidRect({name.left, name.bottom - 1, name.right, name.bottom}, items.front().color);
}

// --- The name

bool CBaseAttrWnd::IsOnName(CPoint at) const { return key_ && LayoutItems().front().rect.Contains(at); }

void CBaseAttrWnd::SetHover(bool hover)
{
    // Mouse moves come in quick succession; only a real change causes a repaint.
    if (std::exchange(hover_, hover) != hover) Invalidate();
}

void CBaseAttrWnd::OnLButtonDown(Keys, CPoint at)
{
    // IsOnName is true only with a key, so key_ can be used here.
    if (IsOnName(at)) GetOwnerFrame(*this)->GetSymbolInput().ShowSymbol(key_->GetID());
}

void CBaseAttrWnd::OnContextMenu(CPoint onScreen)
{
    if (!IsOnName(ScreenToClient(onScreen))) return;
    CMainFrame& frame = *GetOwnerFrame(*this);
    // Must be set before the menu opens, since the frame and not this strip is the window given to
    // TrackPopupMenu. The text carries the list along with the symbol.
    frame.SetMenuSymbol(symbol_.ToText());
    CMenu menu = frame.GetSymbolMenu().CreateSymbolMenuForStock(*key_);
    menu.AppendSeparator();
    menu.Append(text::AddToList, cmd::AddToList);
    AppendAlertMenu(menu);
    const CRect name = LayoutItems().front().rect;
    // Opens at the lower left corner of the name, wherever on it the click was.
    menu.TrackPopupMenu(ClientToScreen({name.left, name.bottom}), frame);
}
