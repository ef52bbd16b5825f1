/*
 * Feeds a running ticker from a queue of headlines. AddHeadlines keeps the latest list and lets
 * the queue note what is new in it; the base class then asks for items, and one headline at a time
 * is taken from the queue.
 */
#include "news/pane/NewsMarqueeWnd.h"

#include "news/article/NewsContentDlg.h"
#include "news/pane/NewsModeData.h"

namespace
{
CString MakeText(const NewsHeadlineRec& headline)
{
    // The time is a number such as 93015: divided by 10000 it gives 9, and 930 % 100 gives 30, so
    // the text starts with 09:30.
    return Format("%02d:%02d  %s", headline.time / 10000, headline.time / 100 % 100, Trim(headline.title));
}
} // namespace

CNewsMarqueeItem::CNewsMarqueeItem(HeadlinePtr headline)
    : CMarqueeItem(MakeText(*headline)), headline_(std::move(headline))
{
}

CNewsMarqueeWnd::~CNewsMarqueeWnd() { DestroyWindow(); }

void CNewsMarqueeWnd::ApplySettings(int speed, const CModeFontSet& fonts)
{
    constexpr int kSpeeds[] = {CMarqueeData::kFast, CMarqueeData::kMedium, CMarqueeData::kSlow};
    // Speeds 1 to 3 pick entries 0 to 2. Another number leaves the speed as it was.
    if (speed >= CNewsModeData::Fast && speed <= CNewsModeData::Slow) settings.SetSpeed(kSpeeds[speed - 1]);
    settings.fontSize = fonts.GetFontSize();
    fonts_ = CModeFontSet();
    const LOGFONT& text = fonts.GetFont(FontKind::Text).GetFont().GetLogFont();
    // The text face serves for digits too, so time and title look alike.
    fonts_.SetFontFaces(text.face, text.face);
    fonts_.SetFontSize(fonts.GetFontSize());
    MeasureSegment();
}

void CNewsMarqueeWnd::AddHeadlines(std::shared_ptr<const CHeadlineRowList> list)
{
    list_ = std::move(list);
    queue_.TakeNewHeadlines(*list_);
}

void CNewsMarqueeWnd::ClearAll()
{
    queue_.Reset();
    Reset();
}

bool CNewsMarqueeWnd::LoadInitialItems(Items& items)
{
    AppendItems(items);
    return !items.empty();
}

void CNewsMarqueeWnd::AppendItems(Items& items)
{
    // With nothing left in the queue no item is added, and LoadInitialItems then returns false.
    if (HeadlinePtr next = queue_.PopNext(*list_)) items.push_back(std::make_shared<CNewsMarqueeItem>(std::move(next)));
}

void CNewsMarqueeWnd::OnItemClick(const Hit& hit)
{
    // The cast holds because AppendItems makes its items of this class.
    ShowArticle(*this, static_cast<const CNewsMarqueeItem&>(*hit.item).GetHeadline());
}
