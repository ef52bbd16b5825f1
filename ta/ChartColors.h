// The colors of the K chart; resources/data/schemes.colors has their values.
#pragma once

namespace kcolor
{
enum Slot : int {
    Ground = 41,
    Frame = 70,
    CloseLine = 72,
    Grid = 73,
    AxisText = 74,
    Volume = 214,
    FirstAverage = 215, // of eight
    FirstLine = 223,    // of three
    FirstAlligator = 226,
    FirstChannel = 229, // of eleven
    FirstBand = 240,    // of eleven
    SAR = 251,
    FirstCDP = 252,
    FirstIchimoku = 257,
    CloudUnder = 262,
    CloudOver = 263,
    Zigzag = 264,
    Up = 265,
    Down = 266,
    Equal = 267,
    FirstStick = 283, // up, down, equal
    PriceBar = 293,
    ActivePriceBar = 294,
    PriceBarText = 297,
    ActivePriceBarText = 298,
    InspectorTitle = 299,
    Selected = 349,
    MarkText = 462,
    MarkGround = 463,
    FirstGate = 481,
};
}
