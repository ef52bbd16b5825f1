// What the charts about a market are drawn with.
#pragma once

namespace marketcolor
{
enum Slot : int {
    Even = 27,
    Share = 34,
    Ground = 41,
    Border = 70,
    IndexLine = 71,
    Grid = 73,
    TimeLabel = 74,
    SecondLine = 75,
    Up = 76,
    Down = 77,
    FirstLine = 78,
};
}
