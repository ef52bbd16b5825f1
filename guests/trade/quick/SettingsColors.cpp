// The page for the colors and the size of a ladder.
#include "kyTrade/TradeColor.h"
#include "resources/dialogs/QuickTrade.h"
#include "resources/texts/QuickTrade.h"
#include "trade/quick/SettingsPages.h"

namespace
{
using Item = dialog::QuickColors5; // its controls have the same ids in all versions
// Column numbers in the color list. Column 0 holds the name.
constexpr int kGround = 1, kText = 2;
} // namespace

CQTColorPP5::CQTColorPP5(CQTModeData& settings) : CQTColorPP5(Item::Id, settings) {}

CQTColorPP5::CQTColorPP5(DialogId id, CQTModeData& settings) : CQTSettingPage(id, settings)
{
    On(Item::Restore, &CQTColorPP5::RestoreDefaults);
}

bool CQTColorPP5::OnInitDialog()
{
    for (const TextId font : {text::FontLarge, text::FontMedium, text::FontSmall, text::FontVerySmall})
        GetDlgItem(Item::Font)->AddString(font);

    CWnd& place = *GetDlgItem(Item::Colors);
    colors_.Create(place, 1, place.GetClientRect());
    constexpr int kScrollBar = 20;
    // Leaves room for the scroll bar before the width is shared out: of 320, 300 remain, which
    // gives 120 for the name and 90 for each color.
    const int width = place.GetClientRect().Width() - kScrollBar;
    colors_.InsertColumn(text::ColorName, width * 2 / 5);
    colors_.InsertColumn(text::ColorGround, width * 3 / 10);
    colors_.InsertColumn(text::ColorText, width * 3 / 10);
    colors_.SetColumnFlag(kGround);
    colors_.SetColumnFlag(kText);
    colors_.SetPopupColors(LoadSelectSymbolColors(), RGB(0, 0, 0));
    // The order matters: DoDataExchange pairs the first row with the color of the lowest index,
    // and so on down. A name moved here would show and save the color of another.
    for (const TextId name : {text::ColorBuyColumn,
                              text::ColorBidColumn,
                              text::ColorPriceColumn,
                              text::ColorAskColumn,
                              text::ColorSellColumn,
                              text::ColorAtBid,
                              text::ColorAtAsk,
                              text::ColorBuyKey,
                              text::ColorSellKey,
                              text::ColorOwnBids,
                              text::ColorAllBids,
                              text::ColorTradeTime,
                              text::ColorOwnAsks,
                              text::ColorAllAsks})
        colors_.InsertItem(name);
    // Comes last, so that the fonts and rows exist before the base class goes on; DoDataExchange
    // addresses the rows by number.
    return CQTSettingPage::OnInitDialog();
}

void CQTColorPP5::DoDataExchange(CDataExchange& dx)
{
    dx(Item::Font, settings_.fontSize);
    std::vector<CQTModeData::ColorItem> colors = settings_.GetLadderColors();
    // Sorted in a local copy, to bring the colors into the order of the rows whatever order the
    // settings keep.
    std::ranges::sort(colors, {}, &CQTModeData::ColorItem::index);
    for (int row = 0; row < std::ssize(colors); ++row) {
        CQTModeData::ColorItem& color = colors[row];
        if (dx.IsSaving()) {
            // A cell without a number leaves the color as it was.
            color.background = colors_.GetItemNumber(row, kGround).value_or(color.background);
            color.text = colors_.GetItemNumber(row, kText).value_or(color.text);
        } else {
            colors_.SetItemNumber(row, kGround, color.background);
            colors_.SetItemNumber(row, kText, color.text);
        }
    }
    // Written back as a whole, and only when saving; merely showing the page leaves the settings
    // alone.
    if (dx.IsSaving()) settings_.colors = colors;
}

void CQTColorPP5::SetDefaultSetting()
{
    // Changes the settings only. The controls show the defaults after the next exchange.
    settings_.fontSize = 1;
    settings_.colors = CQTModeData::GetDefaultColors();
}
