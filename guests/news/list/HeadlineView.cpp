/*
 * Joins the list window, whose cursor holds the selection and the scroll position, with a scroll
 * bar and a button for the newest headline. Keys, wheel, clicks and scroll bar change the cursor,
 * and Refresh then brings the scroll bar and the list up to date. Layout decides from rows, font
 * and size which parts are shown, and ends in Refresh too. The list exists from OnCreate on: rows
 * can be set only after that, fonts also before.
 */
#include "news/list/HeadlineView.h"

#include "draw/ColorSet.h"
#include "model/ModeData.h"
#include "news/article/NewsContentDlg.h"
#include "panes/OwnerColors.h"
#include "panes/PaneMessages.h"
#include "resources/commands/News.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/News.h"
#include "services/Standstill.h"
#include "ui/DC.h"

namespace
{
constexpr int kNewestImage = 9;
constexpr int kBar = CFlatScrollbar::kThickness;
} // namespace

CHeadlineView::CHeadlineView(Mark mark) : mark_(mark)
{
    using Me = CHeadlineView;
    On(kList, NLN_CLICK, &Me::OnClick);
    On(kScrollBar, WM_VSCROLL, &Me::OnVScroll);
    On(cmd::NewestHeadline, &Me::ShowNewest);
    On(WM_COLORSCHANGED, &Me::OnColorsChanged);
}

// Ends the window while the list and the other members still exist; the base destructor runs after
// they are gone.
CHeadlineView::~CHeadlineView() { DestroyWindow(); }

bool CHeadlineView::OnCreate()
{
    const CColorSet& colors = GetOwnerColorSet(*this);
    list_ = std::make_unique<CNewsListWnd>(colors, mark_);
    if (!list_->Create(*this, kList.value) || !scrollBar_.Create(*this, kScrollBar.value, colors.GetKind()) ||
        !newest_.Create(*this, cmd::NewestHeadline.value))
        return false;
    list_->ChooseFont(fonts_.GetFont(FontKind::Text));
    newest_.SetBitmap(bitmap::ViewButtons, kNewestImage);
    newest_.SetToolTip(text::NewestHeadline);
    newest_.ColorSetChange(colors.GetKind());
    return true;
}

void CHeadlineView::OnColorsChanged()
{
    const int kind = GetOwnerColorSet(*this).GetKind();
    scrollBar_.ColorSetChange(kind);
    newest_.ColorSetChange(kind);
    Layout(); // the full screen has no scroll bars
}

void CHeadlineView::SetFonts(const CModeData& settings)
{
    fonts_.SetFontFaces(settings.textFont, settings.digitFont);
    fonts_.SetFontSize(settings.fontSize);
    // Before the window is there, the fonts are only kept; OnCreate hands them to the list.
    if (!GetSafeHwnd()) return;
    list_->ChooseFont(fonts_.GetFont(FontKind::Text));
    Layout();
}

void CHeadlineView::SetReading(bool isReading)
{
    isReading_ = isReading;
    Invalidate();
}

void CHeadlineView::SetRows(std::shared_ptr<const CHeadlineRowList> rows)
{
    // Equal rows change nothing, which spares a repaint when news came in that this view does not
    // show.
    if (*rows == GetRows()) return;
    const HeadlinePtr former = GetSelected();
    list_->SetRows(std::move(rows));
    Layout();
    // A headline that was chosen stays selected when others come in, so this tells of a change
    // only if nothing was chosen and there is a newer one, or if the chosen one is gone.
    if (!IsSame(GetSelected(), former)) OnSelectHeadline();
}

