/*
 * Runs a tab strip on the toolkit's tab bar and shows the page that belongs to the current tab.
 * Entry i of pages_ stands for tab i of the bar, so both change together; an entry may be null. A
 * tab that the user picks is reported to the parent, while inserting, deleting and selecting by
 * the program block the bar's signals and bring the pages up to date themselves. Without a bar
 * these calls do nothing or give -1.
 */
#include "ui/Lists.h"

#include "ui/inside/Control.h"

#include <QTabBar>

namespace
{
// Tabs are no higher than the room that they are given.
class TabBar : public QTabBar
{
protected:
    QSize tabSizeHint(int tab) const override
    {
        const QSize size = QTabBar::tabSizeHint(tab);
        return {size.width(), std::min(size.height(), parentWidget()->height())};
    }
};
} // namespace

void CTabCtrl::OnCreateControl(const ControlTemplate&)
{
    pages_.clear(); // those of its dialog's last window
    QTabBar& tabs = MakeControl<TabBar>(*this);
    tabs.setExpanding(false);
    tabs.setDocumentMode(true);
    QObject::connect(&tabs, &QTabBar::currentChanged, &tabs, [this](int tab) {
        ShowPage();
        NotifyParent(TCN_SELCHANGE(tab));
    });
}

int CTabCtrl::InsertItem(const CString& title, CWnd* page)
{
    auto* const tabs = GetControl<QTabBar>(*this);
    if (!tabs) return -1;
    const QSignalBlocker quiet(tabs);
    pages_.emplace_back(page);
    const int tab = tabs->addTab(ToToolkit(title));
    // A new tab can change the height of the bar, and its page has no place yet.
    OnSize(GetClientRect().Size());
    ShowPage();
    return tab;
}

void CTabCtrl::DeleteItem(int tab)
{
    auto* const tabs = GetControl<QTabBar>(*this);
    if (!tabs || tab < 0 || tab >= GetItemCount()) return;
    const QSignalBlocker quiet(tabs);
    // Hidden before it is erased, because ShowPage reaches only the pages still in the list.
    if (pages_[static_cast<std::size_t>(tab)]) pages_[static_cast<std::size_t>(tab)]->ShowWindow(false);
    pages_.erase(pages_.begin() + tab);
    tabs->removeTab(tab);
    ShowPage();
}

void CTabCtrl::SetItemText(int tab, const CString& title)
{
    if (auto* const tabs = GetControl<QTabBar>(*this)) tabs->setTabText(tab, ToToolkit(title));
}

void CTabCtrl::HangDown()
{
    if (auto* const tabs = GetControl<QTabBar>(*this)) tabs->setShape(QTabBar::RoundedSouth);
}

int CTabCtrl::GetCurSel() const
{
    const auto* const tabs = GetControl<QTabBar>(*this);
    return tabs ? tabs->currentIndex() : -1;
}

void CTabCtrl::SetCurSel(int tab)
{
    auto* const tabs = GetControl<QTabBar>(*this);
    if (!tabs) return;
    const QSignalBlocker quiet(tabs);
    tabs->setCurrentIndex(tab);
    ShowPage();
}

// The bar takes the upper edge, the pages, which are windows beside or inside this one, the rest.
void CTabCtrl::OnSize(CSize size)
{
    auto* const tabs = GetControl<QTabBar>(*this);
    if (!tabs) return;
    const int height = tabs->sizeHint().height();
    tabs->setGeometry(0, 0, size.cx, height);
    for (const WndPtr<CWnd>& page : pages_) {
        if (!page) continue;
        // The page may have another parent than this window, so the corner goes through screen
        // coordinates. In 300 by 200 with a bar 25 high, the page gets 300 by 175.
        const CPoint corner = page->GetParent()->ScreenToClient(ClientToScreen({0, height}));
        page->MoveWindow({corner.x, corner.y, corner.x + size.cx, corner.y + size.cy - height});
    }
}

void CTabCtrl::ShowPage()
{
    for (int i = 0; i < std::ssize(pages_); ++i) {
        // Without a current tab GetCurSel gives -1, which hides every page.
        if (pages_[i]) pages_[i]->ShowWindow(i == GetCurSel());
    }
}
