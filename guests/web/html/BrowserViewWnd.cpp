/*
 * Hosts the HTML control of the web views and does what they have in common around it: style, font
 * size, keys for the history, and paper. A change of colors or fonts ends in Restyle, where the
 * derived class rebuilds its page through ApplyStyle, usually by way of ShowBody. Printing keeps
 * state between its calls: BeginPrinting makes the print and the text above it, PrintDraw draws
 * one page from both, and EndPrinting releases the print.
 */
#include "web/html/BrowserViewWnd.h"

#include "draw/Scrolling.h"
#include "frame/MainFrame.h"
#include "model/ModeData.h"
#include "pages/Doc.h"
#include "panes/OwnerColors.h"
#include "panes/PaneMessages.h"
#include "printing/PrintInfo.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Web.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolTexts.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"
#include "web/html/Style.h"

namespace
{
// As large as what stands in the page.
constexpr int kTextScale = 6;
constexpr int kTextSize = 16;
constexpr int kTextLine = 24;

// In dots: 6 * 24 = 144, or 0 without a text. BeginPrinting takes this from the room and PrintDraw
// moves the page down by it, so both have to use the same value.
int GetHeightOf(const CString& textAbove) { return textAbove.empty() ? 0 : kTextScale * kTextLine; }
} // namespace

CBrowserViewWnd::CBrowserViewWnd()
{
    using Me = CBrowserViewWnd;
    On(WM_COLORSCHANGED, &Me::Restyle);
    On(WM_FONTCHANGED, &Me::OnUsualFontsChanged);
    // The steps are offered only while there is a further size in that direction, and all three
    // commands only where FollowsFontSize agrees.
    On(cmd::LargerFont, [this] { ChangeFont(&CModeFontSet::IncreaseFontSize); }).When([this] {
        return CanStepFont(true);
    });
    On(cmd::SmallerFont, [this] { ChangeFont(&CModeFontSet::DecreaseFontSize); }).When([this] {
        return CanStepFont(false);
    });
    On(cmd::DefaultFont, [this] { ChangeFont(&CModeFontSet::ResetFontSize); }).When(&Me::FollowsFontSize);
}

CBrowserViewWnd::~CBrowserViewWnd() = default;

bool CBrowserViewWnd::OnCreate()
{
    html_.SetBkColor(GetColors().GetColor(color::Ground));
    // GetFrame dereferences the owner frame, so a window without one is refused before the control
    // is made.
    return GetOwnerFrame(*this) && html_.Create(*this, kHtml.value) && GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
}

void CBrowserViewWnd::OnDestroy()
{
    // The external object can be the view itself, as in CFixViewExWnd, so the control has to let
    // go of it before the view ends.
    html_.SetHtmlExternal(nullptr);
    if (CStockMgr* const stocks = GetStockMgr()) stocks->RemoveNotifyWnd(GetSafeHwnd());
}

void CBrowserViewWnd::OnEraseBkgnd(CDC& dc) { dc.FillSolidRect(GetClientRect(), GetColors().GetColor(color::Ground)); }

int CBrowserViewWnd::GetFontSize() const { return GetFontSizeInUse(fonts_.GetFontSize()); }
const CColorSet& CBrowserViewWnd::GetColors() const { return GetOwnerColorSet(*this); }
CMainFrame& CBrowserViewWnd::GetFrame() { return *GetOwnerFrame(*this); }
CString CBrowserViewWnd::GetCssType() const { return BuildCssType(GetColors(), GetFontSize()); }

void CBrowserViewWnd::ShowBody(const CString& body)
{
    // The colors may have changed since OnCreate, so the ground is set again with each page.
    html_.SetBkColor(GetColors().GetColor(color::Ground));
    html_.SetHTML(WrapHtml(GetCssType(), body));
}

void CBrowserViewWnd::SetViewTitle(const CString& title)
{
    constexpr int kLongest = 100; // menus show it, and are as wide
    // A view in a pane has no document and so no title. An empty title leaves the former one.
    if (GetDocument() && !title.empty()) GetDocument()->SetTitleAndHistory(MbCut(title, kLongest));
}

