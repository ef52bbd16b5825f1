/*
 * Shows one article under a title bar that it paints itself, with three buttons at the right of
 * the bar. The constructor ties the button commands and the page's notifications to handlers, most
 * of which pass the event on to the owning pane or to the page. The headline is kept by the page:
 * painting, tool tip and mailing read it back from there. Fonts come in through ApplySettings, and
 * both the look of the page and the height of the title bar follow from them.
 */
#include "news/pane/NewsDetailWnd.h"

#include "draw/ColorSet.h"
#include "draw/Scrolling.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "model/ModeData.h"
#include "news/pane/NewsPaneWnd.h"
#include "panes/OwnerColors.h"
#include "panes/PaneMessages.h"
#include "resources/commands/News.h"
#include "resources/menus/News.h"
#include "resources/pictures/News.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/News.h"
#include "symbols/SymbolResolution.h"
#include "ui/DC.h"
#include "ui/Menu.h"

namespace
{
constexpr int kButton = 16, kTitleMargin = 8, kMailImage = 2;
} // namespace

CNewsDetailWnd::CNewsDetailWnd(CNewsPaneWnd& pane) : pane_(pane)
{
    using Me = CNewsDetailWnd;
    // Closing goes through the pane because it keeps the flag for the article, lays out its parts
    // again and moves the focus.
    On(cmd::CloseArticle, [this] { pane_.ShowDetail(false); });
    // The check mark itself is the state: IsPinned reads it back, and no other flag has to be kept
    // in step.
    On(cmd::KeepArticle, [this] { keep_.SetCheck(!keep_.GetCheck()); });
    // Without article text nothing is mailed, and the headline is not touched.
    On(cmd::MailShownArticle, [this] {
        if (!page_.GetArticle().empty()) mailer_.SendArticle(page_.GetHeadline()->title, page_.GetArticle());
    });
    On(cmd::CopyArticleText, [this] { page_.Copy(); });
    On(cmd::SelectArticleText, [this] { page_.SelectAll(); });
    On(WM_COLORSCHANGED, &Me::ApplyLook);
    On(kPage, HCN_ACTIVATED, &Me::OnActivated);
    On(kPage, HCN_SYMBOLCLICK, &Me::OnSymbolClick);
    On(kPage, HCN_SYMBOLDBLCLK, &Me::OpenSymbol);
    On(kPage, HCN_SYMBOLMENU, &Me::OnSymbolMenu);
    On(kPage, HCN_LINK, &Me::OnLink);
}

// The window goes while the members still live. In a base destructor the buttons and the page
// would already be gone.
CNewsDetailWnd::~CNewsDetailWnd() { DestroyWindow(); }

bool CNewsDetailWnd::OnCreate()
{
    // The buttons get the command numbers as their ids, the page gets kPage, and the constructor
    // has bound its handlers to the same numbers. The first failure stops the chain.
    if (!close_.Create(*this, cmd::CloseArticle.value) || !keep_.Create(*this, cmd::KeepArticle.value) ||
        !mail_.Create(*this, cmd::MailShownArticle.value) || !page_.Create(*this, kPage.value) ||
        !mailer_.Create(*this))
        return false;
    // The focus belongs to this window, whose OnKeyDown scrolls and copies for the page.
    page_.SetNoFocus(true);
    close_.SetToolTip(text::CloseArticle);
    keep_.InitBitmap(bitmap::KeepArticle, {kButton, kButton}, 0);
    keep_.SetToolTip(text::KeepArticle);
    mail_.SetBitmap(bitmap::ArticleButtons, kMailImage);
    mail_.SetToolTip(text::MailArticle);
    ApplyLook();
    return true;
}

void CNewsDetailWnd::ApplySettings(const CModeData& settings)
{
    // Fonts first: ApplyLook builds the look of the page from them, and Layout takes the title
    // height from them.
    fonts_.SetFontFaces(settings.textFont, settings.digitFont);
    fonts_.SetFontSize(settings.fontSize);
    ApplyLook();
    Layout();
}

void CNewsDetailWnd::ApplyLook()
{
    // Runs again at WM_COLORSCHANGED, so the colors are fetched here each time and not kept.
    const CColorSet& colors = GetOwnerColorSet(*this);
    for (CKYIconButton* const button :
         {static_cast<CKYIconButton*>(&close_), static_cast<CKYIconButton*>(&keep_), &mail_}) {
        button->ColorSetChange(colors.GetKind());
        button->SetBkColor(colors.GetColor(color::ArticleTitleGround));
    }
    page_.SetLook(MakeArticleLook(fonts_, colors, color::ArticleGround));
    Invalidate();
}

