// What the leading indicators tell of the point under the mouse.
#include "market/leading/AdvPaneWnd.h"

#include "chart/Sketch.h"
#include "kyStock/Texts.h"
#include "resources/texts/Market.h"
#include "ui/ToolTip.h"

namespace
{
constexpr int kNear = 2; // pixels
constexpr double kTenThousandth = 0.0001;

// The place of the point whose stretch of the line lies under the mouse; -1: none.
int HitLine(const std::vector<CPoint>& line, CPoint at)
{
    const CRect box{at.x - kNear, at.y - kNear, at.x + kNear, at.y + kNear};
    // Runs from the end, so where stretches cross, the later point wins. Point 0 forms a stretch
    // of no length with itself, which lets a line of one point be hit too.
    for (int point = static_cast<int>(line.size()) - 1; point >= 0; --point) {
        const CPoint to = line[static_cast<std::size_t>(point)];
        const CPoint from = line[static_cast<std::size_t>(std::max(point - 1, 0))];
        // The nearer end counts, and the later one on a tie: between ends at 10 and 20, a mouse at
        // 14 gives the first and at 15 the second.
        if (SegmentHitsRect(from, to, box))
            return std::abs(from.x - at.x) < std::abs(to.x - at.x) ? std::max(point - 1, 0) : point;
    }
    return -1;
}

// The extra 1 makes up for the right and bottom edges, which a rectangle leaves out: the area is 5
// by 5 pixels with the mouse in its middle.
CRect GetNearby(CPoint at) { return {at.x - kNear, at.y - kNear, at.x + kNear + 1, at.y + kNear + 1}; }

const AdvPoint* FindNearest(const AdvLine& line, const auto& toX, int x)
{
    const AdvPoint* nearest = nullptr;
    for (const AdvPoint& point : line) {
        // Points without a value above 0 are passed over, and of two equally near ones the later
        // wins. The result points into the line, so it must not outlive it; it is null if no point
        // qualifies.
        if (point.value > 0 && (!nearest || std::abs(toX(point) - x) <= std::abs(toX(*nearest) - x))) nearest = &point;
    }
    return nearest;
}
} // namespace

CString CAdvPaneWnd::WriteTip(int time, std::size_t line, double value) const
{
    const int id = GetAdvModeData().advID;
    const CString moment = " " + FormatTime(time) + " ";
    if (GetChoice().IsMinuteChart()) {
        const TextId index = id == kAdvShanghai ? text::AdvShanghaiIndex : text::AdvShenzhenIndex;
        return CString(line == 0 ? index : GetChoice().name) + moment + Format("%.2f", value);
    }
    const CString name = GetChoice().name;
    // An amount of 12,345 is shown as 1.23.
    if (IsAdvAmount(id))
        return name + moment + Format("%.2f", value * kTenThousandth) + CString(text::AdvHundredMillion);
    if (IsAdvCount(id)) return name + moment + Format("%.0f", value) + CString(text::AdvIssuesUnit);
    if (!GetChoice().IsPercent()) return name + moment + Format("%.2f", value);
    return name + moment + CString(GetChoice().labels.at(line)) + Format(" %.2f%%", value);
}

CString CAdvPaneWnd::WriteVolumeTip(int time, double value, int decimals) const
{
    const int id = GetAdvModeData().advID;
    const TextId name = id == kAdvShanghai   ? text::AdvShanghaiVolume
                        : id == kAdvShenzhen ? text::AdvShenzhenVolume
                                             : text::AdvMarketVolume;
    // The inner Format builds the pattern for the outer one: with 2 decimals, the doubled percent
    // sign and the number become " %.2f".
    return CString(name) + " " + FormatTime(time) + Format(Format(" %%.%df", decimals), value) +
           CString(text::AdvHundredMillion);
}

std::optional<ToolTip> CAdvPaneWnd::OnToolHitTest(CPoint at)
{
    // A point inside the index area that hits nothing ends the search here; the indicator is not
    // asked.
    if (ShowsIndex() && index_.area.Contains(at)) return FindIndexTip(at);
    if (indicator_.area.Contains(at)) return FindIndicatorTip(at);
    return {};
}

std::optional<ToolTip> CAdvPaneWnd::FindIndexTip(CPoint at) const
{
    const CRect plot = index_.area.Inflate(-1, 0);
    // Nearness is measured in pixels and not in seconds, so it fits what is seen at any width.
    const auto toX = [&](const AdvPoint& point) { return axis_.TimeToX(plot, point.time); };
    CString text;
    for (std::size_t line = 0; line < series_.lines.size(); ++line) {
        // The hit only tells that the line lies under the mouse. Which point is described is left
        // to FindNearest, since the place in the drawn line is not used for the series.
        if (HitLine(GetIndexLine(series_.lines[line]), at) < 0) continue;
        if (const AdvPoint* const point = FindNearest(series_.lines[line], toX, at.x))
            text += (text.empty() ? "" : "\n") + WriteTip(point->time, line, point->value);
    }
    const AdvPoint* const volume = FindNearest(series_.volumes, toX, at.x);
    // y grows downwards, so a y at or beyond the top of the bar lies within it. A volume that is
    // hit replaces the text of the lines.
    const bool isVolume = volume && std::abs(toX(*volume) - at.x) <= kNear && at.y >= index_.volumes.ToY(volume->value);
    if (isVolume) text = WriteVolumeTip(volume->time, volume->value, 2);
    return text.empty() ? std::nullopt : std::optional(ToolTip{GetNearby(at), text});
}

std::optional<ToolTip> CAdvPaneWnd::FindIndicatorTip(CPoint at) const
{
    const std::vector<AdvRecord>& records = GetRecords();
    int nearest = -1;
    for (int record = 0; record < std::ssize(records); ++record) {
        // On a tie the later record wins, as in FindNearest.
        if (nearest < 0 || std::abs(RecordToX(record) - at.x) <= std::abs(RecordToX(nearest) - at.x)) nearest = record;
    }
    if (nearest < 0) return {};
    const AdvRecord& record = records[static_cast<std::size_t>(nearest)];
    CString text;
    for (std::size_t line = 0; line < static_cast<std::size_t>(GetChoice().lines); ++line) {
        // All lines describe the same record, so their times agree; a line whose value there is
        // not above 0 stays out even if it is hit.
        if (record.values[line] > 0 && HitLine(GetIndicatorLine(line), at) >= 0)
            text += (text.empty() ? "" : "\n") + WriteTip(record.time, line, record.values[line]);
    }
    // The value is tested before ToY, so only a volume above 0 is turned into a height.
    const bool isVolume = GetChoice().HasVolumes() && record.values[1] > 0 &&
                          std::abs(RecordToX(nearest) - at.x) <= kNear &&
                          at.y >= indicator_.volumes.ToY(record.values[1]);
    if (isVolume) text = WriteVolumeTip(record.time, record.values[1], 4); // a few seconds
    return text.empty() ? std::nullopt : std::optional(ToolTip{GetNearby(at), text});
}
