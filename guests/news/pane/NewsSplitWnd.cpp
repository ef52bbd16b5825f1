/*
 * Divides the pane between headlines and article. ShowParts turns the settings into cells on a
 * nominal area, and OnBarMoved hands the real heights back to the pane, which keeps them for the
 * next time.
 */
#include "news/pane/NewsSplitWnd.h"

#include "news/pane/NewsModeData.h"
#include "news/pane/NewsPaneWnd.h"

CNewsSplitWnd::~CNewsSplitWnd() { DestroyWindow(); }

bool CNewsSplitWnd::OnCreate()
{
    // Both start hidden; ShowParts decides which are seen.
    return title_.Create({.parent = this, .id = 1, .style = WS_CHILD}) &&
           detail_.Create({.parent = this, .id = 2, .style = WS_CHILD});
}

void CNewsSplitWnd::ShowParts(const CNewsModeData& settings)
{
    constexpr int kWidth = 1000, kHeight = 1000;
    std::vector<CWnd*> cells;
    if (settings.HasHeadlines()) cells.push_back(&title_);
    if (settings.HasArticle()) cells.push_back(&detail_);
    const auto [top, down] = settings.GetSplitSizes();
    // Sizes 300 and 100 give 1000 * 300 / 400 = 750. The clamp leaves both parts at least 1, and
    // 64 bits keep the product from overflowing.
    const int middle = std::clamp(static_cast<int>(std::int64_t{kHeight} * top / (top + down)), 1, kHeight - 1);
    std::vector<CRect> rects{{0, 0, kWidth, cells.size() > 1 ? middle : kHeight}};
    if (cells.size() > 1) rects.push_back({0, middle, kWidth, kHeight});
    for (CWnd* const part : {static_cast<CWnd*>(&title_), static_cast<CWnd*>(&detail_)})
        part->ShowWindow(std::ranges::count(cells, part) > 0);
    // A ticker has no cells: both parts are hidden and the former cells stay.
    if (!cells.empty()) SetCells(CArea({kWidth, kHeight}, rects), std::move(cells));
}

void CNewsSplitWnd::OnBarMoved(const CArea&)
{
    pane_.KeepSplitSizes(title_.GetClientRect().Height(), detail_.GetClientRect().Height());
}
