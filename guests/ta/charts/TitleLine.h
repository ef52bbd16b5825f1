// One line above a chart: a badge while the symbol's trading is hindered, its name, a mark when it had an alert today,
// and the prices of a bar. It is placed anew with each paint, for the badge comes and goes.
#pragma once

#include "core/Color.h"
#include "core/Geometry.h"
#include "core/Text.h"
#include "ui/ToolTip.h"

class CColorSet;
class CDC;
class CFontRef;
class CModeFontSet;
class CStockKey;
class CTAObj;
class CWnd;

class CTitleLine
{
public:
    // Takes it from the top of the room.
    void Layout(CRect& room, const CModeFontSet& fonts, CString name);
    void Hide() { *this = {}; }

    const CRect& GetRect() const { return rect_; } // empty: it is hidden
    const CRect& GetNameRect() const { return nameRect_; }
    const std::optional<ToolTip>& GetBadgeTip() const { return badge_; }
    bool HasOldBadge(const CStockKey& key) const; // a halt comes and goes without a trade

    // The name is underlined while the mouse is on it. True: that has changed.
    bool SetHovered(bool isHovered) { return std::exchange(isHovered_, isHovered) != isHovered; }

    void Draw(CWnd& chart, CDC& dc, const CColorSet& colors, COLORREF nameColor, const CTAObj& analysis, int bar);
    // Badge, name and mark alone. The context's texts have no ground. Answers with their end.
    int DrawName(CWnd& chart, CDC& dc, const CColorSet& colors, COLORREF nameColor, const CTAObj& analysis);

private:
    void DrawQuote(CDC& dc, const CColorSet& colors, int x, const CTAObj& analysis, int bar) const;

    const CModeFontSet* fonts_ = nullptr;
    CRect rect_;
    CString name_;
    CRect nameRect_;
    std::optional<ToolTip> badge_;
    bool isHovered_ = false;
};
