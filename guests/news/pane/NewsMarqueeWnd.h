// Headlines that run across a news pane. A click opens the article.
#pragma once

#include "news/store/NewsTickerQueue.h"
#include "panes/MarqueeWnd.h"

class CNewsMarqueeItem : public CMarqueeItem
{
public:
    explicit CNewsMarqueeItem(HeadlinePtr headline);
    const NewsHeadlineRec& GetHeadline() const { return *headline_; }

    int GetContentWidth() const override { return CMarqueeItem::GetContentWidth() + kLead; }

private:
    static constexpr int kLead = 20; // to the next one
    const HeadlinePtr headline_;
};

class CNewsMarqueeWnd : public CMarqueeWnd
{
public:
    ~CNewsMarqueeWnd() override;

    void ApplySettings(int speed, const CModeFontSet& fonts);        // a CNewsModeData::Speed
    void AddHeadlines(std::shared_ptr<const CHeadlineRowList> list); // with new ones: what runs goes on
    void ClearAll();                                                 // other headlines are wanted

protected:
    bool LoadInitialItems(Items& items) override;
    void AppendItems(Items& items) override;
    const CFontRef& GetFontRef(FontKind kind) const override { return fonts_.GetFont(kind); }
    void OnItemClick(const Hit& hit) override;

private:
    CModeFontSet fonts_;
    CNewsTickerQueue queue_;
    std::shared_ptr<const CHeadlineRowList> list_ = std::make_shared<CHeadlineRowList>();
};
