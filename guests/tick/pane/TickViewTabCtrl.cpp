/*
 * Brings the row of tabs in line with the settings, the colours and the offered views, rebuilding
 * it only when the kinds differ.
 */
#include "tick/pane/TickViewTabCtrl.h"

#include "draw/ColorSet.h"
#include "tick/pane/TickModeData.h"

#include <algorithm>

void CTickViewTabCtrl::Refresh(const CTickModeData& settings, const CColorSet& colors, const std::vector<int>& kinds,
                               int current)
{
    SetTabFont(settings.GetFont(FontKind::Text).GetFont());
    SetBKColor(colors.GetKind(), colors.GetColor(color::Ground));
    SetTabBitmap(settings.tabAlignType == CTickModeData::TabsAtTop ? Place::Above : Place::Below);
    SetShowRotationBtn(true);
    SetTabRotate(settings.rotate);

    // Kinds are compared in order, so a mere change of order rebuilds too.
    if (!std::ranges::equal(tabs_, kinds, {}, &Tab::data)) {
        RemoveAllTabs();
        for (const int kind : kinds.size() > 1 ? kinds : std::vector<int>())
            InsertTab(-1, GetViewName(kind), kind);
    }
    // A kind without a tab leaves the selection alone.
    if (const auto tab = std::ranges::find(tabs_, current, &Tab::data); tab != tabs_.end())
        SetCurSel(static_cast<int>(tab - tabs_.begin()));
    RecalcLayout();
}
