#include "printing/PreviewView.h"

#include "printing/ViewPrinting.h"
#include "resources/commands/Pages.h"
#include "resources/dialogs/Printing.h"
#include "resources/pictures/Cursors.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Printing.h"
#include "ui/Printing.h"
#include "ui/Screen.h"
#include "ui/SystemColors.h"

namespace
{
using Item = dialog::PreviewBar;

constexpr int kZooms[] = {25, 50, 75, 100, 125, 150, 200, 300, 400, 500}; // as the bar lists them
constexpr int kWholePage = 1;
constexpr int kLargest = std::ssize(kZooms) - 1;
constexpr int kMargin = 8;
constexpr int kShadow = 3;
constexpr int kLinesInRoom = 10;
constexpr ControlId<CScrollBar> kRows{1};
constexpr ControlId<CScrollBar> kColumns{2};
} // namespace

class CKYPreviewView::CBar : public CDialog
{
public:
    explicit CBar(CKYPreviewView& preview) : CDialog(Item::Id, &preview), preview_(preview)
    {
        // Posted: each may end the bar.
        for (const auto button : {Item::Print, Item::SetUp, Item::Close})
            On(button, [&preview, button] { PostMessage(preview.GetSafeHwnd(), WM_COMMAND(CommandId{button.value})); });
        On(Item::Picture, [this] { GetDlgItem(Item::Picture)->SetCheck(true); });
        On(Item::Zoom, CBN_SELENDOK, &CBar::OnZoomChosen);
    }
    int GetHeight() const { return GetTemplateSize().cy; }

private:
    bool OnInitDialog() override
    {
        const CImageList pictures(bitmap::PrintButtons);
        int picture = 0;
        for (const auto button : {Item::Print, Item::Picture, Item::SetUp})
            GetDlgItem(button)->SetBitmap(pictures.GetImage(picture++));
        GetDlgItem(Item::Picture)->SetCheck(true);
        return false;
    }
    // The keyboard may be in one of its controls.
    void OnCancel() override { PostMessage(preview_.GetSafeHwnd(), WM_COMMAND(cmd::ClosePreview)); }
    void OnOK() override {}
    void OnZoomChosen() { preview_.SetZoom(GetDlgItem(Item::Zoom)->GetCurSel(), {}); }

    CKYPreviewView& preview_;
};

CKYPreviewView::CKYPreviewView(CViewPrinting& printing)
    : printing_(printing), bar_(std::make_unique<CBar>(*this)), zoom_(kWholePage)
{
    On(cmd::ClosePreview, [this] { printing_.EndPreview(); });
    On(cmd::SetUpPrinter, [this] { printing_.SetUpPreview(); });
    On(cmd::PrintPreviewed, &CKYPreviewView::Print);
    On(kRows, WM_VSCROLL, &CKYPreviewView::OnVScroll);
    On(kColumns, WM_HSCROLL, &CKYPreviewView::OnHScroll);
}

CKYPreviewView::~CKYPreviewView() = default;

bool CKYPreviewView::Create(CWnd& frame)
{
    if (!CWnd::Create({.parent = &frame, .rect = frame.GetClientRect(), .style = WS_CHILD | WS_VISIBLE})) return false;
    BringWindowToTop();
    Restart();
    return true;
}

bool CKYPreviewView::OnCreate()
{
    if (!bar_->CreateModeless() || !rows_.Create(*this, kRows.value) || !columns_.Create(*this, kColumns.value))
        return false;
    bar_->ShowWindow(true);
    return true;
}

void CKYPreviewView::Restart()
{
    sheet_.reset();
    ShowPage(1);
}

void CKYPreviewView::Print()
{
    PostMessage(GetParent()->GetSafeHwnd(), WM_COMMAND(cmd::Print));
    printing_.EndPreview();
}

// --- Measures

int CKYPreviewView::GetZoom() const { return kZooms[zoom_]; }
CDialog& CKYPreviewView::GetBar() const { return *bar_; }
bool CKYPreviewView::TurnsPages() const { return zoom_ == kWholePage; }

CRect CKYPreviewView::GetRoom() const
{
    const CRect client = GetClientRect();
    const bool hasRows = !TurnsPages() || printing_.GetPrintInfo().pageCount > 1;
    return {0,
            bar_->GetHeight(),
            client.right - (hasRows ? GetSystemMetrics(SM_CXVSCROLL) : 0),
            client.bottom - (TurnsPages() ? 0 : GetSystemMetrics(SM_CYHSCROLL))};
}

CSize CKYPreviewView::GetSheetSize() const
{
    const auto toPixels = [this](int dots) { return dots * kDotsPerInch / kPrinterDotsPerInch * GetZoom() / 100; };
    const CSize sheet = printing_.GetPrintInfo().sheet;
    return {toPixels(sheet.cx), toPixels(sheet.cy)};
}

CRect CKYPreviewView::GetSheetRect() const
{
    const CRect room = GetRoom();
    const CSize size = GetSheetSize();
    const CPoint corner{std::max(kMargin, (room.Width() - size.cx) / 2),
                        std::max(kMargin, (room.Height() - size.cy) / 2)};
    return CRect{0, 0, size.cx, size.cy}.Offset(room.TopLeft() + corner - scroll_);
}

void CKYPreviewView::LayOut()
{
    const CRect client = GetClientRect();
    const CRect room = GetRoom();
    bar_->MoveWindow({0, 0, client.right, room.top});
    rows_.MoveWindow({room.right, room.top, client.right, room.bottom});
    columns_.MoveWindow({0, room.bottom, room.right, client.bottom});
    rows_.ShowWindow(room.right < client.right);
    columns_.ShowWindow(room.bottom < client.bottom);
    bar_->GetDlgItem(Item::Zoom)->SetCurSel(zoom_);
    ScrollTo(scroll_);
}

