// One chart of the grid: the course of a symbol's day in percent of its reference price. It has the window's places,
// and all charts have one scale, so that their lines can be compared.
#pragma once

#include "chart/TimeAxis.h"
#include "chart/ValueScale.h"
#include "draw/Fonts.h"
#include "resources/colors/Schemes.h"

class CColorSet;
class CDC;
class CStockKey;

// A day as the charts draw it. Empty without a reference price.
struct DayCourse {
    struct Point {
        int time = 0;      // second of the day
        double change = 0; // from the reference, in hundredths of a percent
        int volume = 0;    // of that minute
    };
    std::vector<Point> points;

    double GetLargestChange() const; // to either side
    int GetVolumeScale() const;      // the value at the top of the bars
};
DayCourse ReadDayCourse(const CStockKey& key);

// Half of a scale that holds this change, and begins and ends on a whole percent.
double GetWholePercentScale(double largestChange);

class CMultiChartCell
{
public:
    // What the header shows beside the name, when the second row is taken for some of it.
    enum HeaderMode { OneRow, ChangesBelow, AllBelow };

    // --- Its data.
    void SetSymbol(const CStockKey& key, int tailMinutes);
    void Clear() { course_ = {}, axis_ = {}; }
    void Read(const CStockKey& key) { course_ = ReadDayCourse(key); }
    const DayCourse& GetCourse() const { return course_; }

    // --- Its places.
    void Layout(const CRect& outer, const CModeFontSet& fonts, bool hasBadge, bool hasVolume);
    const CRect& GetRect() const { return outer_; }
    const CRect& GetPlot() const { return plot_; }
    const CRect& GetBadgeRect() const { return badge_; }
    bool HasBadge() const { return hasBadge_; } // its place may be empty
    CRect GetNameRect(const CModeFontSet& fonts, const CString& name) const;
    HeaderMode ComputeHeaderMode(const CStockKey& key, const CModeFontSet& fonts, const CString& name) const;
    ValueScale GetScale(double halfScale) const;
    // Whether a line passes within a pixel of the point.
    bool HitTestLine(const DayCourse& course, double halfScale, CPoint at) const;

    // --- Drawing, from the ground up.
    struct Look {
        const CColorSet& colors;
        const CModeFontSet& fonts;
        double halfScale = 0; // of all charts; 0 while there is nothing to draw
        int lineWidth = 2;
    };
    void DrawGround(CDC& dc, const Look& look) const; // with hours and grid
    void DrawVolume(CDC& dc, const Look& look) const;
    void DrawCourse(CDC& dc, const Look& look, const DayCourse& course, color::Slot color, int width) const;
    void DrawHeader(CDC& dc, const Look& look, const CStockKey& key, const CString& name, HeaderMode mode) const;
    CRect GetAlertMarkRect(const CModeFontSet& fonts, const CString& name) const; // empty: no room

private:
    struct HeaderField {
        int field = 0;
        int width = 0;
    };
    static std::vector<HeaderField> MeasureHeader(const CStockKey& key, const CModeFontSet& fonts);
    std::vector<CPoint> GetLine(const DayCourse& course, double halfScale) const;
    void DrawHours(CDC& dc, const Look& look) const;

    DayCourse course_;
    CTimeAxis axis_;
    CRect outer_;
    bool hasBadge_ = false;
    CRect badge_;
    CRect header_;
    CRect secondHeader_; // over the top of the plot
    CRect hours_;
    CRect plot_;
    CRect volume_;
};
