// The colours of a scheme by what they are for. resources/data/schemes.colors lists them all, with their values.
#pragma once

namespace color
{
enum Slot : int {
    PageGround = 0,
    ActiveBorder = 1,
    InactiveBorder = 2,
    FirstSyncBorder = 3, // and one for each further group
    PageBorder = 12,
    Ground = 20, // of nearly every pane
    Text = 21,
    Title = 22,
    SymbolName = 24,
    SymbolWithoutData = 25,
    Rise = 28,
    Fall = 29,
    LimitUpGround = 31,
    LimitDownGround = 33,
    NewValueGround = 35,
    HeaderGround = 50,
    HeaderPressed = 51,
    HeaderLight = 52,
    HeaderShadow = 53,
    HeaderText = 56,
    RowCursor = 57,
    EvenRow = 58,
    NewValueLine = 60,
    HeadingText = 62, // of a section of a list
    ComboText = 63,
    ComboGround = 64,
    ComboBorder = 65,
    HeadingGround = 66,
    Negative = 67,
    BarGround = 302,
    LimitUpText = 347,
    LimitDownText = 348,
    GridLine = 439,
    TradeDelayed = 470,
    TrialMatch = 472,
    DelayedData = 545,
    EndOfDayData = 546,
    ClosedMarketData = 547,
};
}