CRect CNewsDetailWnd::GetTitleRect() const
{
    // With a text font 13 high the button decides: 16 + 4 = 20. With one 22 high it is 22 + 4 =
    // 26.
    const int height = std::max(fonts_.GetFont(FontKind::Text).GetHeight(), kButton) + kTitleMargin / 2;
    return {0, 0, GetClientRect().right, height};
}

void CNewsDetailWnd::Layout()
{
    const CRect title = GetTitleRect(), all = GetClientRect();
    const int top = (title.bottom - kButton) / 2;
    // From right to left: in a window 300 wide, close takes 283 to 299, keep 267 to 283 and mail
    // 251 to 267.
    int right = all.right - 1;
    for (CWnd* const button : {static_cast<CWnd*>(&close_), static_cast<CWnd*>(&keep_), static_cast<CWnd*>(&mail_)}) {
        button->MoveWindow({right - kButton, top, right, top + kButton});
        right -= kButton;
    }
    // In a window lower than its title bar the page gets no height, rather than a negative one.
    page_.MoveWindow({0, title.bottom, all.right, std::max(all.bottom, title.bottom)});
    Invalidate();
}

void CNewsDetailWnd::OnPaint()
{
    CPaintDC dc(*this);
    const CColorSet& colors = GetOwnerColorSet(*this);
    const CRect title = GetTitleRect();
    // OnEraseBkgnd does nothing, so the whole area has to be filled here.
    dc.FillSolidRect(GetClientRect(), colors.GetColor(color::ArticleGround));
    // An inactive pane is tested first, so it outranks the focus.
    const color::Slot ground = !pane_.IsActivePane() ? color::InactiveArticleTitle
                               : HasFocus()          ? color::FocusedNews
                                                     : color::ArticleTitleGround;
    dc.FillSolidRect(title, colors.GetColor(ground));
    if (!page_.GetHeadline()) return;
    const CDCFontSelector font(dc, fonts_.GetFont(FontKind::Text).GetFont());
    const CColorText ink(dc, colors.GetColor(color::Text));
    const CBkMode transparent(dc, TRANSPARENT);
    // Leaves 3 * 16 + 2 = 50 at the right for the buttons: at a width of 300 the text ends at 250,
    // just before the mail button. DT_NOPREFIX draws an ampersand in a title as it is.
    dc.DrawText(Trim(page_.GetHeadline()->title),
                {2, title.top, title.right - 3 * kButton - 2, title.bottom},
                DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}

std::optional<ToolTip> CNewsDetailWnd::OnToolHitTest(CPoint at)
{
    if (!page_.GetHeadline() || !GetTitleRect().Contains(at)) return {};
    return ToolTip{GetTitleRect(), Trim(page_.GetHeadline()->title)};
}

void CNewsDetailWnd::ShowHeadline(const HeadlinePtr& headline)
{
    page_.Show(headline);
    // The title is painted by this window, not by the page, so it must be drawn again too.
    Invalidate();
}

void CNewsDetailWnd::OnKeyDown(Key key)
{
    // The pane's OnSetFocus passes the focus on to the headlines, or back here when the pane has
    // an article and no headlines.
    if (key.code == VK_SPACE) return pane_.SetFocus();
    if (key.held.control && key.code == 'C') return page_.Copy();
    if (key.held.control && key.code == 'A') return page_.SelectAll();
    if (const std::optional<ScrollCode> code = GetScrollCode(key)) page_.Scroll(*code);
    else CWnd::OnKeyDown(key);
}

void CNewsDetailWnd::OnActivated()
{
    pane_.ActivateFrame();
    SetFocus();
}

void CNewsDetailWnd::OnSymbolClick(const CString& symbol)
{
    pane_.ActivateFrame();
    // The text of the article holds a symbol as somebody typed it. If it can't be resolved, the
    // pane keeps its symbol.
    if (const std::optional<CString> id = LookUpTypedSymbol(symbol)) pane_.SelectSymbol(*id, nullptr);
}

void CNewsDetailWnd::OpenSymbol(const CString& symbol)
{
    if (const std::optional<CString> id = LookUpTypedSymbol(symbol)) pane_.LinkSymbol({.symbol = *id, .opens = true});
}

void CNewsDetailWnd::OnSymbolMenu(const CString& symbol)
{
    pane_.ActivateFrame();
    // With a symbol its own menu opens. Without one, selected text gets the article's menu, and
    // otherwise the base class handles it as a usual context menu.
    if (!symbol.empty()) return ShowArticleSymbolMenu(*GetOwnerFrame(*this), symbol);
    if (page_.GetSelection().empty()) return CWnd::OnContextMenu(GetCursorPos());
    CMenu(menu::ArticleText).TrackPopupMenu(GetCursorPos(), *this);
}

void CNewsDetailWnd::OnLink(const CString& address) { GetOwnerFrame(*this)->GetLinks().PostWebLink(address); }
