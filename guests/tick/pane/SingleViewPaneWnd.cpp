#include "tick/pane/SingleViewPaneWnd.h"

// Whoever shows it decides which symbol that is, also none.
bool CSingleViewPaneWnd::Create(CWnd& parent, int id, Shown shown)
{
    settings_.watchListID = {kListSymbols, {}};
    settings_.layout = ticklayout::Single;
    settings_.subchart = shown.view;
    settings_.showTab = false;
    settings_.showBenchmark = false;
    return CWnd::Create({.parent = &parent, .id = id, .style = WS_CHILD | shown.style, .doubleClicks = true});
}

void CSingleViewPaneWnd::SetFonts(const CModeData& settings)
{
    settings_.fontSize = settings.fontSize;
    settings_.textFont = settings.textFont;
    settings_.digitFont = settings.digitFont;
    settings_.useDefaultFaces = settings.useDefaultFaces;
    OnFontChanged();
}

std::vector<int> CSingleViewPaneWnd::GetKindsToShow() const
{
    return GetStockKey() ? std::vector<int>{settings_.subchart} : std::vector<int>();
}
