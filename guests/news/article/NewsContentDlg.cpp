/*
 * Shows a news article in a bar that belongs to the main frame, with buttons to save, print or
 * mail it and to change its font. The window is made with the first headline and used again for
 * later ones; closing it just hides the bar. Clicks on symbols and links in the page come back as
 * notifications and are passed on to the main frame. The font size is kept in the system
 * parameters, and ApplyLook brings it to the page together with the paper colours.
 */
#include "news/article/NewsContentDlg.h"

#include "base/SysParam.h"
#include "core/File.h"
#include "draw/Scrolling.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "kyCommon/FileDialog.h"
#include "kyUtil/DialogGuard.h"
#include "printing/PrintInfo.h"
#include "resources/commands/News.h"
#include "resources/pictures/News.h"
#include "resources/texts/Frame.h"
#include "resources/texts/News.h"
#include "resources/texts/Services.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"
#include "ui/Screen.h"

namespace
{
constexpr int kBarId = 0xE825;
constexpr int kButtonHeight = 22, kButtonMargin = 32;

// The commands of the buttons follow each other, and so do their pictures.
constexpr TextId kButtonTexts[] = {text::SaveArticle,
                                   text::PrintArticle,
                                   text::MailArticle,
                                   text::LargerArticleFont,
                                   text::SmallerArticleFont,
                                   text::DefaultArticleFont,
                                   text::CloseArticleWindow};
} // namespace

CNewsContentDlg::CNewsContentDlg(CMainFrame& owner) : owner_(owner)
{
    using Me = CNewsContentDlg;
    // Saving, printing and mailing depend on HasArticle. The handlers for print and mail use the
    // headline without a check of their own, so they need that condition.
    On(cmd::SaveArticle, &Me::SaveAsHtml).When(&Me::HasArticle);
    On(cmd::PrintArticle, [this] { PrintArticlePage(*this, page_, page_.GetHeadline()->title); }).When(&Me::HasArticle);
    On(cmd::MailArticle, [this] {
        mail_.SendArticle(page_.GetHeadline()->title, page_.GetArticle());
    }).When(&Me::HasArticle);
    On(cmd::LargerArticleFont, [this] { ChangeFont(&CModeFontSet::IncreaseFontSize); });
    On(cmd::SmallerArticleFont, [this] { ChangeFont(&CModeFontSet::DecreaseFontSize); });
    On(cmd::DefaultArticleFont, [this] { ChangeFont(&CModeFontSet::ResetFontSize); });
    On(cmd::CloseArticleWindow, [this] { ShowBar(false); });
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    On(kPage, HCN_SYMBOLCLICK, &Me::OnSymbolClick);
    On(kPage, HCN_SYMBOLDBLCLK, &Me::OpenSymbol);
    On(kPage, HCN_SYMBOLMENU, &Me::OnSymbolMenu);
    On(kPage, HCN_LINK, &Me::OnLink);
    colors_.LoadScheme(kPaperScheme);
}

// Destroys the window while the members and this class's handlers still exist; in the base class's
// destructor they would be gone.
CNewsContentDlg::~CNewsContentDlg() { DestroyWindow(); }

bool CNewsContentDlg::CreateBar()
{
    const CRect screen = MonitorFromRect(owner_.GetWindowRect()).rect;
    // On a screen of 1920 by 1080 this makes a bar of 1536 by 720.
    return Create(owner_, text::NewsBar, kBarId, {0, 0, screen.Width() * 4 / 5, screen.Height() * 2 / 3});
}

bool CNewsContentDlg::OnCreate()
{
    if (!page_.Create(*this, kPage.value) || !mail_.Create(*this)) return false;
    for (int index = 0; index < std::ssize(buttons_); ++index) {
        CKYIconButton& button = buttons_[static_cast<std::size_t>(index)];
        // The index chooses command, text and picture alike, so a new button has to take the same
        // place in all three.
        if (!button.Create(*this, cmd::SaveArticle.value + index)) return false;
        button.SetWindowText(kButtonTexts[index]);
        button.SetBitmap(bitmap::ArticleButtons, index);
        button.ColorSetChange(colors_.GetKind());
    }
    if (CStockMgr* const stocks = GetStockMgr()) stocks->AddNotifyWnd(GetSafeHwnd());
    // The size must be set before ApplyLook, which makes the page's look from these fonts.
    fonts_.SetFontSize(GetSysParam().newsFontSize);
    ApplyLook();
    return true;
}

void CNewsContentDlg::OnDestroy()
{
    // Undoes the registration in OnCreate, so that no notifications go to a window that is gone.
    if (CStockMgr* const stocks = GetStockMgr()) stocks->RemoveNotifyWnd(GetSafeHwnd());
}

