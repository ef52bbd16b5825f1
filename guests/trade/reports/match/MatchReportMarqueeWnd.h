// The last reports of watched accounts, running across a pane one after the other.
#pragma once

#include "draw/Fonts.h"
#include "panes/MarqueeWnd.h"
#include "trade/reports/match/MatchReportStore.h"

// One report on its way across the pane. It holds the record by value, so drawing does not go back
// to the feed; the pieces and the width are derived from it in Measure.
class CMatchReportMarqueeItem : public CMarqueeItem
{
public:
    explicit CMatchReportMarqueeItem(CMatchReportRec report) : report_(std::move(report)) {}

    void Measure(const Fonts& fonts) override;
    void Draw(CDC& dc, const CColorSet& colors, CPoint origin, int hoverPart, const Fonts& fonts) const override;
    int HitTest(CPoint at) const override;
    CRect GetPartRect(int part) const override;
    int GetContentWidth() const override { return width_; }
    int GetSpacing() const override { return 50; }
    // The part number does not matter here. A spread has no symbol of its own, so it gives an
    // empty text.
    CString OnNeedText(int) const override { return report_.symbol; }

private:
    struct Part {
        CString text;
        int column; // whose color it has; 0: the scheme's text
        bool isInDigits;
        CRect rect;
    };

    CMatchReportRec report_;
    std::vector<Part> parts_;
    // Includes one gap after each piece; 0 until Measure has run.
    int width_ = 0;
};

class CMatchReportMarqueeWnd : public CMarqueeWnd
{
public:
    explicit CMatchReportMarqueeWnd(const CModeFontSet& fonts) : fonts_(fonts) {} // must outlive the window
    ~CMatchReportMarqueeWnd() override;

    void ClearReports();
    // Fills the feed and draws nothing itself; a report gets onto the ticker when AppendItems
    // takes it from there.
    bool AddReportMessage(const CMsgSymbol& subscription) { return feed_.ImportMessage(subscription); }

protected:
    void AppendItems(Items& items) override;
    const CFontRef& GetFontRef(FontKind kind) const override { return fonts_.GetFont(kind); }

private:
    const CModeFontSet& fonts_;
    CMatchReportFeed feed_;
};
