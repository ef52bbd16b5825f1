/*
 * Puts a page for one symbol under a band that holds the symbol's name and two strips of indices.
 * A symbol comes in as text through SetSymbol, which hands it to the page and writes what the page
 * then holds back into the document's link. The page owns the symbol, the list and the fonts; the
 * view asks it for them whenever it draws, lays out or answers a command. The same view also works
 * without a document, as a guest in a pane, and then leaves links and message translation to its
 * host.
 */
#include "tick/hongkong/HKModuleViewWnd.h"

#include "draw/ColorSet.h"
#include "frame/MainFrame.h"
#include "kyStock/StockAttr.h"
#include "kyStock/SymbolKinds.h"
#include "pages/Doc.h"
#include "panes/OwnerColors.h"
#include "panes/PaneMessages.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Symbols.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "ui/DC.h"
#include "web/company/BaseAttrWnd.h"

namespace
{
const RuntimeClass<CHKModuleViewWnd> record;

constexpr int kMarketsId = 1, kIndustriesId = 2;
constexpr int kMargin = 3;
constexpr int kLarger = 1; // the name's font

// The symbol of the page that he came from, if it is one for this page.
ListedSymbol GetFirstSymbol(const CString& query)
{
    const std::optional<ListedSymbol> former = ListedSymbol::FromContext(query);
    const CStaticKey key(former ? former->id : CString());
    return IsHKStockType(key.GetSymbolType(), key.GetSubType()) ? *former : ListedSymbol::Parse(query);
}
} // namespace

CHKModuleViewWnd::CHKModuleViewWnd()
{
    using Me = CHKModuleViewWnd;
    On(WM_SETSYMBOL, &Me::SetSymbol);
    On(WM_COLORSCHANGED, &Me::OnColorsChanged);
    // Each font command is enabled only while a further step in its direction is possible.
    On(cmd::LargerFont, [this] { StepFont(1); }).When([this] {
        return CanStepFontSize(page_.GetModeData()->fontSize, true);
    });
    On(cmd::SmallerFont, [this] { StepFont(-1); }).When([this] {
        return CanStepFontSize(page_.GetModeData()->fontSize, false);
    });
    On(cmd::DefaultFont, [this] {
        page_.TakeFontSize(0);
        ApplyFonts();
    });
    // The command is captured by value, since the handlers outlive the loop variable. The page
    // both carries it out and says whether it is enabled.
    for (const CommandId command :
         {cmd::AddToList, cmd::PreviousSymbol, cmd::NextSymbol, cmd::ShowInMyTrendPage, cmd::ShowInMyAnalysisPage})
        On(command, [this, command] { page_.ExecuteCommand(command); }).When([this, command] {
            return page_.GetCommandFace(command).IsEnabled();
        });
}

// The window is destroyed while the page and the strips, its children, are still alive.
CHKModuleViewWnd::~CHKModuleViewWnd() { DestroyWindow(); }

bool CHKModuleViewWnd::OnCreate()
{
    // The strips get owner and id before they are created; the first creation that fails ends the
    // chain and makes the whole fail.
    markets_.SetOwner(this, kMarketsId);
    industries_.SetOwner(this, kIndustriesId);
    return page_.Create(*this) && markets_.EnsureChildViewCreated(*this) && industries_.EnsureChildViewCreated(*this);
}

void CHKModuleViewWnd::InitialUpdate()
{
    // Hosted in a pane there is no document, so neither a first symbol nor a tab state is taken
    // here.
    if (const CkyDoc* const document = GetDocument()) {
        SetSymbol(GetFirstSymbol(document->GetLink().GetQuery()).ToText());
        page_.RestoreTabState(document->GetLink().GetViewState());
    }
    Layout();
    page_.ShowWindow(true);
    page_.OnInitialUpdate();
}

void CHKModuleViewWnd::OnShowStateChanged(bool shown)
{
    page_.Activate(shown);
    // A strip that OnPageChanged has hidden is not woken when the view is shown.
    for (CTickIndexWnd* const strip : GetStrips())
        strip->OnShowView(shown && strip->IsWindowVisible());
}

CString CHKModuleViewWnd::GetViewState() const { return page_.GetTabStateText(); }

// --- The symbol

CString CHKModuleViewWnd::GetSymbolListText() const
{
    const CListID& list = page_.GetModeData()->watchListID;
    // A list of this type is left out of the link; read back, a text without a list keeps the one
    // in use.
    return list.GetType() == kListSymbols ? CString() : list.ToString();
}

// The link follows, so that he finds this symbol again on his way back.
bool CHKModuleViewWnd::SetSymbol(const CString& text)
{
    const ListedSymbol symbol = ListedSymbol::Parse(text);
    // A text without a symbol changes nothing.
    if (symbol.id.empty()) return false;
    // Starting from the present list keeps it when the text names none. A list text that
    // FromString cannot read is taken as the name of a user list.
    CListID list = page_.GetModeData()->watchListID;
    if (!symbol.list.empty() && !list.FromString(symbol.list)) list = {kListUser, symbol.list};
    page_.ShowSymbol(symbol.id, list);
    CkyDoc* const document = GetDocument();
    if (document && page_.IsReady())
        document->FollowLink(Format("module://%s?%s",
                                    document->GetLinkPath(),
                                    ListedSymbol{page_.GetSymbolId(), GetSymbolListText()}.ToText()),
                             CkyDoc::History::Replace);
    return true;
}