void CNewsContentDlg::OnSize(CSize size)
{
    // All buttons are as wide as this one text needs. If it measures 60, each is 92 wide, and they
    // start at 0, 92, 184 and so on.
    const int width = GetTextExtent(GetFont(), CString(text::MailArticle)).cx + kButtonMargin;
    for (int left = 0; CKYIconButton & button : buttons_) {
        button.MoveWindow({left, 0, left + width, kButtonHeight});
        left += width;
    }
    // In a window lower than the buttons the page gets no height, rather than a bottom edge above
    // its top.
    page_.MoveWindow({0, kButtonHeight, size.cx, std::max(size.cy, kButtonHeight)});
}

void CNewsContentDlg::OnEraseBkgnd(CDC& dc) { dc.FillSolidRect(GetClientRect(), colors_.GetColor(color::Ground)); }

void CNewsContentDlg::OnKeyDown(Key key)
{
    if (key.held.control && key.code == 'C') return page_.Copy();
    if (key.held.control && key.code == 'A') return page_.SelectAll();
    if (const std::optional<ScrollCode> code = GetScrollCode(key)) page_.Scroll(*code);
}

// The page has the keyboard once he has clicked into it.
bool CNewsContentDlg::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    // Escape is caught here, before the message reaches the window with the focus, so it closes
    // the bar from within the page too. Other messages go their usual way.
    if (!pressed || std::get<0>(*pressed).code != VK_ESCAPE) return false;
    ShowBar(false);
    return true;
}

void CNewsContentDlg::ApplyLook() { page_.SetLook(MakeArticleLook(fonts_, colors_, color::ArticleGround)); }

void CNewsContentDlg::ChangeFont(bool (CModeFontSet::*change)())
{
    // When the fonts report no change, nothing is saved or laid out again.
    if (!(fonts_.*change)()) return;
    GetSysParam().newsFontSize = fonts_.GetFontSize();
    GetSysParam().Save();
    ApplyLook();
}

void CNewsContentDlg::ShowHeadline(const NewsHeadlineRec& headline)
{
    if (!GetSafeHwnd() && !CreateBar()) return;
    // The page gets a copy of its own, so the caller's record may go or change.
    page_.Show(std::make_shared<NewsHeadlineRec>(headline));
    GetParent()->SetWindowText(Trim(headline.title));
    const CRect owner = owner_.GetWindowRect();
    // A bar that is already open stays where the customer has put it. A hidden one is placed by
    // the main window: with that at (100, 50) and 1500 by 800 in size, at (250, 250).
    if (!IsBarShown()) MoveBar({owner.left + owner.Width() / 10, owner.top + owner.Height() / 4});
    ShowBar(true);
    SetFocus();
}

void CNewsContentDlg::OnSymbolClick(const CString& symbol)
{
    // The page reports what the link shows, such as 2330, so it is looked up like typed input. A
    // code that finds nothing is ignored.
    if (const std::optional<CString> id = LookUpTypedSymbol(symbol)) owner_.GetSymbolInput().SetSymbolOnPage(*id);
}

void CNewsContentDlg::OpenSymbol(const CString& symbol)
{
    if (const std::optional<CString> id = LookUpTypedSymbol(symbol)) owner_.GetSymbolInput().OpenSymbol(*id);
}

void CNewsContentDlg::OnSymbolMenu(const CString& symbol) { ShowArticleSymbolMenu(owner_, symbol); }
void CNewsContentDlg::OnLink(const CString& address) { owner_.GetLinks().PostWebLink(address); }

void CNewsContentDlg::SaveAsHtml()
{
    CSingleDBChecker guard;
    if (!guard.Check(this)) return;
    // Taken before the dialog opens, so that the article saved is the one that was shown when the
    // customer asked for it.
    const CString article = page_.GetArticle();
    // The dialog runs a message loop in which this window may be destroyed. self is then empty,
    // and no member may be touched any more, not even to report that nothing was chosen.
    const WndPtr<CNewsContentDlg> self(this);
    // Owned by the main frame and not by this bar, which may go while the dialog is open.
    CFileDialog dialog(
        {.purpose = CFileDialog::Purpose::Save, .filter = Format("%s (*.htm)|*.htm|", CString(text::WebPageFiles))},
        &owner_);
    const bool isChosen = dialog.DoModal() == DialogResult::Ok;
    if (!self) return;
    SetForegroundWindow();
    if (!isChosen) return;
    constexpr const char* kUtf8Mark = "\xEF\xBB\xBF"; // or a browser takes it for another encoding
    if (!ReplaceFile(dialog.GetPathName(), kUtf8Mark + article))
        ShowMessage(this, Format(text::NotSaved, dialog.GetPathName()), MB_ICONEXCLAMATION);
}