void CBrowserViewWnd::ScrollByKey(const Key& key)
{
    if (const std::optional<ScrollCode> code = GetScrollCode(key)) html_.Scroll(*code);
}

bool CBrowserViewWnd::PreTranslateMessage(const Msg& msg)
{
    if (CChildViewWnd::PreTranslateMessage(msg)) return true;
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    return pressed && StepThroughHistory(std::get<Key>(*pressed));
}

// The program's own history, which the engine knows nothing of. Posted, because the step may end this window.
bool CBrowserViewWnd::StepThroughHistory(const Key& key)
{
    const bool isStep = key.code == VK_LEFT || key.code == VK_RIGHT;
    // Only Alt with an arrow is a step; with Control or Shift as well, the key is left to others.
    if (!isStep || !key.held.alt || key.held.control || key.held.shift) return false;
    PostMessage(GetFrame().GetSafeHwnd(), WM_COMMAND(key.code == VK_LEFT ? cmd::GoBack : cmd::GoForward));
    return true;
}

// --- Style

void CBrowserViewWnd::ApplyModeFonts(const CModeData& settings)
{
    fonts_.SetFontSize(settings.fontSize);
    fonts_.SetFontFaces(settings.textFont, settings.digitFont);
    Restyle();
}

void CBrowserViewWnd::OnUsualFontsChanged()
{
    fonts_.SetFontSize(fonts_.GetFontSize());
    Restyle();
}

void CBrowserViewWnd::ChangeFont(bool (CModeFontSet::*change)())
{
    // Restyle may load the whole page again, so it runs only when the size has really changed.
    if ((fonts_.*change)()) Restyle();
}

void CBrowserViewWnd::Restyle()
{
    // The new fonts must be set before this. Layout may measure with them, as in CTeleViewWnd,
    // ApplyStyle rebuilds the page, and Invalidate repaints what the window draws itself.
    Layout();
    ApplyStyle();
    Invalidate();
}

// --- Printing

int CBrowserViewWnd::PreparePrint(CSize room)
{
    // The window may be gone when MakePrint returns. The result therefore stays in a local
    // variable until that is tested, and no member is touched before.
    const WndPtr<CBrowserViewWnd> self(this);
    std::optional<CHtmlPrint> print = html_.MakePrint(room);
    if (!self || !GetSafeHwnd()) return 0;
    print_ = std::move(print);
    if (print_) return print_->GetPageCount();
    ShowMessage(this, text::NoWebPageToPrint, MB_ICONINFORMATION);
    return 0;
}

void CBrowserViewWnd::PrintPage(CDC& dc, int page) const
{
    if (print_) print_->PrintPage(dc, page);
}

bool CBrowserViewWnd::BeginPrinting(CPrintInfo& info)
{
    // The text comes first, because its height reduces the room: of 7000 dots, 6856 are left for
    // the page.
    printedText_ = GetTextAbove();
    const CSize room = info.GetRoom().Size();
    info.pageCount = PreparePrint({room.cx, room.cy - GetHeightOf(printedText_)});
    return info.pageCount > 0;
}

void CBrowserViewWnd::PrintDraw(CDC& dc, const CPrintInfo& info)
{
    // The text is drawn in units of six dots, so the width of the room is divided by the same
    // scale.
    ScaleToSheet(dc, info, kTextScale);
    const CDCFontSelector font(dc, CFont({.height = -kTextSize}));
    const CColorText ink(dc, GetSchemeColor(color::PrintedText, kPaperScheme));
    const CBkMode transparent(dc, TRANSPARENT);
    dc.DrawText(printedText_,
                {0, 0, info.GetRoom().Width() / kTextScale, kTextLine},
                DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS);
    // Back to single dots for the page itself, whose origin lies below the text. The scale has to
    // be reset before the origin is moved.
    ScaleToSheet(dc, info, 1);
    dc.SetViewportOrg(info.GetRoom().TopLeft() + CPoint{0, GetHeightOf(printedText_)});
    PrintPage(dc, info.page);
}