void CHeadlineView::Layout()
{
    // A size can arrive before OnCreate has made the list.
    if (!list_) return;
    const CRect all = GetClientRect();
    const int top = GetHeaderHeight();
    const bool isEmpty = GetRows().GetCount() == 0;
    // Only whole rows count: 180 pixels at 18 a row hold 10 headlines, so the eleventh brings the
    // scroll bar.
    const bool overflows = (all.bottom - top) / list_->GetRowHeight() < GetRows().GetCount();
    const bool scrolls = overflows && !GetOwnerColorSet(*this).IsMainFrameStyle2();
    const int right = scrolls ? all.right - kBar : all.right;
    // The button takes a square off the top of the scroll bar's strip. Without it barTop equals
    // top, and the bar gets the full height.
    const bool hasButton = scrolls && mark_ == Mark::Shown;
    const int barTop = hasButton ? top + kBar : top;
    // An empty list is hidden, as OnPaint draws the notice on the ground beneath it.
    list_->ShowWindow(!isEmpty);
    // The limits keep the rectangle from turning inside out when the window is narrower than the
    // bar or lower than the header.
    list_->MoveWindow({0, top, std::max(right, 0), std::max(all.bottom, top)});
    newest_.ShowWindow(hasButton);
    newest_.MoveWindow({right, top, all.right, barTop});
    scrollBar_.ShowWindow(scrolls);
    scrollBar_.MoveWindow({right, barTop, all.right, std::max(all.bottom, barTop)});
    // After the list was moved, since its new size sets the cursor's page, which Refresh passes to
    // the scroll bar.
    Refresh();
    Invalidate();
}

void CHeadlineView::Refresh()
{
    const CHeadlineCursor& cursor = list_->cursor;
    scrollBar_.SetScrollInfo(
        {.most = std::max(cursor.GetCount() - 1, 0), .page = cursor.GetPage(), .position = cursor.GetTop()});
    list_->Invalidate();
}

void CHeadlineView::OnPaint()
{
    CPaintDC dc(*this);
    const CColorSet& colors = GetOwnerColorSet(*this);
    const CRect all = GetClientRect();
    dc.FillSolidRect(all, colors.GetColor(color::Ground));
    DrawHeader(dc);
    if (GetRows().GetCount() > 0) return;
    const CDCFontSelector font(dc, fonts_.GetFont(FontKind::Text).GetFont());
    const CColorText ink(dc, colors.GetColor(color::Text));
    const CBkMode transparent(dc, TRANSPARENT);
    const CString notice = isReading_ ? GetWaitingText(text::ReadingNews) : CString(text::NoHeadlines);
    dc.DrawText(notice, {0, GetHeaderHeight(), all.right, all.bottom}, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
}

void CHeadlineView::ShowNewest()
{
    list_->cursor.ShowNewest();
    Refresh();
    // Told even if the newest was selected already, unlike after a key.
    OnSelectHeadline();
}

void CHeadlineView::OnOpenHeadline(const HeadlinePtr& headline, How how)
{
    // A double click does nothing here. It is told apart for derived views that give it a meaning.
    if (how != How::DoubleClick) ShowArticle(*this, *headline);
}

void CHeadlineView::OnClick(int index, bool twice)
{
    SetFocus();
    list_->cursor.Select(index);
    Refresh();
    // A click reports through OnOpenHeadline alone; OnSelectHeadline is not called for it.
    if (const HeadlinePtr headline = GetSelected()) OnOpenHeadline(headline, twice ? How::DoubleClick : How::Click);
}

void CHeadlineView::OnKeyDown(Key key)
{
    using Step = CHeadlineCursor::Step;
    constexpr std::pair<int, Step> kSteps[] = {{VK_UP, Step::Up},
                                               {VK_DOWN, Step::Down},
                                               {VK_PRIOR, Step::PageUp},
                                               {VK_NEXT, Step::PageDown},
                                               {VK_HOME, Step::First},
                                               {VK_END, Step::Last}};
    const HeadlinePtr selected = GetSelected();
    // With no headline selected, Enter is not among the steps below and goes on to the base class.
    if (key.code == VK_RETURN && selected) return OnOpenHeadline(selected, How::Enter);
    const auto* const step = std::ranges::find(kSteps, key.code, &std::pair<int, Step>::first);
    if (step == std::end(kSteps)) return CWnd::OnKeyDown(key);
    list_->cursor.Move(step->second);
    Refresh();
    // Down on the last row, for example, selects the same headline again and is not reported.
    if (GetSelected() != selected) OnSelectHeadline();
}

bool CHeadlineView::OnMouseWheel(Keys, int steps, CPoint)
{
    // Positive steps go up: from top 6, two steps lead to 4. The selection stays where it is, even
    // out of view.
    list_->cursor.ScrollTo(list_->cursor.GetTop() - steps);
    Refresh();
    return true;
}

void CHeadlineView::OnVScroll(ScrollCode, int position)
{
    list_->cursor.ScrollTo(position);
    Refresh();
}