// --- Pages, scrolling and zoom

void CKYPreviewView::ShowPage(int page)
{
    const CPrintInfo& info = printing_.GetPrintInfo();
    page = std::clamp(page, 1, info.pageCount);
    if (sheet_ && page == page_) return;
    page_ = page;
    sheet_ = std::make_unique<CPrinterDC>(info.sheet);
    printing_.DrawSheet(*sheet_, page_);
    picture_ = sheet_->GetPicture(GetSheetSize());
    bar_->GetDlgItem(Item::Sheet)->SetWindowText(Format(CString(text::PageOfPages), page_, info.pageCount));
    LayOut();
}

void CKYPreviewView::ScrollTo(CPoint position)
{
    const CRect room = GetRoom();
    const CSize whole{GetSheetSize().cx + 2 * kMargin, GetSheetSize().cy + 2 * kMargin};
    if (TurnsPages()) position = {};
    scroll_ = {std::clamp(position.x, 0, std::max(0, whole.cx - room.Width())),
               std::clamp(position.y, 0, std::max(0, whole.cy - room.Height()))};
    columns_.SetScrollInfo({.most = whole.cx - 1, .page = room.Width(), .position = scroll_.x});
    if (TurnsPages())
        rows_.SetScrollInfo({.least = 1, .most = printing_.GetPrintInfo().pageCount, .page = 1, .position = page_});
    else rows_.SetScrollInfo({.most = whole.cy - 1, .page = room.Height(), .position = scroll_.y});
    Invalidate();
}

void CKYPreviewView::OnVScroll(ScrollCode code, int position)
{
    const int line = GetRoom().Height() / kLinesInRoom;
    if (!TurnsPages()) {
        if (code == SB_LINEUP || code == SB_LINEDOWN) position = scroll_.y + (code == SB_LINEUP ? -line : line);
        ScrollTo({scroll_.x, position});
    } else if (code == SB_PAGEUP || code == SB_PAGEDOWN) {
        const int step = std::max(1, (printing_.GetPrintInfo().pageCount + kLinesInRoom - 2) / kLinesInRoom);
        ShowPage(page_ + (code == SB_PAGEUP ? -step : step));
    } else if (code != SB_THUMBTRACK) {
        ShowPage(position);
    }
}

bool CKYPreviewView::OnMouseWheel(Keys, int steps, CPoint)
{
    if (TurnsPages()) ShowPage(page_ - steps);
    else ScrollTo({scroll_.x, scroll_.y - steps * GetRoom().Height() / kLinesInRoom});
    return true;
}

void CKYPreviewView::StepZoom(int step, CPoint at)
{
    const CRect sheet = GetSheetRect();
    if (sheet.Contains(at)) SetZoom(std::clamp(zoom_ + step, 0, kLargest), at - sheet.TopLeft());
}

// That point of the sheet comes into the middle.
void CKYPreviewView::SetZoom(int zoom, CPoint onSheet)
{
    if (zoom == zoom_) return;
    const int before = kZooms[std::exchange(zoom_, zoom)];
    const CRect room = GetRoom();
    scroll_ = {kMargin + onSheet.x * GetZoom() / before - room.Width() / 2,
               kMargin + onSheet.y * GetZoom() / before - room.Height() / 2};
    picture_ = sheet_->GetPicture(GetSheetSize());
    LayOut();
}

bool CKYPreviewView::OnSetCursor(CPoint at)
{
    if (zoom_ == kLargest || !Intersect(GetSheetRect(), GetRoom()).Contains(at)) return false;
    SetCursor(cursor::PreviewZoom);
    return true;
}

bool CKYPreviewView::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed) return false;
    const Key& key = std::get<0>(*pressed);
    switch (key.code) {
    case VK_ESCAPE: PostMessage(GetSafeHwnd(), WM_COMMAND(cmd::ClosePreview)); return true;
    case VK_PRIOR: ShowPage(page_ - 1); return true;
    case VK_NEXT: ShowPage(page_ + 1); return true;
    default: break;
    }
    if (!HasFocus()) return false;
    if (key.code == VK_UP || key.code == VK_DOWN) OnMouseWheel({}, key.code == VK_UP ? 1 : -1, {});
    else if (key.code == VK_LEFT || key.code == VK_RIGHT)
        ScrollTo(scroll_ + CPoint{(key.code == VK_LEFT ? -1 : 1) * GetRoom().Width() / kLinesInRoom, 0});
    else if (key.code == VK_HOME || key.code == VK_END)
        ShowPage(key.code == VK_HOME ? 1 : printing_.GetPrintInfo().pageCount);
    else if (key.code == VK_TAB) bar_->GetDlgItem(Item::Print)->SetFocus();
    else IsDialogMessage(*bar_, msg);
    return true; // the keys of the page and the menus below mean nothing here
}

void CKYPreviewView::OnPaint()
{
    CPaintDC dc(*this);
    const CRect sheet = GetSheetRect();
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_BTNFACE));
    dc.IntersectClipRect(GetRoom());
    dc.FillSolidRect(GetRoom(), GetSysColor(COLOR_BTNSHADOW));
    dc.FillSolidRect(sheet.Offset({kShadow, kShadow}), GetSysColor(COLOR_3DDKSHADOW));
    dc.StretchBitmap(sheet, picture_);
}