void CHKModuleViewWnd::OnPageChanged()
{
    // While the page has only a notice to show, the strips are hidden and told so.
    const bool hasPage = page_.GetNotice().empty();
    for (CTickIndexWnd* const strip : GetStrips()) {
        strip->ShowWindow(hasPage);
        strip->OnShowView(hasPage);
    }
    Invalidate();
}

// --- The band above the page

CString CHKModuleViewWnd::GetName() const { return ConvertSymbolID(page_.GetSymbolId(), SymbolNaming::NameAndCode); }

CRect CHKModuleViewWnd::GetBandRect() const
{
    const CRect client = GetClientRect();
    // Two lines of the larger font: with a height of 20 the band takes 40 pixels, or less in a
    // lower window.
    const int height = 2 * page_.GetModeData()->GetFont(FontKind::Text, kLarger).GetHeight();
    return {client.left, client.top, client.right, std::min(client.top + height, client.bottom)};
}

CRect CHKModuleViewWnd::GetSymbolRect() const
{
    const CRect band = GetBandRect();
    const int width = page_.GetModeData()->GetFont(FontKind::Text, kLarger).GetTextExtent(GetName()).cx;
    // The name takes its own width but at most a quarter of the band: in 800 pixels a name of 150
    // ends at 153, one of 300 at 200. Drawing, hovering, clicks and the menu all use this
    // rectangle, so they agree on where the name is.
    return {band.left + kMargin, band.top, band.left + std::min(kMargin + width, band.Width() / 4), band.bottom};
}

void CHKModuleViewWnd::Layout()
{
    const CRect client = GetClientRect(), band = GetBandRect();
    const int quarter = band.Width() / 4;
    markets_.MoveWindow({quarter, band.top, 2 * quarter, band.bottom});
    // The second strip runs to the right edge and takes the remainder of the division: at 803
    // pixels it spans 400 to 803.
    industries_.MoveWindow({2 * quarter, band.top, band.right, band.bottom});
    page_.MoveWindow({client.left, band.bottom, client.right, client.bottom});
    Invalidate();
}

void CHKModuleViewWnd::OnPaint()
{
    CPaintDC dc(*this);
    const CColorSet& colors = GetOwnerColorSet(*this);
    const CFontRef& font = page_.GetModeData()->GetFont(FontKind::Text, kLarger);
    const CRect name = GetSymbolRect();
    const COLORREF ink = colors.GetSymbolTextColor(page_.GetSymbolId(), *GetStockMgr()->GetSymbolTableMgr());
    // The whole ground is filled here because OnEraseBkgnd does nothing.
    dc.FillSolidRect(GetClientRect(), colors.GetColor(color::Ground));
    const CDCFontSelector selected(dc, font.GetFont());
    const CColorText color(dc, ink);
    dc.DrawText(GetName(), name, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX);
    if (!isHovered_) return;
    // The underline lies just below the centred text: in a band from 0 to 40 with a font height of
    // 20 it is drawn at 31. It never leaves the band.
    const int line = std::min(name.top + (name.Height() + font.GetHeight()) / 2 + 1, name.bottom - 1);
    dc.FillSolidRect({name.left, line, name.right, line + 1}, ink);
}

void CHKModuleViewWnd::SetHovered(bool hovered)
{
    // Mouse moves come in streams; only a real change repaints.
    if (std::exchange(isHovered_, hovered) != hovered) Invalidate();
}

void CHKModuleViewWnd::OnLButtonDown(Keys, CPoint at)
{
    if (GetSymbolRect().Contains(at)) page_.LinkSymbol({.symbol = page_.GetSymbolId()});
}

// What it leads to steps through the same list.
void CHKModuleViewWnd::OnContextMenu(CPoint onScreen)
{
    const CRect name = GetSymbolRect();
    if (!page_.GetStockKey() || !name.Contains(ScreenToClient(onScreen))) return CChildViewWnd::OnContextMenu(onScreen);
    CTickPaneWnd* const outer = page_.FindOuterPane();
    (outer ? *outer : page_).ShowSymbolMenu(page_.GetSymbolId(), ClientToScreen({name.left, name.bottom}));
}

// --- Fonts and keys

void CHKModuleViewWnd::StepFont(int steps)
{
    page_.TakeFontSize(GetFontSizeStep(page_.GetModeData()->fontSize, steps));
    ApplyFonts();
}

void CHKModuleViewWnd::ApplyFonts()
{
    // The strips take the new fonts first; the layout follows because the height of the band
    // depends on the font.
    for (CTickIndexWnd* const strip : GetStrips())
        strip->OnSettingsChanged();
    Layout();
}

bool CHKModuleViewWnd::OnFunctionKey(const Key& key)
{
    const CPaneWnd::HotKey answer = page_.OnHotKey(key.code);
    // The page answers first. Only a key that it passes on reaches the general handler; any answer
    // other than Taken then counts as not handled.
    return answer == CPaneWnd::HotKey::PassOn ? HandleFunctionKey(key) : answer == CPaneWnd::HotKey::Taken;
}

// Within a pane the page around it has seen them already.
bool CHKModuleViewWnd::PreTranslateMessage(const Msg& msg)
{
    return !IsHosted() && CChildViewWnd::PreTranslateMessage(msg);
}
