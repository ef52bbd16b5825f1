// Bands around a moving average of the close.
#pragma once

#include "formulas/Formula.h"

// Slots of both: upper bands from the outermost, average, lower bands to the outermost, sum behind the average.

// Bands at fixed distances. Parameters: days (10), percent from band to band above and below (3, 3), bands on each
// side (1 to 5).
RangeFormula CalcMAChannel;

// Bollinger bands. Parameters: days (20), hundredths of a standard deviation from band to band above and below
// (200, 200), bands on each side (1 to 5).
RangeFormula CalcBBand;

// How wide the innermost Bollinger bands are and where the close lies between them. Parameters: days, distance above
// and below (20, 200, 200), days of the width's average (3).
// Slots: width in percent of the average, its exponential average, place of the close in percent of the width.
RangeFormula CalcBBandWidth;
